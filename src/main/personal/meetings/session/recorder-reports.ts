// What the recorder's page reports: that it records, what it lost, and that it cannot record at all.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Said, said, type Sayable } from '../../../../shared/language/said.ts';
import type { MeetChannel } from '../../../../shared/meetings/segments.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { meetState, setPhase, updateState } from './state.ts';
import { stopMeeting } from './stop.ts';
import { forewarning } from './what-is-kept.ts';

const log = logger('meet');

const HEADS_UP_MS = 10 * SECOND_MS;
const NO_SYSTEM_AUDIO = said(
  'System audio could not be captured, so only your side of the call is being transcribed.',
);
const LOST: Record<MeetChannel, Said> = {
  mic: said('The microphone was lost, so only the call is being transcribed from here on.'),
  system: said('The sound of the call was lost, so only your side is being transcribed from here on.'),
};
const ANOTHER_MICROPHONE = said(
  'The microphone changed. You are being transcribed with another one from here on.',
);

/** Tells the others in the chat of the call that notes are taken. */
async function offerHeadsUp(): Promise<void> {
  const { headsUp, headsUpText = '', selfName } = getSettings().meet;
  if (!headsUp || meetState().live?.call.platform !== 'google_meet' || !isBrowserConnected()) return;
  const text = headsUpText.replace('{name}', () => selfName || 'Someone');
  const { ok, error } = await browserCommand('meet.headsUp', { text }, HEADS_UP_MS);
  if (ok) log.info('the others were told that notes are taken');
  else log.warn(`the others could not be told that notes are taken: ${error}`);
}

/** At the start, and again after every pause. */
export function captureStarted(systemAudio: boolean): void {
  const { live, phase } = meetState();
  if (!live || (phase !== 'starting' && phase !== 'recording')) return;
  const alone = !systemAudio && !live.unscheduled;
  const error = alone ? NO_SYSTEM_AUDIO : live.startedBy !== 'learn' && live.inItsScope(forewarning);
  updateState({
    phase: 'recording',
    status: systemAudio ? said('Recording') : said('Recording — your microphone only'),
    ...(error && { error }),
  });
  void offerHeadsUp();
}

/** The other channel goes on. */
export function captureLost(channel: MeetChannel): void {
  if (meetState().live) updateState({ error: LOST[channel] });
}

export function captureBack(): void {
  if (meetState().live) updateState({ error: ANOTHER_MICROPHONE });
}

/** What was heard until then is written up. */
export function captureFailed(message: Sayable): void {
  const { live, phase } = meetState();
  if (!live) return;
  updateState({ error: message });
  if (phase === 'wrapping') return;
  live.isDeaf = true;
  // That one is never written up. Whoever began it reads what was heard, and discards it.
  if (live.startedBy === 'learn') return;
  const heard = live.chunks > 0;
  if (!heard) setPhase('error', said('Could not record'));
  void stopMeeting('capture failed', { discard: !heard });
}

export function recorderLost(reason: string): void {
  log.error(`the recorder is gone: ${reason}`);
  captureFailed(said('The recorder stopped working.'));
}
