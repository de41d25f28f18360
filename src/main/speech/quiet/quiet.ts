// Keeps the computer quiet for as long as anything holds the microphone: pauses what plays, mutes the speakers if
// the user wants that, and afterwards undoes exactly what it did.
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { logger } from '../../core/log/logger.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { getSettings } from '../../core/store/settings.ts';
import { fitsHelperLine } from '../../core/win32/commands.ts';
import { mediaControl } from '../../core/win32/media-control.ts';
import { readTexts } from '../../core/win32/replies.ts';
import { deleteMuteRecord, hasMuteRecord, writeMuteRecord } from './mute-record.ts';
import { quietenOwnSound, releaseOwnSound } from './own-sound.ts';
import { describePause, describeResume } from './reports.ts';

const log = logger('media');

export type QuietHolder = 'dictation' | 'agent' | 'meet' | 'agent-voice' | 'song' | 'shutdown';

const holders = new Set<QuietHolder>();
const pausedSessions = new Set<string>();
let holdingMute = false;
let userMutedThemselves = false;
let lastStep: Promise<void> = Promise.resolve();

/**
 * Steps run one after another, in the order asked. So a quick release resumes what its press paused, and a second
 * pause never takes the first one's mute for the user's.
 */
function inTurn(failure: string, step: () => Promise<void>): Promise<void> {
  if (!capabilityOn('media-session')) return Promise.resolve();
  return (lastStep = lastStep.then(step).catch((error: unknown) => log.error(failure, error)));
}

function dropMute(): void {
  holdingMute = false;
  deleteMuteRecord();
}

/** Until the helper confirms the unmute it stays ours to undo, by the watch or at the next start. */
async function askToResume(sessionIds: string[]): Promise<UnknownRecord | null> {
  const reply = await mediaControl('resume', [...(holdingMute ? ['unmute'] : []), ...sessionIds].join('|'));
  if (holdingMute && reply && !reply.error) dropMute();
  return reply;
}

/** `quieten` is the user's setting. Never rejects. */
export function pauseMedia(
  quieten: boolean,
  holder: QuietHolder = 'dictation',
  { mute = true } = {},
): Promise<void> {
  const mode = quieten ? getSettings().dictationAudio : 'off';
  if (mode === 'off') return Promise.resolve();
  quietenOwnSound(holder);
  return inTurn('could not pause playback:', async () => {
    holders.add(holder);
    const takesMute = mode === 'pause-and-mute' && mute && !holdingMute && writeMuteRecord();
    const reply = await mediaControl('pause', takesMute ? 'mute' : '');
    // An id that cannot be sent back would take the unmute and the other sessions down with it.
    for (const id of readTexts(reply?.paused).filter(fitsHelperLine)) pausedSessions.add(id);
    log.info(describePause(reply));
    if (!takesMute) return;
    holdingMute = true;
    userMutedThemselves = reply?.wasMuted === true;
    if (userMutedThemselves) dropMute();
  });
}

/** The last holder to let go brings the sound back. Never rejects. */
export function resumeMedia(quieten: boolean, holder: QuietHolder = 'dictation'): Promise<void> {
  releaseOwnSound(holder);
  return inTurn('could not restore playback:', async () => {
    const wasHolding = holders.delete(holder);
    if (!(quieten || wasHolding) || holders.size > 0) return;
    const sessionIds = [...pausedSessions];
    pausedSessions.clear();
    userMutedThemselves = false;
    if (sessionIds.length === 0 && !holdingMute) return;
    const reply = await askToResume(sessionIds);
    if (sessionIds.length > 0) log.info(describeResume(sessionIds, reply));
  });
}

export function releaseStrandedMute(reason: string): Promise<void> {
  return inTurn('could not release the stranded mute:', async () => {
    if (!holdingMute || holders.size > 0) return;
    log.info(`releasing a speaker mute nothing was holding — ${reason}`);
    await askToResume([]);
  });
}

export async function resumeAllMedia(quieten: boolean): Promise<void> {
  await Promise.all([
    inTurn('could not restore playback:', async () => holders.clear()),
    resumeMedia(quieten, 'shutdown'),
    releaseStrandedMute('the app is shutting down'),
  ]);
}

export function recoverHeldMute(): Promise<void> {
  return inTurn('could not clear the held mute:', async () => {
    holdingMute = hasMuteRecord();
    if (!holdingMute) return;
    log.info('a previous run left the speakers muted — putting them back');
    await askToResume([]);
  });
}

/** Early versions muted without keeping a record. */
export function unmuteLeftoverFromOldBuild(): Promise<void> {
  return inTurn('could not clear a leftover mute:', async () => {
    const reply = await mediaControl('resume', 'unmute');
    if (!reply || reply.error) throw new Error('the Windows helper did not confirm it');
    log.info('cleared any speaker mute left behind by a previous version');
  });
}

export function mediaHeldPaused(): boolean {
  return pausedSessions.size > 0;
}

export function muteState(): { holding: boolean; holders: QuietHolder[]; userMutedThemselves: boolean } {
  return { holding: holdingMute, holders: [...holders], userMutedThemselves };
}
