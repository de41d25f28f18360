// The marks that an answer carries after its claims: a citation key in square brackets.
import { markdownToPlain } from '../markdown/plain-text.ts';

const IN_KEY = String.raw`[^\s[\]]+`;
const KEY = [
  // A moment of a meeting.
  String.raw`${IN_KEY}@\d{1,3}:\d{2}`,
  `(?:note|mem|dict|run|rem|doc|cmt):${IN_KEY}`,
  // Something that was read in a connected app.
  String.raw`src:[a-z]+-\d+`,
].join('|');

/** A mark, with the one blank before it. Its first group is the key. */
export const citationPattern = new RegExp(String.raw`\s?\[(${KEY})\]`, 'g');

/** What is left where a mark was taken out. */
export function tidyPunctuation(text: string): string {
  return text.replace(/[ \t]+(?=[.,;:!?،؟])/g, '').trim();
}

export function withoutKeys(text: string): string {
  return tidyPunctuation(text.replace(citationPattern, ''));
}

export function answerPlainText(text: string): string {
  return markdownToPlain(withoutKeys(text)).trim();
}
