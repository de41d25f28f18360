// Somebody else's program, to dictate and paste into: one text area in a Chromium of its own.
import { mkdtempSync } from 'node:fs';
import path from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { findChromium } from '../../../src/platform/installed-chromium.ts';
import { type Desktop, NO_OUTSIDE_HOSTS } from './desktop.ts';
import { until } from './processes.ts';

export interface Editor {
  page: Page;
  /** Its X window. */
  windowId: string;
  text(): Promise<string>;
  /** Brings it to the front, and waits until it has the keyboard. */
  focus(): Promise<void>;
  hasFocus(): Promise<boolean>;
  close(): Promise<void>;
}

export async function openEditor(desktop: Desktop, title = 'Scratch pad'): Promise<Editor> {
  const html = `<title>${title}</title><textarea autofocus style="position:fixed;inset:0;width:100%;height:100%;font-size:18px"></textarea>`;
  const context = await chromium.launchPersistentContext(mkdtempSync(path.join(desktop.folder, 'editor-')), {
    executablePath: findChromium(),
    env: desktop.env,
    headless: false,
    viewport: null,
    args: [
      `--app=data:text/html;charset=utf-8,${encodeURIComponent(html)}`,
      '--window-position=40,40',
      '--window-size=800,600',
      '--test-type',
      '--disable-gpu',
      NO_OUTSIDE_HOSTS,
    ],
  });
  const page = await until("the editor's page", () =>
    context.pages().find((found) => found.url().startsWith('data:')),
  );
  const field = page.locator('textarea');
  await field.focus();
  const find = () => desktop.xdotool('search', '--onlyvisible', '--name', `^${title}$`).catch(() => '');
  const [windowId = ''] = (await until("the editor's window", find)).split('\n');

  const hasFocus = async () => (await desktop.focusedWindow()) === windowId;
  async function focus(): Promise<void> {
    await until('the editor to have the focus', () =>
      desktop.xdotool('windowactivate', windowId).then(hasFocus),
    );
  }
  await focus();
  return { page, windowId, text: () => field.inputValue(), focus, hasFocus, close: () => context.close() };
}
