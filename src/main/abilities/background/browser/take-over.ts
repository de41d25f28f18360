// The user takes the background browser over, to see to something themselves, and hands it back.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { BrowserMode, TakeOverAnswer } from '../../../../shared/browser/watch.ts';
import { openLease } from '../../../agent/tools/sharing/leases.ts';
import { backgroundPageLock } from '../../../agent/tools/sharing/resource-locks.ts';
import { backgroundAvailability, forgetAvailability } from './availability.ts';
import { forgetPages, markHandedBack, pageIds, refreshPages, reopenPages } from './pages.ts';
import {
  backgroundMode,
  isRelaunching,
  launch,
  runningServer,
  stopServers,
  whileRelaunching,
} from './running.ts';
import type { BackgroundServer } from './server.ts';

const DONE: TakeOverAnswer = { ok: true };

/** While the user has the browser they hold every page, and the agent's steps wait for them. */
const theirs = openLease('user:take-over', 'you (taken over)');

let takingOver: Promise<TakeOverAnswer> | null = null;

function relaunch(mode: BrowserMode): Promise<BackgroundServer> {
  return whileRelaunching(async () => {
    await refreshPages();
    await runningServer()?.close();
    const server = await launch(mode);
    await reopenPages(server);
    return server;
  });
}

/** In the order in which every run takes them, so that no two wait for each other. */
async function holdEveryPage(): Promise<boolean> {
  // From here on no page is added.
  if (!(await theirs.take(backgroundPageLock({})))) return false;
  const locks = pageIds().map((page) => backgroundPageLock({ page }));
  for (const lock of locks.sort()) if (!(await theirs.take(lock))) return false;
  return true;
}

async function takeOverNow(): Promise<TakeOverAnswer> {
  const available = await backgroundAvailability();
  if (!available.ok) return { ok: false, reason: available.reason };
  try {
    if (!(await holdEveryPage())) throw new Error('the background browser was stopped');
    const server = await relaunch('user');
    // Closing its window hands it back too. When Dorvane stops it, they hold nothing any more.
    server.onEnd(() => {
      if (!isRelaunching() && theirs.held().length > 0) void handBack();
    });
    return DONE;
  } catch (error) {
    theirs.releaseAll();
    return { ok: false, reason: errorMessage(error) };
  }
}

/** Opens the browser in front of the user, once the agent's steps on its pages have ended. */
export async function takeOver(): Promise<TakeOverAnswer> {
  if (backgroundMode() === 'user') return DONE;
  takingOver ??= takeOverNow().finally(() => (takingOver = null));
  return takingOver;
}

export async function handBack(): Promise<TakeOverAnswer> {
  try {
    if (backgroundMode() !== 'job') await relaunch('job');
    markHandedBack();
    return DONE;
  } catch (error) {
    return { ok: false, reason: errorMessage(error) };
  } finally {
    theirs.releaseAll();
  }
}

export async function stopBackgroundBrowser(): Promise<void> {
  forgetPages();
  theirs.releaseAll();
  await stopServers();
  forgetAvailability();
}
