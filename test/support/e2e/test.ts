// Playwright's `test`, with a desktop of its own for each test and the means to run the built program on it.
import { existsSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { test as base } from '@playwright/test';
import { markAiReviewed } from '../../../src/main/core/store/data/markers.ts';
import { setSettings } from '../../../src/main/core/store/settings.ts';
import { platform } from '../../../src/platform/current.ts';
import type { Account } from '../../../src/shared/account/account.ts';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import { type ProviderChoice, seedProviders, seedSignIn } from '../local-api/data-folder.ts';
import { type ScriptedProvider, startScriptedProvider } from '../local-api/scripted-provider.ts';
import { setGoalAsked } from '../progress.ts';
import { Desktop } from './desktop.ts';
import { type Editor, openEditor } from './editor.ts';
import { Outside } from './outside.ts';
import { SETTLED_IN } from './routes.ts';
import { RunningApp, type RunOptions } from './running-app.ts';
import { seed } from './seed.ts';

export { expect } from '@playwright/test';

export interface LaunchOptions extends RunOptions {
  /** Saved before the program starts. */
  settings?: SettingsPatch;
  /** Leaves a new data folder as a new user has it. Otherwise it starts past the welcome and the tour. */
  firstRun?: boolean;
  /** Runs before the program starts, and may call any store: `seed: () => upsertTranscript(entry)`. */
  seed?: () => unknown;
  /** Starts signed in, with `provider` behind the local API. A record is laid over the account. */
  signedIn?: boolean | Partial<Account>;
  /** Which routes `provider` serves: both, when signed in, unless this says otherwise. */
  providers?: ProviderChoice;
}

interface Fixtures {
  desktop: Desktop;
  outside: Outside;
  provider: ScriptedProvider;
  /** Starts the program. Call it again for a restart, or for a second instance. */
  launch: (options?: LaunchOptions) => Promise<RunningApp>;
  /** Opens another program to type into, and gives it the focus. */
  openEditor: (title?: string) => Promise<Editor>;
}

export const test = base.extend<Fixtures>({
  async desktop({}, use) {
    const desktop = await Desktop.start();
    await use(desktop);
    await desktop.stop();
  },

  async outside({}, use) {
    const outside = await Outside.start();
    await use(outside);
    outside.stop();
  },

  async provider({}, use) {
    const provider = await startScriptedProvider();
    await use(provider);
    await provider.close();
  },

  async launch({ desktop, outside, provider }, use, info) {
    const apps: RunningApp[] = [];
    await use(async ({ settings, firstRun, seed: write, signedIn, providers, ...options } = {}) => {
      if (signedIn || providers) seedProviders(desktop.userData, provider, providers);
      if (signedIn) {
        const account = signedIn === true ? {} : signedIn;
        await seed(desktop, () => seedSignIn(desktop.userData, platform().encryption, account));
        // The dictionary's first review would take answers that a test has scripted for something else.
        await seed(desktop, markAiReviewed);
      }
      const isNewFolder = !existsSync(path.join(desktop.userData, 'settings.json'));
      if (isNewFolder && !firstRun && !settings?.onboarding)
        await seed(desktop, () => setSettings(SETTLED_IN));
      // The question for a daily goal would cover every page.
      if (signedIn || settings || !firstRun) await seed(desktop, () => setGoalAsked(true));
      if (settings) await seed(desktop, () => setSettings(settings));
      if (write) await seed(desktop, write);
      const app = new RunningApp(desktop, {
        ...options,
        env: { DORVANE_OUTSIDE_ORIGIN: outside.origin, ...options.env },
      });
      apps.push(app);
      return app;
    });
    if (info.status !== info.expectedStatus) {
      await desktop.screenshot(info.outputPath('screen.png')).catch(() => {});
      writeFileSync(info.outputPath('output.txt'), apps.map((app) => app.output).join('\n'));
      console.error(`The screen and the program's output are in ${info.outputDir}`);
    }
    for (const app of apps) await app.quit();
    for (const app of apps) app.checkFeatures();
  },

  async openEditor({ desktop }, use) {
    const editors: Editor[] = [];
    await use(async (title) => {
      const editor = await openEditor(desktop, title);
      editors.push(editor);
      return editor;
    });
    for (const editor of editors) await editor.close();
  },
});
