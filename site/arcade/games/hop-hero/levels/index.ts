import type { Level } from './level'
import { WORLD_1 } from './world1'
import { WORLD_2 } from './world2'
import { WORLD_3 } from './world3'
import { WORLD_4 } from './world4'
import { WORLD_5 } from './world5'
import { WORLD_6 } from './world6'

export const LEVELS: Level[] = [WORLD_1, WORLD_2, WORLD_3, WORLD_4, WORLD_5, WORLD_6]
