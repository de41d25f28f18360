// What was said in the user's meetings, ready to be ranked against a question.
import type { AskCitation } from '../../../../shared/ask/records.ts';
import { clock } from '../../../../shared/meetings/display.ts';
import { selfIdOf } from '../../../../shared/meetings/own-words.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { type CountedText, countWords } from '../../index/question/bm25.ts';
import { tokenize } from '../../index/question/tokenize.ts';
import { formatDay, joinParts } from '../../index/retrieval/describe.ts';
import { QUOTE_CHARS } from './memory.ts';

export interface MeetingPassage {
  wrap: Wrap;
  segment: MeetSegment;
  /** Among the meeting's segments. */
  at: number;
  /** It is the user who speaks. */
  isOwn: boolean;
  words: CountedText;
}

export function citeKey(meetingId: string, ms: number): string {
  return `${meetingId}@${clock(ms)}`;
}

export function momentCitation({ meetingId, title, startedAt }: Wrap, segment: MeetSegment): AskCitation {
  return {
    key: citeKey(meetingId, segment.start),
    kind: 'segment',
    meetingId,
    noteId: null,
    atMs: segment.start,
    quote: cutText(segment.text.trim(), QUOTE_CHARS),
    label: joinParts([title, formatDay(Date.parse(startedAt)), clock(segment.start)]),
  };
}

/** Of the words of each passage only the wanted ones are counted. Leaves the event loop free in between. */
export async function passagesOf(
  wraps: readonly Wrap[],
  wanted: ReadonlySet<string>,
): Promise<MeetingPassage[]> {
  const pace = pacer();
  const passages: MeetingPassage[] = [];
  for (const wrap of wraps) {
    const selfId = selfIdOf(wrap);
    for (const [at, segment] of wrap.segments.entries()) {
      if (!segment.text.trim()) continue;
      const words = countWords(tokenize(`${segment.speaker} ${segment.text}`), wanted);
      passages.push({ wrap, segment, at, isOwn: segment.personId === selfId, words });
      await pace();
    }
  }
  return passages;
}
