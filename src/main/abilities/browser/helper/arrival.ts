// What follows when a helper comes or goes: it is remembered, the windows are told, and an old one is pointed out.
import { platform } from '../../../../platform/current.ts';
import { browserLabel } from '../../../../shared/browser/browsers.ts';
import { extensionNeedsReload, MIN_EXTENSION_VERSION } from '../../../../shared/browser/extension-version.ts';
import { helperReloadNotice } from '../../../../shared/browser/helper-guide.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { applySettingsChange } from '../../../core/store/settings-effects.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { showMainWindow, toMainWindow } from '../../../core/windows/main-window.ts';
import { sendToPill } from '../../../shell/panels/bar/bar-window.ts';
import { sendToNotch } from '../../../shell/panels/card/state.ts';
import { bridgePort } from '../bridge/bridge.ts';
import {
  type ConnectedExtension,
  connectedExtension,
  isBrowserConnected,
  setConnectedBrowser,
} from '../bridge/helpers-present.ts';
import { programOfPeer } from './detect.ts';
import { applyPreferredBrowser, openExtensionsPage } from './opening.ts';
import { rememberHelper } from './record.ts';

const log = logger('bridge');

const nudged = new Set<string>();

function logArrival({ browser, version }: ConnectedExtension): void {
  const where = browser ? browserLabel(browser) : 'an unrecognised Chromium browser';
  const age = extensionNeedsReload(version)
    ? ` and is ${version || 'unversioned'}, older than ${MIN_EXTENSION_VERSION} — it needs a reload`
    : '';
  log.info(`the helper is in ${where}${age}`);
}

async function onHelperConnected(): Promise<void> {
  const extension = connectedExtension();
  if (!extension) return;
  if (!extension.browser) {
    const program = await programOfPeer(extension.peerPort, bridgePort());
    if (connectedExtension() === extension) setConnectedBrowser(program?.browser ?? null);
  }
  logArrival(extension);
  rememberHelper(extension);
  applyPreferredBrowser();
  if (!getSettings().agentOffWithoutHelper) return;
  applySettingsChange({ agentOffWithoutHelper: false });
  logger('agent').info('the helper connected — the agent is on again');
}

/** Once in a run for each outdated version in each browser. */
function helperReloadNudge(language: string): { title: string; body: string } | null {
  const extension = connectedExtension();
  if (!extension || !extensionNeedsReload(extension.version)) return null;
  const key = `${extension.browser ?? '?'}:${extension.version || 'unversioned'}`;
  if (nudged.has(key)) return null;
  nudged.add(key);
  return helperReloadNotice(language, browserLabel(extension.browser));
}

/** The page with the address to paste comes up where the browser does not open its own. */
async function leadToReload(): Promise<void> {
  const { ok } = await openExtensionsPage();
  if (!ok) showMainWindow('/integrations');
}

function nudgeToReload(): void {
  const notice = helperReloadNudge(uiLanguageOf(getSettings()));
  try {
    if (notice) platform().notifications.show({ ...notice, onClick: () => void leadToReload() });
  } catch (error) {
    log.warn('could not show the reload-the-helper notification:', error);
  }
}

async function welcomeHelper(): Promise<void> {
  noteUse('chrome_helper', 'connected');
  await onHelperConnected();
  // Again, now that its browser is known.
  toMainWindow('browser:status', isBrowserConnected());
  nudgeToReload();
}

export function followHelper(event: string): void {
  if (event === 'connected') {
    welcomeHelper().catch((error: unknown) => log.warn("could not work out the helper's browser:", error));
  } else if (event === 'disconnected') {
    applyPreferredBrowser();
  } else {
    return;
  }
  sendToPill('browser:status', isBrowserConnected());
  sendToNotch('browser:status', isBrowserConnected());
  toMainWindow('browser:status', isBrowserConnected());
}
