import { playGames } from './play'

playGames(4, 8)
