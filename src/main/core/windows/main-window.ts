// The one main window. Whatever wants to show the user a page, or to tell that page something, comes here.
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { STUDY_SEED } from '../../../shared/ask/study-seed.ts';
import { toText } from '../../../shared/basics/records.ts';
import { sleep, within } from '../../../shared/basics/time.ts';
import type { Pushes } from '../../../shared/bridge/contract.ts';
import { push } from '../bridge/push.ts';
import { logger } from '../log/logger.ts';
import { getSettings } from '../store/settings.ts';
import { brandIcon } from './brand-icon.ts';
import { recoverFromCrashes } from './crash-recovery.ts';
import { attachEditMenu } from './edit-menu.ts';
import { forwardRendererLogs } from './renderer-logs.ts';
import { windowSizeFor } from './window-size.ts';

const log = logger('window');

const CHALK = '#EEF0EA';
const REVEAL_ANYWAY_MS = 4000;
const LOOK_MS = 100;
const PAGE_ANSWER_MS = 5000;
const PLAIN_ROUTE = /^\/[a-z0-9/-]*$/;
const STUDY_SEED_CHARS = 300;

/** "/settings/account". A route without the stroke would open the home page. */
export type PageRoute = `/${string}`;

let current: AppWindow | undefined;
/** A page that nobody has just asked for. It opens when they come to the window, unless they come for another. */
let waiting: PageRoute | undefined;

const asked = new Emitter();

/** On every `createMainWindow`: someone is about to look, which is a good moment to check for updates. */
export const onMainWindowAsked = asked.on;

export function mainWindow(): AppWindow | undefined {
  return current?.isClosed() ? undefined : current;
}

/** The main window while the user can see it. */
export function visibleMainWindow(): AppWindow | undefined {
  return mainWindow()?.isVisible() ? mainWindow() : undefined;
}

/** For a message that nobody asked for: without a parent it can open behind the main window, also one that opens now. */
export async function parentOfNotice(): Promise<AppWindow | undefined> {
  for (let waited = 0; mainWindow() && !visibleMainWindow() && waited < REVEAL_ANYWAY_MS; waited += LOOK_MS)
    await sleep(LOOK_MS);
  return visibleMainWindow();
}

/** Dropped when there is no main window. */
export function toMainWindow<Channel extends keyof Pushes>(
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  push(mainWindow(), channel, ...payload);
}

/** Shows the window as soon as there is something to see, and in any case before the user gives up on it. */
function revealOnce(target: AppWindow): void {
  let revealed = false;
  const fallback = setTimeout(() => reveal('the fallback timer'), REVEAL_ANYWAY_MS);
  function reveal(reason?: string): void {
    if (revealed) return;
    revealed = true;
    clearTimeout(fallback);
    if (reason) log.info(`showing the main window via ${reason}`);
    target.bringForward();
  }
  target.on('painted', () => reveal());
  target.on('loaded', () => reveal('did-finish-load'));
  target.on('load-failed', (reason) => {
    log.error(`the main window could not load its page: ${reason}`);
    reveal('a failed load');
  });
  target.on('closed', () => clearTimeout(fallback));
}

function buildWindow(route: string): AppWindow {
  const { screen, windows } = platform();
  const { minWidth, minHeight, ...bounds } = windowSizeFor(screen.displayNearest(screen.pointer()).workArea);
  const built = windows.create({
    name: 'main-window',
    kind: 'framed',
    title: 'Dorvane',
    bounds,
    minimumSize: { width: minWidth, height: minHeight },
    backgroundColor: CHALK,
    iconPath: brandIcon(),
  });
  built.maximize();
  built.on('focus', () => waiting && lead(built, waiting));
  forwardRendererLogs(built);
  recoverFromCrashes(built, route);
  attachEditMenu(built, () => getSettings().uiLanguage);
  built.load({ route });
  return built;
}

/** Shows the main window at `route`. One that is open loads its page afresh, and is blank meanwhile: see `showMainWindow`. */
export function createMainWindow(route = '/'): AppWindow {
  asked.emit();
  waiting = undefined;
  const open = mainWindow();
  if (!open) {
    current = buildWindow(route);
    revealOnce(current);
    return current;
  }
  open.load({ route });
  open.bringForward();
  return open;
}

/** Has the page go to `route` after running `preparation`. A page that does not answer is loaded afresh. */
function lead(open: AppWindow, route: PageRoute, preparation = ''): void {
  waiting = undefined;
  const told = open
    .evaluate(`void (${preparation}location.hash = ${JSON.stringify(`#${route}`)})`)
    .then(() => true)
    .catch(() => false);
  void within(PAGE_ANSWER_MS, told, false).then((isThere) => {
    if (!isThere && !open.isClosed()) open.load({ route });
  });
}

function navigate(route: PageRoute, preparation?: string): void {
  const open = mainWindow();
  if (!open) return void createMainWindow(route);
  lead(open, route, preparation);
  open.bringForward();
}

/**
 * For a page that nobody has just asked for: it waits behind the program in front, which keeps the keyboard. What
 * somebody has open stays until they come to it.
 */
export function openBehind(route: PageRoute): void {
  const open = mainWindow();
  waiting = open && !open.isFocused() ? route : undefined;
  if (!open) current = buildWindow(route);
  else if (!waiting) lead(open, route);
  mainWindow()?.demandAttention();
}

/** A preparation that loads the page again when it is there already, and so would not notice. */
const reloadAt = (route: PageRoute) =>
  `location.hash === ${JSON.stringify(`#${route}`)} && location.reload(), `;

/** For a click that asks for the window. `afresh` also loads a page again that is there already. */
export function showMainWindow(route: PageRoute, { afresh = false } = {}): void {
  if (mainWindow()) asked.emit();
  navigate(route, afresh ? reloadAt(route) : '');
}

/** For a request in words. The route may come from a model or a server, so anything but a plain path opens the home page. */
export function openDorvanePage(route: PageRoute): void {
  navigate(PLAIN_ROUTE.test(route) ? route : '/');
}

export function openStudyPage(seed: unknown): void {
  const text = toText(seed).trim().slice(0, STUDY_SEED_CHARS);
  const store = `sessionStorage.setItem('${STUDY_SEED}', ${JSON.stringify(text)}), `;
  // The page takes the topic when it opens.
  navigate('/study', text ? store + reloadAt('/study') : store);
}
