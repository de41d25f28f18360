// Text as phonemes, by espeak-ng.
import { lazy } from '../../../../shared/basics/lazy.ts';

/** What is spoken up to a pause, and the mark that makes the pause; the last may have none. */
export interface Stretch {
  phonemes: string;
  mark: string;
}

export interface EspeakModule {
  HEAPU8: Uint8Array;
  eSpeakNGWorker: new () => {
    /** 0 when the voice is known. Otherwise the one before stays. */
    set_voice(name: string): number;
    convert_to_phonemes(text: string, asIpa: boolean): { ptr: number };
  };
}

const MARK = /(?<![.,;:!?…—،؛؟।])([.,;:!?…—،؛؟।])[.,;:!?…—،؛؟।]*["'”’»)\]]*(?=\s|$)/g;
const WESTERN_MARKS: Record<string, string> = { '،': ',', '؛': ';', '؟': '?', '।': '.' };
/** Between phonemes and clauses, and around a word that espeak-ng took for another language's. */
const ESPEAK_MARKS = /[_|]|\([a-z-]{2,7}\)/g;

const phonemizer = lazy(async () => {
  const { default: start } = await import('@echogarden/espeak-ng-emscripten');
  const espeak: EspeakModule = await start();
  const worker = new espeak.eSpeakNGWorker();
  let current = '';

  return (text: string, voice: string): string => {
    if (voice !== current) {
      current = '';
      if (worker.set_voice(voice) !== 0) throw new Error(`espeak-ng has no voice "${voice}"`);
      current = voice;
    }
    const { ptr } = worker.convert_to_phonemes(text, true);
    const bytes = espeak.HEAPU8.subarray(ptr, espeak.HEAPU8.indexOf(0, ptr));
    return Buffer.from(bytes).toString().replace(ESPEAK_MARKS, '').replace(/\s+/g, ' ').trim();
  };
});

/** It takes a third of a second, which the first words should not wait for. */
export async function startPhonemizer(): Promise<void> {
  await phonemizer();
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
  const say = await phonemizer();
  return cutAtMarks(text)
    .map(({ words, mark }) => ({ phonemes: words.trim() && say(words, voice), mark }))
    .filter(({ phonemes }) => phonemes);
}
