// What is said while a job is shown. It borrows the meeting recorder, and ever after knows its own meeting by identity:
// a real one that the user begins meanwhile is neither read nor discarded.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { SECOND_MS, within } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import { liveTranscript } from '../../personal/meetings/session/live-transcript.ts';
import { startMeeting } from '../../personal/meetings/session/start.ts';
import { meetState } from '../../personal/meetings/session/state.ts';
import { cancelMeeting, hearLastWords } from '../../personal/meetings/session/stop.ts';

const log = logger('learn');

const READ_EVERY_MS = 3 * SECOND_MS;
/** For transcribing what was said last. */
const LAST_WORDS_MS = 20 * SECOND_MS;
const OWN_SPEAKER = /^you$|\(you\)$/i;

export interface Listening {
  isOn(): boolean;
  /** Discards the meeting with all that it recorded, once what was said last has been read. A quit cannot wait for that. */
  stop(options?: { atOnce?: boolean }): Promise<void>;
}

/**
 * Null when it is refused. `hear` is given each line once, with the time at which it was said. `onEnd` is told when it
 * ends by itself, because there is no microphone left.
 */
export function startListening(
  hear: (line: string, saidAt: number) => void,
  onEnd: () => void,
): Listening | null {
  if (meetState().live) return null;
  // The meeting is there as soon as this returns, and its microphone opens later.
  void startMeeting(undefined, { unscheduled: true, reason: 'learn' });
  const meeting = meetState().live;
  if (meeting?.startedBy !== 'learn') return null;

  const heard = new Set<string>();
  const isOn = () => meetState().live === meeting;
  const read = async (): Promise<void> => {
    if (!isOn()) return;
    const { meetingId, lines } = await liveTranscript();
    if (meetingId !== meeting.id) return;
    for (const { id, atMs, speaker, text } of lines) {
      if (heard.has(id)) continue;
      heard.add(id);
      const source = OWN_SPEAKER.test(speaker) ? '(said)' : '(heard from the computer)';
      hear(`${source} ${text}`, meeting.clockZero + atMs);
    }
  };
  const fail = (error: unknown) => log.warn(`could not read what was said: ${errorMessage(error)}`);

  const stop = async ({ atOnce = false } = {}): Promise<void> => {
    clearInterval(timer);
    if (isOn() && !atOnce) await within(LAST_WORDS_MS, hearLastWords(meeting).catch(fail), undefined);
    await read().catch(fail);
    if (!isOn()) return;
    await cancelMeeting().catch((error: unknown) => log.warn('could not close the listening:', error));
  };

  const timer = setInterval(() => {
    if (meeting.isDeaf) void stop().then(onEnd);
    else void read().catch(fail);
  }, READ_EVERY_MS).unref();
  return { isOn, stop };
}
