// The editors that an edit can be handed to, and what people call them.
import { isOneOf } from '../../../../shared/basics/records.ts';
import type { Editor } from '../../video-projects/routing/editors.ts';

export const APP_KEYS = [
  'davinci',
  'capcut',
  'premiere',
  'aftereffects',
  'express',
] as const satisfies readonly Editor[];

export const APP_NAMES: Readonly<Record<Editor, string>> = {
  davinci: 'DaVinci Resolve',
  capcut: 'CapCut',
  premiere: 'Premiere Pro',
  aftereffects: 'After Effects',
  express: 'Adobe Express',
};

/** The first that matches wins. The letters alone count. */
const CALLED: readonly (readonly [Editor, RegExp])[] = [
  ['davinci', /davinci|resolve/],
  ['capcut', /capcut/],
  ['aftereffects', /aftereffects|^ae$/],
  ['premiere', /premiere|^(?:pr|ppro)$/],
  ['express', /express/],
];

export function appKeyOf(name: string): Editor | null {
  const letters = name.toLowerCase().replace(/[^a-z]/g, '');
  if (isOneOf(letters, APP_KEYS)) return letters;
  return CALLED.find(([, pattern]) => pattern.test(letters))?.[0] ?? null;
}
