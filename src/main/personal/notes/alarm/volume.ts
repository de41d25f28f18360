// While an alarm rings, the speakers are audible: Windows' volume is raised, and put back afterwards. What the user
// changes meanwhile stays.
import { asRecord, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { encodeHelperArg } from '../../../core/win32/commands.ts';
import { helperQuery } from '../../../core/win32/helper.ts';
import { muteState } from '../../../speech/quiet/quiet.ts';

const log = logger('alarm');

/** In percent. */
const ALARM_VOLUME_FLOOR = 80;
const HELPER_TIMEOUT_MS = 6000;
const DICTATION_END_MS = 5000;
const LOOK_EVERY_MS = 100;

interface VolumeStatus {
  volume: number | null;
  muted: boolean | null;
}

interface VolumePlan {
  /** Null when the helper could not tell. */
  before: number | null;
  target: number | null;
  unmuted: boolean;
}

let inForce: VolumePlan | undefined;
/** Raising and restoring take turns: a stop that comes while the volume still rises must not overtake it. */
let last: Promise<void> = Promise.resolve();

async function ask(request: string): Promise<VolumeStatus | null> {
  const reply = await helperQuery('media', encodeHelperArg(request), HELPER_TIMEOUT_MS);
  const { supported, volume, muted } = asRecord(reply);
  if (!supported) return null;
  return {
    volume: isFiniteNumber(volume) ? Math.round(volume) : null,
    muted: typeof muted === 'boolean' ? muted : null,
  };
}

function planAlarmBoost({ volume, muted }: VolumeStatus): VolumePlan {
  const target = volume === null ? null : Math.max(volume, ALARM_VOLUME_FLOOR);
  return { before: volume, target, unmuted: muted === true };
}

function planAlarmRestore(
  { before, target, unmuted }: VolumePlan,
  { volume, muted }: VolumeStatus,
): { lowerBy: number; mute: boolean } {
  const raisedBy = (target ?? 0) - (before ?? 0);
  const isUntouched = target !== null && volume !== null && Math.abs(volume - target) <= 1;
  return {
    lowerBy: isUntouched ? raisedBy : 0,
    mute: unmuted && muted === false && (raisedBy === 0 || isUntouched),
  };
}

async function boost(): Promise<void> {
  if (inForce) return;
  const status = await ask('status');
  if (!status) return;
  const plan = planAlarmBoost(status);
  const { before, target, unmuted } = plan;
  const raiseBy = (target ?? 0) - (before ?? 0);
  // From here on there may be something to put back, also when an answer gets lost.
  inForce = plan;
  if (unmuted) await ask('unmute');
  if (raiseBy > 0) await ask(`volumeup:${raiseBy}`);
  if (unmuted || raiseBy > 0) {
    const muted = unmuted ? ' (muted)' : '';
    log.info(`system volume ${before ?? '?'}%${muted} → ${target ?? '?'}% while ringing`);
  }
}

/** A spoken "stop" comes while the dictation itself may still mute the speakers, which says nothing of the user. */
async function dictationMuteEnded(): Promise<void> {
  const deadline = Date.now() + DICTATION_END_MS;
  while (muteState().holding && Date.now() < deadline) await sleep(LOOK_EVERY_MS);
}

async function restore(): Promise<void> {
  const plan = inForce;
  inForce = undefined;
  if (!plan) return;
  await dictationMuteEnded();
  // Once more, since nothing else would ever put the volume back.
  const status = (await ask('status')) ?? (await ask('status'));
  if (!status) return;
  const { lowerBy, mute } = planAlarmRestore(plan, status);
  if (lowerBy > 0) await ask(`volumedown:${lowerBy}`);
  if (mute) await ask('mute');
  if (lowerBy > 0 || mute)
    log.info(`system volume put back to ${plan.before ?? '?'}%${mute ? ' and muted' : ''}`);
}

function inTurn(work: () => Promise<void>, failure: string): Promise<void> {
  last = last.then(work).catch((error: unknown) => log.warn(failure, error));
  return last;
}

export function boostAlarmVolume(): Promise<void> {
  return inTurn(boost, 'could not raise the system volume — ringing at the current volume:');
}

export function restoreAlarmVolume(): Promise<void> {
  return inTurn(restore, 'could not put the system volume back:');
}
