// What is marked in the transcript of a Wrap.
import { type Said, said } from '../../../../shared/language/said.ts';
import type { GlossaryEntry, Meeting } from '../../../../shared/meetings/records.ts';
import type { WrapHighlight, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { SpeakerTurn } from '../speakers/turns.ts';
import { normalise } from '../texts/compare.ts';
import { findSpan } from '../texts/find-span.ts';
import type { Extracted } from './extract.ts';

const MEANING_CHARS = 60;
/** A title's shorter words say little about what it was about. */
const MIN_TITLE_WORD_CHARS = 5;
const SHARED_TITLE_WORDS = 2;

export function keyHighlights(turns: readonly SpeakerTurn[], key: Extracted['key']): WrapHighlight[] {
  return key.flatMap(({ turn, quote }) => {
    const span = findSpan(turns[turn]?.segments ?? [], quote);
    return span ? [{ ...span, type: 'key' as const }] : [];
  });
}

/** The whole line that a task was taken from. */
export function taskHighlights(turns: readonly SpeakerTurn[], tasks: readonly WrapTask[]): WrapHighlight[] {
  const lines = new Map(turns.flatMap(({ segments }) => segments.map(({ id, text }) => [id, text.length])));
  return tasks.flatMap(({ id, sourceSegmentId: segmentId }) =>
    segmentId
      ? [{ segmentId, charStart: 0, charEnd: lines.get(segmentId) ?? 0, type: 'task' as const, taskId: id }]
      : [],
  );
}

/** Phrases whose meaning is known, each once. */
function phraseHighlights(
  turns: readonly SpeakerTurn[],
  glossary: readonly GlossaryEntry[],
): WrapHighlight[] {
  const lines = turns.flatMap(({ segments }) => segments);
  return glossary.flatMap(({ phrase, meaning }) => {
    const span = findSpan(lines, phrase);
    return span ? [{ ...span, type: 'memory' as const, linkLabel: cutText(meaning, MEANING_CHARS) }] : [];
  });
}

function cameUpOn({ startedAt }: Meeting): Said {
  const date = new Date(startedAt);
  if (Number.isNaN(date.getTime())) return said('Came up before');
  return said('Came up on {date}', {
    date: date.toLocaleDateString('en-GB', { day: 'numeric', month: 'short' }),
  });
}

/** A turn that speaks of what an earlier meeting was about links to it; to the first that fits. */
function meetingHighlights(turns: readonly SpeakerTurn[], meetings: readonly Meeting[]): WrapHighlight[] {
  const titled = meetings
    .map((meeting) => ({
      meeting,
      words: normalise(meeting.title)
        .split(' ')
        .filter((word) => word.length >= MIN_TITLE_WORD_CHARS),
    }))
    .filter(({ words }) => words.length >= SHARED_TITLE_WORDS);
  return turns.flatMap(({ text, segments }) => {
    const said = normalise(text);
    for (const { meeting, words } of titled) {
      const shared = words.filter((word) => said.includes(word));
      const span = shared.length >= SHARED_TITLE_WORDS && findSpan(segments, shared[0] ?? '');
      if (span)
        return [
          { ...span, type: 'memory' as const, linkMeetingId: meeting.id, linkLabel: cameUpOn(meeting) },
        ];
    }
    return [];
  });
}

export function memoryHighlights(
  turns: readonly SpeakerTurn[],
  glossary: readonly GlossaryEntry[],
  pastMeetings: readonly Meeting[],
): WrapHighlight[] {
  return [...phraseHighlights(turns, glossary), ...meetingHighlights(turns, pastMeetings)];
}
