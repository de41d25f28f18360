// A host inside the test's own process, for tests of the platform itself.
import { createChromiumHost } from '../../../src/platform/chromium/host.ts';
import type { Platform } from '../../../src/platform/platform.ts';
import type { AppWindow, PageSource, WindowEvents, WindowOptions } from '../../../src/platform/windows.ts';
import { PROJECT_ROOT } from '../fake-host/fake-app.ts';
import type { Desktop } from './desktop.ts';
import { testChromiumArgs, WindowPages } from './running-app.ts';
import { test as base } from './test.ts';

export interface StartedHost {
  host: Platform;
  /** Quits, and resolves once the host has asked for the exit. */
  stop(): Promise<void>;
}

/** The host reads this process's environment, which is the desktop's until the host is stopped. */
export async function startChromiumHost(
  desktop: Desktop,
  env: Record<string, string> = {},
): Promise<StartedHost> {
  const before = { ...process.env };
  Object.assign(process.env, desktop.env, { DORVANE_CHROMIUM_ARGS: testChromiumArgs() }, env);
  const exit = Promise.withResolvers<number>();
  const host = await createChromiumHost({ root: PROJECT_ROOT, args: [], exit: exit.resolve });
  return {
    host,
    async stop() {
      host.app.quit();
      await exit.promise;
      for (const name of Object.keys(process.env)) delete process.env[name];
      Object.assign(process.env, before);
    },
  };
}

export function nextEvent<Event extends keyof WindowEvents>(
  window: AppWindow,
  event: Event,
): Promise<WindowEvents[Event]> {
  return new Promise((resolve) => window.on(event, (...args) => resolve(args)));
}

export async function loadedWindow(
  host: Platform,
  options: WindowOptions,
  page: PageSource = { html: '<p>A page</p>' },
): Promise<AppWindow> {
  const window = host.windows.create(options);
  const failed = nextEvent(window, 'load-failed').then(([reason]) => Promise.reject(new Error(reason)));
  window.load(page);
  await Promise.race([nextEvent(window, 'loaded'), failed]);
  return window;
}

export const test = base.extend<{ host: Platform; pages: WindowPages }>({
  async host({ desktop }, use) {
    const { host, stop } = await startChromiumHost(desktop);
    await use(host);
    await stop();
  },

  async pages({ host }, use) {
    const pages = new WindowPages(host.app.paths.userData);
    await use(pages);
    await pages.disconnect();
  },
});
