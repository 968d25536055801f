/**
 * The choices of a setup screen: one row of cells for each setting, the record of the chosen setup and the start button.
 * The game draws its title around it and calls `draw`; on a press, `tap` takes the choices and says whether to start.
 */
import type { Env } from '../../contract'
import { inside, type Rect } from '../basics/geometry'
import { loadSettings, type Offered } from './cfg'
import type { Ui } from './panel'

export type Choice<Cfg> = {
  /** The field of the settings that this row sets. */
  key: keyof Cfg
  at: Rect
  names: readonly string[]
  /** The value each cell stands for; its place in the row unless given. */
  values?: readonly number[]
  /** A word above the row. */
  label?: string
  col?: string
  size?: number
  /** Greyed while this holds. */
  off?(cfg: Cfg): boolean
}

export type SetupPlan<Cfg> = {
  defaults: Cfg
  choices: readonly Choice<Cfg>[]
  start: Rect
  /** The start button's words, the size of its label and its colour. */
  startLabel(): string
  startSize?: number
  startCol?: string
  /** What the statistics say of the chosen setup, and where. */
  record(cfg: Cfg): string
  recordAt: { x: number; y: number; size?: number; col?: string }
}

export function makeSetup<Cfg extends object>(env: Env, ui: Ui, plan: SetupPlan<Cfg>) {
  const { choices, start, recordAt } = plan
  const valuesOf = ({ names, values }: Choice<Cfg>) => values ?? names.map((_, i) => i)
  const offered = Object.fromEntries(choices.map(choice => [choice.key, valuesOf(choice)])) as Offered<Cfg>
  const cfg = loadSettings(env, plan.defaults, offered)
  const save = () => env.save('cfg', cfg)

  return {
    cfg,
    save,

    draw() {
      for (const choice of choices) {
        const { key, at, names, label, col, size, off } = choice
        if (label) env.text(label, at.x + at.w / 2, at.y - 12, 14, '#cfd8ea')
        ui.seg(at, names, valuesOf(choice).indexOf(cfg[key] as number), { col, size, disabled: off?.(cfg) })
      }
      env.text(plan.record(cfg), recordAt.x, recordAt.y, recordAt.size ?? 14, recordAt.col ?? '#a9b4c8')
      ui.button(start, plan.startLabel(), { on: true, size: plan.startSize ?? 20, col: plan.startCol })
    },

    /** True when the press was on the start button; the settings are saved by then. */
    tap(x: number, y: number): boolean {
      for (const choice of choices) {
        const cell = ui.segHit(choice.at, choice.names.length, x, y)
        if (cell < 0 || choice.off?.(cfg)) continue
        cfg[choice.key] = valuesOf(choice)[cell] as Cfg[keyof Cfg]
        save()
        env.sfx('blip')
      }
      if (!inside(start, x, y)) return false
      save()
      env.pointer.down = false
      return true
    },
  }
}
