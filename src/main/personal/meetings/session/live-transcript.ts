// The transcript as it grows, for the window that shows it. It is asked for every second, and most often unchanged.
import type { LiveLine, LiveTranscript } from '../../../../shared/meetings/live-transcript.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { attributedSegments, selfIn } from './attributed.ts';
import type { LiveMeeting } from './live-meeting.ts';
import { meetState } from './state.ts';
import { tellsWhatIsKept } from './what-is-kept.ts';

const MAX_THOUGHTS_CHARS = 20_000;

let last: { madeOf: unknown[]; lines: Promise<LiveLine[]> } | undefined;

async function linesOf(meeting: LiveMeeting): Promise<LiveLine[]> {
  const { selfPersonId } = selfIn(meeting);
  return (await attributedSegments(meeting))
    .filter(({ text }) => text.trim())
    .map(({ id, start, speaker, personId, text }) => {
      const isSelf = personId === selfPersonId && speaker.toLowerCase() !== 'you';
      return { id, atMs: start, speaker: isSelf ? `${speaker} (You)` : speaker, text: text.trim() };
    });
}

function liveLines(meeting: LiveMeeting): Promise<LiveLine[]> {
  const { segments, spans, openSpan, roster, captionChanges } = meeting;
  const madeOf = [meeting, segments, spans, openSpan, roster, captionChanges];
  if (!last || madeOf.some((part, at) => part !== last?.madeOf[at]))
    last = { madeOf, lines: linesOf(meeting) };
  return last.lines;
}

function captionsState({ call, helper, captionsOn }: LiveMeeting): Pick<LiveTranscript, 'captions'> {
  if (call.platform !== 'google_meet') return {};
  if (helper === 'not-connected' || helper === 'outdated') return { captions: 'no-helper' };
  return captionsOn === null ? {} : { captions: captionsOn ? 'reading' : 'off' };
}

export async function liveTranscript(): Promise<LiveTranscript> {
  const { live, phase, error, openWrap } = meetState();
  if (!live) {
    last = undefined;
    const { meetingId = null, title = '' } = openWrap ?? {};
    return { phase, meetingId, title, lines: [], thoughts: '' };
  }
  const lines = await liveLines(live);
  const { id: meetingId, title, thoughts } = live;
  const note = error && tellsWhatIsKept(error) && { note: error };
  return { phase, meetingId, title, lines, thoughts, ...note, ...captionsState(live) };
}

/** Of the live meeting, unless another is named that is still written up. False without one. */
export function setLiveThoughts(text: string, meetingId?: string): boolean {
  const { live, earlier } = meetState();
  const meeting = meetingId === undefined ? live : [live, ...earlier].find((each) => each?.id === meetingId);
  if (meeting) meeting.thoughts = cutText(text, MAX_THOUGHTS_CHARS);
  return Boolean(meeting);
}
