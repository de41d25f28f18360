// Which sound, if any, a change of the desk deserves.
import type { AgentDesk } from '../../../shared/agent/run.ts';

const STEP_CUE_GAP_MS = 330;

type DeskCue = 'appear' | 'step' | 'proved' | 'dismiss';

export class DeskCues {
  #counts = new Map<string, { ok: number; proved: number }>();
  #lastStepCueAt = -Infinity;
  #hadActiveRuns = false;

  next({ runs }: AgentDesk, now: number): DeskCue | undefined {
    const active = runs.filter(({ phase }) => phase !== 'idle');
    let cue: DeskCue | undefined;
    for (const { id, steps } of active) {
      const before = this.#counts.get(id);
      const ok = steps.filter((step) => step.ok).length;
      const proved = steps.filter(({ proof }) => proof === 'proved').length;
      if (!before) cue ??= 'appear';
      else if (proved > before.proved) cue = 'proved';
      else if (ok > before.ok) cue ??= 'step';
      this.#counts.set(id, { ok, proved });
    }
    this.#counts = new Map([...this.#counts].filter(([id]) => runs.some((run) => run.id === id)));

    const hasEmptied = this.#hadActiveRuns && active.length === 0;
    this.#hadActiveRuns = active.length > 0;
    if (cue !== 'step') return hasEmptied ? 'dismiss' : cue;
    if (now - this.#lastStepCueAt < STEP_CUE_GAP_MS) return undefined;
    this.#lastStepCueAt = now;
    return cue;
  }
}
