// What a meeting is called before anything better is known.
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import type { StartReason } from '../../../../shared/meetings/wrap.ts';
import type { DetectedCall } from '../calls/detect-call.ts';

const PLATFORM_NAMES: Record<MeetPlatform, string> = {
  google_meet: 'Google Meet',
  zoom: 'Zoom',
  teams: 'Teams',
  // "A call — take notes?"
  unknown: 'A',
};

export function platformName(platform: MeetPlatform): string {
  return PLATFORM_NAMES[platform];
}

/** "Notes, Mon 5 Feb 14:05" */
function notesTitle(now: Date): string {
  const day = now.toLocaleDateString('en-GB', { weekday: 'short', day: 'numeric', month: 'short' });
  const time = now.toLocaleTimeString('en-GB', { hour: '2-digit', minute: '2-digit' });
  return `Notes, ${day.replace(',', '')} ${time}`;
}

export function firstTitle(call: DetectedCall, reason: StartReason, unscheduled: boolean): string {
  if (reason === 'learn') return 'Learn my job — listening';
  if (unscheduled) return notesTitle(new Date());
  return call.title || `${platformName(call.platform)} meeting`;
}
