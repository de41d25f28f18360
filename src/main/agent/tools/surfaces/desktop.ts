// The four control surfaces of the desktop, and how each is asked whether it is ready.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import { said } from '../../../../shared/language/said.ts';
import { capabilityOn, saidNotHere } from '../../../core/machine/capabilities.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { type Owner, readOwner } from '../../../core/machine/owner.ts';
import { getFocusContext } from '../../../core/win32/focus.ts';
import { HELPER_DOWN_MESSAGE, winContextDegraded } from '../../../core/win32/helper.ts';
import { appIndex, browserLink, pointerLink } from './desktop-links.ts';
import {
  prepareSurfaces,
  retryUnknown,
  type ProbeAnswer,
  type Readiness,
  type SurfaceProbe,
} from './readiness.ts';

const QUICK_BUDGET_MS = 250;
const WINDOWS_BUDGET_MS = 900;
const WARM_EVERY_MS = 20 * SECOND_MS;

/** What the probes learn on the way. A late probe fills it in after its verdict. */
export interface DesktopFacts {
  focus: FocusContext | null;
  /** The names of the applications that can be launched. */
  apps: string[];
  owner: Owner | null;
}

const apps = () => (FLAGS.winTools ? appIndex.current : undefined);
const namesOf = (list: readonly { name: string }[] = []) => list.map((app) => app.name);

async function askChrome(): Promise<ProbeAnswer> {
  const browser = browserLink.current;
  if (browser?.isBrowserConnected()) return { ready: true };
  if (!browser?.browserReconnectExpected()) {
    const reason = 'the extension is not paired, so every browser tool will fail';
    return { ready: false, reason, isMissing: true };
  }
  return {
    ready: await browser.waitForBrowser(),
    reason: 'its helper is paired but has not reconnected; opening the browser brings it back',
    plainly: said('Your browser is not open, or its helper has not connected.'),
  };
}

async function askWindows(facts: DesktopFacts): Promise<ProbeAnswer> {
  const missing = saidNotHere('ui-automation');
  if (missing) return { ready: false, reason: missing, isMissing: true };
  if (winContextDegraded())
    return { ready: false, reason: HELPER_DOWN_MESSAGE, plainly: said('The Windows helper is not running.') };

  facts.focus = await getFocusContext();
  facts.apps = namesOf(await apps()?.refreshApps());
  return {
    ready: facts.focus !== null,
    reason: 'Windows reported no foreground window, so there is nothing to read controls from yet',
  };
}

function desktopProbes(facts: DesktopFacts): SurfaceProbe[] {
  const applications = capabilityOn('ui-automation') ? 'Windows applications' : 'Desktop applications';
  return [
    {
      id: 'chrome',
      label: 'The browser (its helper is how pages are read and clicked)',
      budgetMs: QUICK_BUDGET_MS,
      ask: askChrome,
    },
    {
      id: 'windows',
      label: `${applications} (named controls, app launching, media keys)`,
      budgetMs: WINDOWS_BUDGET_MS,
      ask: () => askWindows(facts),
    },
    {
      id: 'pixels',
      label: 'Pointer and keyboard (the fallback for apps that publish no controls)',
      budgetMs: QUICK_BUDGET_MS,
      ask: async () => ({
        ready: (await pointerLink.current?.cursorAvailable()) ?? false,
        reason: 'the input layer did not load, so nothing can be clicked or typed by coordinate',
        plainly: said('The pointer and the keyboard could not be used.'),
      }),
    },
    {
      id: 'files',
      label: 'Files on this machine',
      budgetMs: QUICK_BUDGET_MS,
      ask: async () => ({ ready: true }),
    },
  ];
}

export async function prepareDesktop(): Promise<{ readiness: Readiness; facts: DesktopFacts }> {
  const facts: DesktopFacts = { focus: null, apps: namesOf(apps()?.cachedApps()), owner: null };
  const [readiness, owner] = await Promise.all([prepareSurfaces(desktopProbes(facts)), readOwner()]);
  facts.owner = owner;
  return { readiness, facts };
}

export function retryDesktop(readiness: Readiness, facts: DesktopFacts): Promise<Readiness> {
  return retryUnknown(readiness, desktopProbes(facts));
}

let warmedAt = 0;

/** Starts the slow look-ups while the person is still speaking, so that the probes can answer in time. */
export function warmDesktop(now = Date.now()): boolean {
  if (now - warmedAt < WARM_EVERY_MS || !capabilityOn('ui-automation') || winContextDegraded()) return false;
  warmedAt = now;
  void Promise.allSettled([getFocusContext(), apps()?.refreshApps()]);
  return true;
}
