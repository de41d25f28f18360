// The small jobs that the agent can show off during onboarding.
import { plainWords } from '../text/letters.ts';

export interface DemoJob {
  id: string;
  label: string;
  task: string;
}

export type DemoRefusal = 'unknown' | 'already-ran' | 'busy';

export const DEMO_JOBS: readonly DemoJob[] = [
  {
    id: 'note',
    label: 'Write me a note',
    task: 'Write a short text file called dorvane-hello.txt in my Documents folder that says: Dorvane works.',
  },
  {
    id: 'list',
    label: 'Make a packing list',
    task: 'Make a five-item packing list for a weekend away and save it as packing-list.txt in my Documents folder.',
  },
  {
    id: 'weather',
    label: "Save today's weather",
    task: "Look up today's weather where I am and save a one-line summary as weather-today.txt in my Documents folder.",
  },
];

export function demoById(id: unknown): DemoJob | null {
  return DEMO_JOBS.find((demo) => demo.id === id) ?? null;
}

/** Null when the demo may start. `started` holds the demos begun since the program was launched. */
export function demoStartRefusal(
  id: unknown,
  context: { started: ReadonlySet<string>; busy: boolean },
): DemoRefusal | null {
  const demo = demoById(id);
  if (!demo) return 'unknown';
  if (context.started.has(demo.id)) return 'already-ran';
  return context.busy ? 'busy' : null;
}

/** A demo must never be learned as an automation or become a background job. */
export function isDemoTask(text: string): boolean {
  const folded = plainWords(text);
  return DEMO_JOBS.some((demo) => folded.includes(plainWords(demo.task)));
}
