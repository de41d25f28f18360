// Notifications as cards of our own. Without a display, the pages in the user's browser show them.
import { NoticeCards } from '../../notice-cards.ts';
import type { Notifications } from '../../notifications.ts';
import type { Screen } from '../../screen.ts';
import type { ChromiumWindows } from '../windows/windows.ts';

export function createNotifications(windows: ChromiumWindows, screen: Screen): Notifications {
  const cards = new NoticeCards((options) => windows.createUnlisted(options), screen);
  return {
    isSupported: () => true,
    show: (notice) => (windows.hasDisplay ? cards.show(notice) : windows.notices.show(notice)),
    followDirection: (direction) => cards.followDirection(direction),
  };
}
