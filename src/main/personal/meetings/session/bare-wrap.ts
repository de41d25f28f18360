// What is stored of a meeting before it has been written up: its transcript, and where that came from.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { MeetingSources, Wrap } from '../../../../shared/meetings/wrap.ts';
import { sleepsSoFar } from '../../../core/machine/awake.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { checkHandles } from '../actions/handles.ts';
import { tooShortToWrap } from '../speakers/turns.ts';
import { dominantLanguage } from '../transcription/arabic-pass.ts';
import { unreadMs, unreadPieces } from '../store/unread-audio.ts';
import { audioClips } from './kept-audio.ts';
import { hasCall, isRosterUnread, lastedMs, type LiveMeeting } from './live-meeting.ts';

const CALL_ENDED = 'the call ended';

export function languageOf({ languageOverride, languages }: LiveMeeting): string {
  return languageOverride ?? dominantLanguage(languages);
}

function sourcesOf(meeting: LiveMeeting, reason: string): MeetingSources {
  const { startedBy, calendarState, call, helper, captions, captionStats } = meeting;
  return {
    startedBy,
    calendar: calendarState,
    helper: call.platform === 'google_meet' ? helper : 'n/a',
    captionLines: captions.size,
    namedFromCaptions: captionStats.named,
    addedFromCaptions: captionStats.added,
    ...(reason === CALL_ENDED && { endedWithCall: true }),
  };
}

/** Only what lies between two lines is told. */
function sleepsBetween(
  { clockZero }: LiveMeeting,
  segments: readonly MeetSegment[],
): NonNullable<Wrap['sleeps']> {
  const [first, last] = [segments[0], segments.at(-1)];
  return sleepsSoFar()
    .map(({ from, to }) => ({ from: from - clockZero, to: to - clockZero }))
    .filter(({ from, to }) => first && last && first.start <= from && to <= last.end);
}

/** With what is known of the meeting by now: the user may have noted something while it was written up. */
export function completed(meeting: LiveMeeting, wrap: Wrap, reason: string): Wrap {
  const { thoughts, lastFailure } = meeting;
  const unheardMs = unreadMs(meeting.id);
  const sleeps = sleepsBetween(meeting, wrap.segments);
  const unreadWhy = wrap.unreadWhy ?? lastFailure?.why;
  return {
    ...wrap,
    ...(sleeps.length > 0 && { sleeps }),
    ...(thoughts.trim() && { thoughts }),
    ...(unheardMs > 0 && { unheardMs, ...(unreadWhy && { unreadWhy }) }),
    tasks: checkHandles(wrap.tasks),
    language: languageOf(meeting),
    rosterUnread: isRosterUnread(meeting),
    ...(meeting.google && { google: meeting.google }),
    sources: sourcesOf(meeting, reason),
  };
}

/** The transcript alone. */
export function bareWrap(
  meeting: LiveMeeting,
  segments: MeetSegment[],
  reason: string,
  ms = lastedMs(meeting),
): Wrap {
  const { id, title, call, clockZero, roster } = meeting;
  const wrap: Wrap = {
    meetingId: id,
    title,
    platform: call.platform,
    startedAt: new Date(clockZero).toISOString(),
    durationSec: Math.max(1, Math.round(ms / SECOND_MS)),
    participants: roster,
    segments,
    highlights: [],
    questions: [],
    tasks: [],
    rulesApplied: [],
    status: 'draft',
    recap: null,
    unread: 'all',
  };
  return completed(meeting, wrap, reason);
}

/** Of a meeting that is too short to be written up. */
export function transcriptAlone({ unread: _notToBeRead, ...bare }: Wrap): Wrap {
  return bare;
}

/** Why it is not written up, in words for the user; null when it is. Notes without a call always are. */
export function tooLittle(meeting: LiveMeeting, segments: MeetSegment[]): Sayable | null {
  const { tooShort, words, message } = tooShortToWrap(segments);
  const { thoughts, lostWords, id } = meeting;
  if (!FLAGS.meetRepair || !tooShort || thoughts.trim() || (!hasCall(meeting) && words > 0)) return null;
  if (!lostWords && unreadPieces(id).length === 0) return message;
  // It was no short meeting: the error says why the words are missing. Kept sound can still be transcribed.
  return audioClips(id).length + unreadPieces(id).length > 0 ? null : '';
}
