// Notifications through Chromium, which hands them to the desktop's service or shows them itself. They belong to a
// page, so one hidden page is kept while any of them is up. Without a display, the pages in the user's browser show them.
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { Notice, Notifications } from '../../notifications.ts';
import type { AppWindow } from '../../windows.ts';
import type { ChromiumWindows } from '../windows/windows.ts';

/** Its value tells, once the notification has gone, whether it was clicked. */
function scriptFor({ title, body, silent = false }: Notice): string {
  return `new Promise((resolve, reject) => {
    const notice = new Notification(${JSON.stringify(title)}, ${JSON.stringify({ body, silent })});
    notice.onclick = (event) => { event.preventDefault(); resolve(true); notice.close(); };
    notice.onclose = () => resolve(false);
    notice.onerror = () => reject(new Error('The desktop refused it.'));
  })`;
}

export function createNotifications(windows: ChromiumWindows): Notifications {
  let page: AppWindow | undefined;
  let showing = 0;

  async function show(notice: Notice): Promise<void> {
    if (showing++ === 0) {
      page = windows.createUnlisted({ name: 'notifications', kind: 'hidden', bridge: false });
      page.load({ html: '<!doctype html><title>Dorvane</title>' });
    }
    try {
      if (await page?.evaluate(scriptFor(notice))) notice.onClick?.();
    } catch (error) {
      console.warn(`[chromium] a notification was lost: ${errorMessage(error)}`);
    }
    if (--showing === 0) page?.close();
  }

  return {
    isSupported: () => true,
    show: (notice) => (windows.hasDisplay ? void show(notice) : windows.notices.show(notice)),
  };
}
