import { playGames } from './play'

playGames(1, 8)
