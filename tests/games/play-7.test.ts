import { playGames } from './play'

playGames(6, 8)
