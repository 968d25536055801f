import { playGames } from './play'

playGames(0, 8)
