// What the steps of a run count as in the time saved. Each tool's record says it of its own steps.
import type { RunStep } from '../run.ts';
import { factsOf } from '../tool-facts.ts';
import { emptyUnits, type WorkUnits } from './work-units.ts';

export type CountedStep = Pick<RunStep, 'tool' | 'ok' | 'summary'>;

/** How a step is worded that sent or posted something. */
const SENT = /\b(?:sent|send|posted|replied|answer|publish)\b/i;

/** Null for what is no work. */
function unitOf({ tool, ok, summary }: CountedStep): keyof WorkUnits | null {
  if (!ok || tool === 'confirm') return null;
  const { counts = 'actions', sends } = factsOf(tool) ?? {};
  return typeof sends === 'object' && SENT.test(summary) ? 'messagesSent' : counts;
}

export function unitsFromSteps(steps: readonly CountedStep[] = []): WorkUnits {
  const units = emptyUnits();
  for (const unit of steps.map(unitOf)) if (unit) units[unit] += 1;
  return units;
}
