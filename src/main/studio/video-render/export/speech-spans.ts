// When somebody speaks in a video, for the music to go down there and nowhere else.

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
