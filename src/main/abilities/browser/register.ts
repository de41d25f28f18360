// The user's browser: the bridge to the helper extension, and the agent's page tools.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { pageLink } from '../../agent/loop/links.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { browserLink } from '../../agent/tools/surfaces/desktop-links.ts';
import { account } from '../../core/account/credentials.ts';
import { getSettings } from '../../core/store/settings.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { bridgePort, startBrowserBridge } from './bridge/bridge.ts';
import { browserCommand, configureBridgeBackground } from './bridge/commands.ts';
import { configureBrowserPairing } from './bridge/connect.ts';
import {
  browserReconnectExpected,
  connectedExtension,
  isBrowserConnected,
  onBrowserEvent,
  waitForBrowser,
} from './bridge/helpers-present.ts';
import { installBrowserIpc } from './handlers.ts';
import { followHelper } from './helper/arrival.ts';
import { askToConnect } from './helper/connect-prompt.ts';
import { detectDefaultBrowser, programOfPeer } from './helper/detect.ts';
import { applyPreferredBrowser } from './helper/opening.ts';
import { browserTools } from './tools/browser-tools.ts';

export { stopBrowserBridge } from './bridge/bridge.ts';

export function registerBrowser(): Unsubscribe {
  installBrowserIpc();
  const undos = [
    configureBrowserPairing({
      account,
      prompt: askToConnect,
      programAt: (peerPort) => programOfPeer(peerPort, bridgePort()),
    }),
    configureBridgeBackground(() => getSettings().agentBackground),
    onBrowserEvent(followHelper),
    settingsEffects.fill('agentBrowser', applyPreferredBrowser),
    browserLink.fill({ isBrowserConnected, browserReconnectExpected, waitForBrowser, connectedExtension }),
    pageLink.fill({ browserCommand }),
    registerTools(browserTools),
  ];
  return combinedUndo(undos);
}

export async function startBrowser(): Promise<void> {
  applyPreferredBrowser();
  // The agent's refusal names the default browser, and cannot wait to ask for it.
  void detectDefaultBrowser();
  await startBrowserBridge();
}
