// The desktop editors that a request can name, and the agent's skill for each.
import { EDIT_FOOTAGE, MEDIA_WORD, THEIR_FOOTAGE } from './words.ts';

export const EDITOR_SKILLS = {
  capcut: 'capcut.edit',
  davinci: 'davinci.edit',
  premiere: 'premiere.edit',
  aftereffects: 'aftereffects.animate',
  express: 'adobe.express',
} as const;

export type Editor = keyof typeof EDITOR_SKILLS;

/** The first that matches names the editor. */
const EDITORS: readonly (readonly [Editor, RegExp])[] = [
  ['capcut', /\bcap\s*cut\b|كاب\s*كات/gi],
  ['davinci', /\bda\s*vinci\b|(?<=\bin\s+)resolve\b|\bresolve(?=\s+(?:studio|project|timeline)\b)|دافنشي/gi],
  ['premiere', /\bpremiere\b|بريمير/gi],
  ['aftereffects', /\bafter\s*effects\b|افتر\s+افكتس/gi],
  ['express', /\badobe\s+express\b/gi],
];

const USED_IN = /(?:\b(?:in|with|using)\s+(?:adobe\s+)?|(?:^|\s)(?:في|فى|على|مع|باستخدام|ب)\s*)$/i;

function isFootageEdit(text: string): boolean {
  return EDIT_FOOTAGE.test(text) && (MEDIA_WORD.test(text) || THEIR_FOOTAGE.test(text));
}

/**
 * A topic such as "Leonardo da Vinci" or "the premiere" names no editor. `topicAt` is where the topic begins; within
 * it a name counts only as the tool, unless the rest of the request is about footage anyway.
 */
export function editorIn(text: string, topicAt: number): Editor | null {
  const find = (counts: (match: RegExpExecArray) => boolean) =>
    EDITORS.find(([, name]) => [...text.matchAll(name)].some(counts))?.[0];
  const asTool = find(({ index }) => USED_IN.test(text.slice(0, index)));
  return asTool ?? find(({ index }) => index < topicAt || isFootageEdit(text)) ?? null;
}
