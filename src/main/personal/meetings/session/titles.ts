// What a meeting is called before anything better is known.
import { hourMinute } from '../../../../shared/basics/time.ts';
import { isSameName } from '../../../../shared/language/names.ts';
import { type MeetPlatform, PLATFORMS } from '../../../../shared/meetings/view.ts';
import type { StartReason } from '../../../../shared/meetings/wrap.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { getSettings } from '../../../core/store/settings.ts';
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

const isArabic = () => uiLanguageOf(getSettings()) === 'ar';

/** "Notes, Mon 5 Feb 14:05", «ملاحظات، الاثنين 5 فبراير 14:05» */
function notesTitle(now: Date): string {
  const [word, locale] = isArabic() ? ['ملاحظات،', localeFor('ar')] : ['Notes,', 'en-GB'];
  const day = now.toLocaleDateString(locale, { weekday: 'short', day: 'numeric', month: 'short' });
  return `${word} ${day.replace(/[,،]/, '')} ${hourMinute(now)}`;
}

function untitled(platform: MeetPlatform, inArabic: boolean): string {
  if (!inArabic) return `${platformName(platform)} meeting`;
  return platform === 'unknown' ? 'اجتماع' : `اجتماع ${platformName(platform)}`;
}

/** It says only where the meeting is held. "Weekly meeting" is a name. */
export function isUntitled(title: string): boolean {
  const names = PLATFORMS.flatMap((platform) => [untitled(platform, false), untitled(platform, true)]);
  return names.some((name) => isSameName(name, title));
}

export function firstTitle(call: DetectedCall, reason: StartReason, unscheduled: boolean): string {
  if (reason === 'learn') return 'Learn my job — listening';
  if (unscheduled) return notesTitle(new Date());
  return call.title || untitled(call.platform, isArabic());
}
