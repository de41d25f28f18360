// What is said in videos that this program has made itself, so that nobody has to listen to them.
import { SENTENCE_END, type TimedWord } from '../../../shared/video/footage/caption-lines.ts';
import { statOrNull } from '../../core/store/file-facts.ts';

interface Sentence {
  start: number;
  end: number;
  text: string;
}

/** For as long as the program runs. A file that is moved stays the same. */
const known = new Map<string, Sentence[]>();

function keyOf(file: string): string | null {
  const facts = statOrNull(file);
  return facts && `${facts.size}|${facts.mtimeMs}`;
}

/** Times are in milliseconds. Where no word is known, somebody may speak all the same. */
export function rememberSpeech(file: string, words: readonly TimedWord[]): void {
  const key = keyOf(file);
  if (!key || words.length === 0) return;
  const sentences: Sentence[] = [];
  for (const [at, { text, s: start, e: end }] of words.entries()) {
    const last = sentences.at(-1);
    if (last && !SENTENCE_END.test(words[at - 1]?.text ?? ''))
      Object.assign(last, { end, text: `${last.text} ${text}` });
    else sentences.push({ start, end, text });
  }
  known.set(key, sentences);
}

export function knownSpeech(file: string): Sentence[] | undefined {
  const key = keyOf(file);
  return key ? known.get(key) : undefined;
}
