import { playGames } from './play'

playGames(5, 8)
