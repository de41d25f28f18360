// A moment of a recording, as a call names it: "0:07", "start", "last word", or the words that are said then.
import type { TranscriptWord } from '../../../../shared/video/footage/edl.ts';
import { phraseAt } from '../words/phrase-at.ts';
import { parseTime } from './times.ts';

interface Recording {
  durationMs: number;
  words: readonly Pick<TranscriptWord, 'w' | 's' | 'e'>[];
}

/** What stays before the first word and after the last one. */
const [BEFORE_MS, AFTER_MS] = [200, 350];

/** `side` is that of a phrase which is meant. Null for what is neither a time nor said. */
export function momentIn(
  text: string,
  side: 'start' | 'end',
  { durationMs, words }: Recording,
): number | null {
  const time = parseTime(text);
  if (time !== null) return time;
  const [, name] = /^(?:the |my )?(start|beginning|end|first word|last word)$/i.exec(text.trim()) ?? [];
  const [first, last] = [words[0], words.at(-1)];
  switch (name?.toLowerCase()) {
    case 'start':
    case 'beginning':
      return 0;
    case 'end':
      return durationMs > 0 ? durationMs : null;
    case 'first word':
      return first ? Math.max(0, first.s - BEFORE_MS) : null;
    case 'last word':
      return last ? Math.min(durationMs, last.e + AFTER_MS) : null;
  }
  const said = phraseAt(text, words);
  return (side === 'start' ? said?.[0]?.s : said?.at(-1)?.e) ?? null;
}
