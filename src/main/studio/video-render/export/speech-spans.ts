// When somebody speaks in a video, for the music to go down there and nowhere else.
import { SENTENCE_END, type TimedWord } from '../../../../shared/video/footage/caption-lines.ts';

/** Words closer together than this are one stretch of speech, in seconds. */
const SPEECH_GAP = 0.6;

export type Span = [start: number, end: number];

/** In seconds, and in the order in which the words are said. */
export function speechSpans(words: Iterable<Readonly<Span>>, gap = SPEECH_GAP): Span[] {
  const spans: Span[] = [];
  for (const [start, end] of words) {
    const last = spans.at(-1);
    if (last && start - last[1] < gap) last[1] = Math.max(last[1], end);
    else spans.push([start, end]);
  }
  return spans;
}

/** A pause parts what may be said by two people, as the end of a sentence does. */
const PAUSE_SECONDS = 0.25;

/** In seconds, of words whose times are in milliseconds. */
export function sentencesOf(words: readonly TimedWord[]): Span[] {
  const sentences: Span[][] = [];
  for (const [at, { s, e }] of words.entries()) {
    if (at === 0 || SENTENCE_END.test(words[at - 1]?.text ?? '')) sentences.push([]);
    sentences.at(-1)?.push([s / 1000, e / 1000]);
  }
  return sentences.flatMap((sentence) => speechSpans(sentence, PAUSE_SECONDS));
}
