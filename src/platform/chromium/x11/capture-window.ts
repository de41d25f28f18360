// Chromium shows every window that it opens, and the window manager would frame and focus it. So we watch for the
// new X window and move it into a hidden one of our own, as a rule before Chromium has even mapped it.
import { sleep, within } from '../../../shared/basics/time.ts';
import type { BrowserPage } from '../browser/browser-page.ts';
import { type Browser, OPEN_TIMEOUT_MS } from '../browser/browser.ts';
import { MASK, type XConnection } from './connection.ts';

/** Begins the mark of every window of ours. */
const OURS = 'dorvane';
const RELEASE_POLL_MS = 10;
const RELEASE_TRIES = 500;

/** Should the manager be quicker than we are, it is known who had the keyboard. */
const noteKeyboard = (x: XConnection) => void x.followKeyboard().catch(() => {});

/** Chromium names an application window's class after its address, which holds the mark. */
function watchForWindow(x: XConnection, mark: string): { found: Promise<number>; stop: () => void } {
  const { promise, resolve } = Promise.withResolvers<number>();

  async function examine(window: number): Promise<void> {
    const windowClass = await x.property(window, 'WM_CLASS').catch(() => undefined);
    if (windowClass?.data.includes(mark)) resolve(window);
    // Another program names its window before it shows it.
    else if (windowClass?.data.length && !windowClass.data.includes(OURS)) x.newcomers.delete(window);
  }

  const stop = x.onEvent((event) => {
    const isNew = event.name === 'CreateNotify' && !event.overrideRedirect;
    if (isNew) {
      x.newcomers.add(event.wid);
      x.addWatch(event.wid, MASK.PropertyChange);
      noteKeyboard(x);
    }
    if (isNew || (event.name === 'PropertyNotify' && event.atom === x.atom('WM_CLASS')))
      void examine(event.wid);
  });
  return { found: promise, stop };
}

async function takeFromManager(x: XConnection, window: number): Promise<void> {
  await x.followKeyboard();
  // Withdrawn with the keyboard, it would leave it to the manager, which knows none of our panels. The manager may be
  // about to give it the keyboard, hence the grab.
  x.client.GrabServer();
  x.focus(x.keyboardOwner);
  x.withdraw(window);
  x.client.UngrabServer();
  for (let tries = 0; tries < RELEASE_TRIES && (await x.parentOf(window)) !== x.root; tries++) {
    await sleep(RELEASE_POLL_MS);
  }
}

async function moveInto(x: XConnection, window: number, holder: number): Promise<void> {
  x.client.ChangeWindowAttributes(window, { overrideRedirect: 1 });
  if ((await x.parentOf(window)) !== x.root) await takeFromManager(x, window);
  x.client.ReparentWindow(window, holder, 0, 0);
  x.newcomers.delete(window);
  x.client.MapWindow(window);
  x.addWatch(window, MASK.StructureNotify | MASK.FocusChange);
}

export async function openInside(
  x: XConnection,
  browser: Browser,
  holder: number,
): Promise<{ page: BrowserPage; window: number }> {
  const mark = OURS + crypto.randomUUID().replaceAll('-', '');
  noteKeyboard(x);
  const watch = watchForWindow(x, mark);
  const captured = watch.found.then((window) => moveInto(x, window, holder).then(() => window));
  // Awaited below, once the page is there.
  captured.catch(() => {});
  try {
    const page = await browser.openPage(mark);
    const window = await within(OPEN_TIMEOUT_MS, captured, undefined);
    if (window !== undefined) return { page, window };
    page.close();
    throw new Error("Chromium's window did not appear on the display.");
  } finally {
    watch.stop();
  }
}

const GRAB_MODES = [1, 2];
const POINTER_DETAIL = 5;

/** Tells real changes of a window's keyboard focus, leaving out grabs and the pointer's passing. */
export function watchFocus(x: XConnection, window: () => number, listener: (isFocused: boolean) => void) {
  return x.onEvent(({ name, wid, mode, detail }) => {
    if (wid !== window() || (name !== 'FocusIn' && name !== 'FocusOut')) return;
    if (!GRAB_MODES.includes(mode) && detail !== POINTER_DETAIL) listener(name === 'FocusIn');
  });
}
