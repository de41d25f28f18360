// The person's browser: a real Chromium with the real helper loaded into it.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { type BrowserContext, chromium, type Page } from '@playwright/test';
import { extensionIdFromKey } from '../../../src/main/abilities/browser/pairing/extension-ids.ts';
import { findChromium } from '../../../src/platform/installed-chromium.ts';
import { asRecord, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { EXTENSION_FOLDER } from '../../../src/shared/browser/protocol.ts';
import { type Desktop, NO_OUTSIDE_HOSTS } from '../e2e/desktop.ts';
import { PROJECT_ROOT } from '../fake-host/fake-app.ts';

const manifest = asRecord(
  JSON.parse(readFileSync(path.join(PROJECT_ROOT, 'extension/manifest.json'), 'utf8')),
);

export const HELPER_ID = extensionIdFromKey(asString(manifest.key));

export interface UserBrowserOptions {
  /** The built helper. */
  extension: string;
  /** Use the same folder again for a restart. */
  profile: string;
  /** A desktop's environment, to show the browser there. Without one it is headless. */
  env?: Record<string, string>;
  args?: string[];
}

export class UserBrowser {
  readonly context: BrowserContext;

  private constructor(context: BrowserContext) {
    this.context = context;
  }

  static async start({ extension, profile, env, args = [] }: UserBrowserOptions): Promise<UserBrowser> {
    const context = await chromium.launchPersistentContext(profile, {
      executablePath: findChromium(),
      headless: !env,
      env,
      viewport: null,
      ignoreDefaultArgs: ['--disable-extensions'],
      args: [
        `--load-extension=${extension}`,
        NO_OUTSIDE_HOSTS,
        '--disable-gpu',
        '--window-size=1000,700',
        ...args,
      ],
    });
    return new UserBrowser(context);
  }

  /** With the built helper, on a test's own desktop. */
  static onDesktop({ home, env }: Desktop, args?: string[]): Promise<UserBrowser> {
    return UserBrowser.start({
      extension: path.join(PROJECT_ROOT, EXTENSION_FOLDER),
      profile: path.join(home, 'browser-profile'),
      env,
      args,
    });
  }

  /** The helper's popup, in a tab of its own, with the helper pointed at a bridge. */
  async popup(port: number): Promise<Page> {
    if (this.context.serviceWorkers().length === 0) await this.context.waitForEvent('serviceworker');
    const popup = await this.open(`chrome-extension://${HELPER_ID}/popup.html`);
    await popup.evaluate(`chrome.storage.local.set({ port: ${port} })`);
    return popup;
  }

  async pairByCode(port: number, code: string): Promise<void> {
    const popup = await this.popup(port);
    await enterCode(popup, code);
    await popup.getByText('Connected. Dorvane can use this browser.').waitFor();
    await popup.close();
  }

  /** As the person would: in a new tab, in front. */
  async open(url: string): Promise<Page> {
    const page = await this.context.newPage();
    await page.goto(url);
    return page;
  }

  /** As the browser does with an idle helper. An alarm wakes it within half a minute. */
  async dropHelper(): Promise<void> {
    const session = await this.context.newCDPSession(
      this.context.pages()[0] ?? (await this.context.newPage()),
    );
    const { targetInfos } = await session.send('Target.getTargets');
    const workers = targetInfos.filter(
      ({ type, url }) => type === 'service_worker' && url.includes(HELPER_ID),
    );
    for (const { targetId } of workers) await session.send('Target.closeTarget', { targetId });
    await session.detach();
  }

  /** What the browser's page of extensions lists as the helper's errors, from now on. */
  async watchErrors(): Promise<() => Promise<string[]>> {
    const page = await this.open('chrome://extensions');
    const id = JSON.stringify(HELPER_ID);
    await page.evaluate('chrome.developerPrivate.updateProfileConfiguration({ inDeveloperMode: true })');
    await page.evaluate(
      `chrome.developerPrivate.updateExtensionConfiguration({ extensionId: ${id}, errorCollection: true })`,
    );
    return () =>
      page.evaluate(
        `chrome.developerPrivate.getExtensionInfo(${id}).then((info) => info.runtimeErrors.map((error) => error.message))`,
      );
  }

  close(): Promise<void> {
    return this.context.close();
  }
}

export async function enterCode(popup: Page, code: string): Promise<void> {
  const field = popup.getByLabel('Pairing code');
  if (!(await field.isVisible())) await popup.getByText('Use a pairing code instead').click();
  await field.fill(code);
  await field.press('Enter');
}

export function storedInHelper(popup: Page): Promise<UnknownRecord> {
  return popup.evaluate('chrome.storage.local.get()');
}
