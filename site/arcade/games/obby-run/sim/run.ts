import { buildStage, place, type Stage } from './stage'
import { STAGES } from './stages'
import { type Input, newPlayer, type Player, type StepEvent, step } from './step'

/** Seconds from a fall to the next try. */
const DYING = 0.7

/** One run through the stages; times in seconds. */
export type Run = {
  /** Where it began, and where it is. */
  startStage: number
  stage: number
  course: Stage
  player: Player
  time: number
  stageT: number
  deadT: number
  deaths: number
  cleared: number
  /** Pressed since the last step; a press during a fall waits for the next try. */
  jumpEdge: boolean
}

export function newRun(stage: number): Run {
  const course = buildStage(stage)
  return {
    startStage: stage,
    stage,
    course,
    player: newPlayer(course),
    time: 0,
    stageT: 0,
    deadT: 0,
    deaths: 0,
    cleared: 0,
    jumpEdge: false,
  }
}

export function advance(run: Run, dir: Input['dir'], dt: number): StepEvent | 'respawn' | undefined {
  run.time += dt
  run.stageT += dt
  if (run.deadT > 0) {
    run.deadT -= dt
    run.course.t += dt
    place(run.course)
    if (run.deadT > 0) return undefined
    respawn(run)
    return 'respawn'
  }
  const event = step(run.player, run.course, { dir, jump: run.jumpEdge }, dt)
  run.jumpEdge = false
  return event
}

export function die(run: Run) {
  run.deadT = DYING
  run.deaths++
}

/** The same stage made whole again, while all that moves keeps its rhythm. */
function respawn(run: Run) {
  run.course = buildStage(run.stage)
  run.course.t = run.stageT
  place(run.course)
  run.player = newPlayer(run.course)
  run.deadT = 0
}

/** Counts the stage and goes on to the next; false when it was the last. */
export function finishStage(run: Run): boolean {
  run.cleared++
  if (run.stage === STAGES.length - 1) return false
  run.stage++
  run.stageT = run.deadT = 0
  run.course = buildStage(run.stage)
  run.player = newPlayer(run.course)
  return true
}

/** 400 at once, down to 100 from 20 seconds on. */
export const stagePoints = ({ stageT }: Run) => 100 + Math.max(0, Math.round(300 - 15 * stageT))

/** 65.25 is "1:05.3". */
export function timeText(seconds: number): string {
  const tenths = Math.round(10 * seconds)
  const rest = ((tenths % 600) / 10).toFixed(1).padStart(4, '0')
  return `${Math.floor(tenths / 600)}:${rest}`
}
