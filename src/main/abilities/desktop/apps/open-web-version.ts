// Opens the web version of an app in the user's browser, in the tab that already shows it if there is one.
import { asNumber, asRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { readTabs } from '../../../../shared/browser/tabs.ts';
import { pageLink, type PageLink } from '../../../agent/loop/links.ts';
import { confirmed, unproved } from '../../../agent/tools/checked.ts';
import { fail, failed } from '../../../agent/tools/failure.ts';
import { browserLink } from '../../../agent/tools/surfaces/desktop-links.ts';
import type { CheckedResult } from '../../../agent/tools/tool.ts';
import { launchTarget } from '../../../core/win32/launch.ts';
import type { WebInstead } from './open-app.ts';
import { tabShowsWebVersion } from './web-versions.ts';

const TAB_COMMAND_MS = 8 * SECOND_MS;
const NEW_TAB_MS = 45 * SECOND_MS;

function leadFor(name: string, { label, reason }: WebInstead): string {
  if (reason === 'asked-for-web') return label;
  return reason === 'not-installed'
    ? `${name} is not installed as a desktop app on this computer, so this is ${label}`
    : `${name} is installed but would not start, so this is ${label}`;
}

/** The rest of the answer after its lead; null when the browser would not. */
async function showInTab(browser: PageLink, web: WebInstead): Promise<string | null> {
  const { result: listed } = await browser.browserCommand('tabs.list', {}, TAB_COMMAND_MS);
  const tabId = readTabs(listed).find((tab) => tabShowsWebVersion(tab.url, web))?.tabId;
  if (tabId !== undefined) {
    const switched = await browser.browserCommand(
      'tabs.activate',
      { tabId, background: false },
      TAB_COMMAND_MS,
    );
    if (switched.ok) {
      return `already open in Chrome; switched to that tab {"tabId":${tabId}}. Work in it with the page tools; do not look for a desktop app.`;
    }
  }
  const params = { url: web.url, active: true, background: false };
  const opened = await browser.browserCommand('tabs.open', params, NEW_TAB_MS);
  if (!opened.ok) return null;
  const newId = asNumber(asRecord(opened.result).tabId);
  return `opened in Chrome${newId > 0 ? ` {"tabId":${newId}}` : ''}. Work in that tab with the page tools; do not look for a desktop app.`;
}

export async function openWebVersion(name: string, web: WebInstead): Promise<CheckedResult> {
  const lead = leadFor(name, web);
  const browser = browserLink.current?.isBrowserConnected() ? pageLink.current : undefined;
  const inTab = browser && (await showInTab(browser, web));
  if (inTab) return confirmed(`${lead}, ${inTab}`);

  const { ok, error } = await launchTarget(web.url);
  if (!ok) return failed(fail('LAUNCH_FAILED', `Could not open ${web.label} (${web.url}).`, error));
  const unreadable = browser
    ? ''
    : ' Chrome is not connected to Dorvane, so the page cannot be read from here.';
  return unproved(`${lead}, opened in the browser (${web.url}).${unreadable}`);
}
