// The real helper in unit tests: built once for the file, in a new browser for each test that asks for one.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, beforeEach, onTestFinished, vi } from 'vitest';
import { buildExtension } from '../../../scripts/build/build-extension.ts';
import {
  backgroundWorkOf,
  configureBackgroundWork,
} from '../../../src/main/agent/tools/sharing/background-work.ts';
import { getSettings } from '../../../src/main/core/store/settings.ts';
import { bridgeToken } from '../../../src/main/abilities/browser/pairing/stored.ts';
import { runBridge } from './bridge.ts';
import { chromiumAtHand } from './chromium-at-hand.ts';
import { HELPER_ID, UserBrowser } from './user-browser.ts';

export function useUserBrowser() {
  let folder = '';
  let profile = '';
  const extension = () => path.join(folder, 'extension');
  beforeAll(() => {
    folder = mkdtempSync(path.join(tmpdir(), 'dorvane-browser-'));
    return buildExtension(extension());
  });
  beforeEach(() => {
    profile = mkdtempSync(path.join(folder, 'profile-'));
    vi.stubEnv('DORVANE_EXTENSION_IDS', HELPER_ID);
  });
  afterAll(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));

  /** Called again in the same test, it is the same browser after a restart. */
  async function start(args?: string[]): Promise<UserBrowser> {
    chromiumAtHand();
    const browser = await UserBrowser.start({ extension: extension(), profile, args });
    onTestFinished(() => browser.close());
    return browser;
  }

  /** Also runs the bridge and registers the browser's tools. They work in the background, as they do by default. */
  async function paired(args?: string[]): Promise<UserBrowser> {
    onTestFinished(configureBackgroundWork(() => backgroundWorkOf(getSettings())));
    const [port, browser] = await Promise.all([runBridge(), start(args)]);
    await browser.pairByCode(port, bridgeToken());
    return browser;
  }

  return { start, paired };
}
