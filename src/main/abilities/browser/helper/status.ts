// How the helper stands, for the Integrations page and for the agent's start.
import { browserLabel, browserToGuide, extensionsPageUrl } from '../../../../shared/browser/browsers.ts';
import { extensionNeedsReload, MIN_EXTENSION_VERSION } from '../../../../shared/browser/extension-version.ts';
import { CHROME_HELPER_PAGE } from '../../../../shared/browser/helper-guide.ts';
import type { HelperStatus } from '../../../../shared/browser/helper-status.ts';
import { siteOrigin } from '../../../core/net/addresses.ts';
import { getSettings } from '../../../core/store/settings.ts';
import {
  browserReconnectExpected,
  connectedExtension,
  isBrowserConnected,
} from '../bridge/helpers-present.ts';
import { browserArmedAt, lastPairingAttempt } from '../pairing/attempts.ts';
import { adviseOnPairing } from '../pairing/decisions.ts';
import { extensionFolder, ownExtensionIds } from '../pairing/own-extension.ts';
import { detectDefaultBrowser, detectInstalledBrowsers } from './detect.ts';
import { rememberedBrowser } from './record.ts';

export async function helperStatus(): Promise<HelperStatus> {
  const defaultBrowser = await detectDefaultBrowser();
  const installed = await detectInstalledBrowsers();
  const settings = getSettings();
  const extension = connectedExtension();
  const connected = extension !== null;
  const attempt = lastPairingAttempt();
  const armedAt = browserArmedAt();
  const extensionId = ownExtensionIds()[0] ?? '';
  const guide = browserToGuide({
    connected: extension?.browser ?? rememberedBrowser(),
    chosen: settings.agentBrowser,
    defaultBrowser,
    installed,
  });
  return {
    attempt,
    armedAt,
    extensionId,
    advice: adviseOnPairing({ now: Date.now(), connected, armedAt, browser: guide, attempt }),
    connected,
    folder: extensionFolder(),
    version: extension?.version ?? '',
    needsReload: connected && extensionNeedsReload(extension.version),
    minVersion: MIN_EXTENSION_VERSION,
    browser: extension?.browser ?? null,
    guide,
    guideLabel: browserLabel(guide),
    extensionsUrl: extensionsPageUrl(guide, extensionId),
    defaultBrowser,
    installed,
    agentOff: settings.agentOffWithoutHelper === true,
    helperPage: `${siteOrigin()}${CHROME_HELPER_PAGE}`,
  };
}

/** Whether the agent may start. A helper that is only away for now does not hold it up. */
export function agentHasHelper(): boolean {
  return isBrowserConnected() || (!getSettings().agentOffWithoutHelper && browserReconnectExpected());
}
