// What a meeting is called before anything better is known.
import { hourMinute } from '../../../../shared/basics/time.ts';
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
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

export function firstTitle(call: DetectedCall, reason: StartReason, unscheduled: boolean): string {
  if (reason === 'learn') return 'Learn my job — listening';
  if (unscheduled) return notesTitle(new Date());
  if (call.title) return call.title;
  if (!isArabic()) return `${platformName(call.platform)} meeting`;
  return call.platform === 'unknown' ? 'اجتماع' : `اجتماع ${platformName(call.platform)}`;
}
