import { playGames } from './play'

playGames(3, 8)
