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
  S: Stage
  P: Player
  time: number
  stageT: number
  deadT: number
  deaths: number
  cleared: number
  /** Pressed since the last step; a press during a fall waits for the next try. */
  jumpEdge: boolean
}

export function newRun(stage: number): Run {
  const S = buildStage(stage)
  return {
    startStage: stage,
    stage,
    S,
    P: newPlayer(S),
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
    run.S.t += dt
    place(run.S)
    if (run.deadT > 0) return undefined
    respawn(run)
    return 'respawn'
  }
  const event = step(run.P, run.S, { dir, jump: run.jumpEdge }, dt)
  run.jumpEdge = false
  return event
}

export function die(run: Run) {
  run.deadT = DYING
  run.deaths++
}

/** The same stage made whole again, while all that moves keeps its rhythm. */
function respawn(run: Run) {
  run.S = buildStage(run.stage)
  run.S.t = run.stageT
  place(run.S)
  run.P = newPlayer(run.S)
  run.deadT = 0
}

/** Counts the stage and goes on to the next; false when it was the last. */
export function finishStage(run: Run): boolean {
  run.cleared++
  if (run.stage === STAGES.length - 1) return false
  run.stage++
  run.stageT = run.deadT = 0
  run.S = buildStage(run.stage)
  run.P = newPlayer(run.S)
  return true
}

/** 400 at once, down to 100 from 20 seconds on. */
export const stagePoints = ({ stageT }: Run) => 100 + Math.max(0, Math.round(300 - 15 * stageT))

/** 65.25 is "1:05.3". */
export function fmt(seconds: number): string {
  const tenths = Math.round(10 * seconds)
  const rest = ((tenths % 600) / 10).toFixed(1).padStart(4, '0')
  return `${Math.floor(tenths / 600)}:${rest}`
}
