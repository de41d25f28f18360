// Whether a call that was found is recorded, offered or left alone.
import type { MeetSettings } from '../../../../shared/settings/blocks.ts';
import type { DetectedCall } from './detect-call.ts';

export type CallDecision =
  | { action: 'start'; reason: 'join' | 'calendar' | 'auto' }
  | { action: 'ignore'; why: 'detection is off' | 'the user said never for this app' }
  | { action: 'offer' };

/** `planned`: the calendar has a meeting for the call. */
export function decideOnCall(
  { platform, joined }: Pick<DetectedCall, 'platform' | 'joined'>,
  settings: Partial<MeetSettings>,
  planned: boolean,
): CallDecision {
  const { autoDetect, calendarMeetings, joinAuto, joinConsentAt, neverFor = [] } = settings;
  const never = neverFor.includes(platform);
  const byItself = platform === 'google_meet' && !never;
  if (byItself && joined && joinAuto && joinConsentAt) return { action: 'start', reason: 'join' };
  if (byItself && calendarMeetings && planned) return { action: 'start', reason: 'calendar' };
  if (autoDetect === 'off') return { action: 'ignore', why: 'detection is off' };
  if (never) return { action: 'ignore', why: 'the user said never for this app' };
  return autoDetect === 'on' ? { action: 'start', reason: 'auto' } : { action: 'offer' };
}
