// The small jobs that the agent can show off during onboarding.
import type { UiLanguage } from '../settings/settings.ts';
import { plainWords } from '../text/letters.ts';

export interface DemoJob {
  id: string;
  label: string;
  task: Readonly<Record<UiLanguage, string>>;
}

export type DemoRefusal = 'unknown' | 'already-ran' | 'busy';

export const DEMO_JOBS: readonly DemoJob[] = [
  {
    id: 'note',
    label: 'Write me a note',
    task: {
      en: 'Write a short text file called dorvane-hello.txt in my Documents folder that says: Dorvane works.',
      ar: 'اكتب ملفًا نصيًا قصيرًا باسم dorvane-hello.txt في مجلد المستندات، فيه عبارة «Dorvane يعمل».',
    },
  },
  {
    id: 'list',
    label: 'Make a packing list',
    task: {
      en: 'Make a five-item packing list for a weekend away and save it as packing-list.txt in my Documents folder.',
      ar: 'جهّز قائمة من خمسة أغراض لرحلة نهاية الأسبوع، واحفظها باسم packing-list.txt في مجلد المستندات.',
    },
  },
  {
    id: 'weather',
    label: "Save today's weather",
    task: {
      en: "Look up today's weather where I am and save a one-line summary as weather-today.txt in my Documents folder.",
      ar: 'ابحث عن طقس اليوم حيث أنا، واحفظ ملخصًا من سطر واحد باسم weather-today.txt في مجلد المستندات.',
    },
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

export function isTaskOf({ task }: DemoJob, text: string): boolean {
  const folded = plainWords(text);
  return Object.values(task).some((words) => folded.includes(plainWords(words)));
}

/** A demo must never be learned as an automation or become a background job. */
export function isDemoTask(text: string): boolean {
  return DEMO_JOBS.some((demo) => isTaskOf(demo, text));
}
