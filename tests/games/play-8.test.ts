import { playGames } from './play'

playGames(7, 8)
