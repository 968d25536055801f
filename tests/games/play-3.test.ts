import { playGames } from './play'

playGames(2, 8)
