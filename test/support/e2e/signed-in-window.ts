// The built program on a desktop of its own, for scripts and benchmarks, which have no test fixtures.
import type { Page } from '@playwright/test';
import { setSettings } from '../../../src/main/core/store/settings.ts';
import { platform } from '../../../src/platform/current.ts';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import { seedSignIn } from '../local-api/data-folder.ts';
import { setGoalAsked } from '../progress.ts';
import { Desktop } from './desktop.ts';
import { Loudspeakers } from './loudspeakers.ts';
import { Outside } from './outside.ts';
import { SETTLED_IN } from './routes.ts';
import { RunningApp } from './running-app.ts';
import { seed } from './seed.ts';

interface Preparations {
  fillStores?: () => unknown;
  /** Gives the desktop sound devices, in place of a microphone that beeps. */
  realSound?: boolean;
  /** Another entry file than the built program's. */
  main?: string;
}

export async function withSignedInWindow<T>(
  settings: SettingsPatch,
  work: (page: Page, app: RunningApp, desktop: Desktop, sound?: Loudspeakers) => Promise<T>,
  { fillStores, realSound = false, main }: Preparations = {},
): Promise<T> {
  const desktop = await Desktop.start();
  const outside = await Outside.start();
  let app: RunningApp | undefined;
  try {
    await seed(desktop, async () => {
      seedSignIn(desktop.userData, platform().encryption);
      setSettings({ ...SETTLED_IN, ...settings });
      setGoalAsked(true);
      await fillStores?.();
    });
    const sound = realSound ? await Loudspeakers.start(desktop) : undefined;
    app = new RunningApp(desktop, { main, realSound, env: { DORVANE_OUTSIDE_ORIGIN: outside.origin } });
    return await work(await app.page(), app, desktop, sound);
  } finally {
    await app?.quit();
    outside.stop();
    await desktop.stop();
  }
}
