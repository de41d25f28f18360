// Text as phonemes, by espeak-ng.
import { espeak } from './espeak.ts';

/** What is spoken up to a pause, and the mark that makes the pause; the last may have none. */
export interface Stretch {
  phonemes: string;
  mark: string;
}

const MARK = /(?<![.,;:!?…—،؛؟।])([.,;:!?…—،؛؟।])[.,;:!?…—،؛؟।]*["'”’»)\]]*(?=\s|$)/g;
const WESTERN_MARKS: Record<string, string> = { '،': ',', '؛': ';', '؟': '?', '।': '.' };
/** Between phonemes and clauses, and around a word that espeak-ng took for another language's. */
const ESPEAK_MARKS = /[_|]|\([a-z-]{2,7}\)/g;

async function phonemesOf(text: string, voice: string): Promise<string> {
  const { module, speakingAs } = await espeak();
  const { ptr } = speakingAs(voice).convert_to_phonemes(text, true);
  const bytes = module.HEAPU8.subarray(ptr, module.HEAPU8.indexOf(0, ptr));
  return Buffer.from(bytes).toString().replace(ESPEAK_MARKS, '').replace(/\s+/g, ' ').trim();
}

/** Cuts a text at the marks that white space or the end follows, so that "2.5" and "3:00" stay whole. */
export function cutAtMarks(text: string): { words: string; mark: string }[] {
  const parts: { words: string; mark: string }[] = [];
  let start = 0;
  for (const { 0: found, 1: mark = '', index } of text.matchAll(MARK)) {
    parts.push({ words: text.slice(start, index), mark: WESTERN_MARKS[mark] ?? mark });
    start = index + found.length;
  }
  return [...parts, { words: text.slice(start), mark: '' }];
}

/** Nothing pronounceable gives an empty list. */
export async function phonemise(text: string, voice: string): Promise<Stretch[]> {
  const stretches: Stretch[] = [];
  for (const { words, mark } of cutAtMarks(text)) {
    const phonemes = words.trim() && (await phonemesOf(words, voice));
    if (phonemes) stretches.push({ phonemes, mark });
  }
  return stretches;
}
