// The pages' way to the browser helper.
import { platform } from '../../../platform/current.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { disconnectBrowser } from './bridge/bridge.ts';
import { browserCommand } from './bridge/commands.ts';
import { isBrowserConnected } from './bridge/helpers-present.ts';
import { openExtensionsPage } from './helper/opening.ts';
import { agentHasHelper, helperStatus } from './helper/status.ts';
import { armBrowserConnect } from './pairing/attempts.ts';
import { browserPairingInfo, extensionFolder } from './pairing/own-extension.ts';
import { bridgeToken } from './pairing/stored.ts';

export function installBrowserIpc(): void {
  handle('browser:status', () => {
    const { paired, extensionIds } = browserPairingInfo();
    return {
      connected: isBrowserConnected(),
      token: bridgeToken(),
      paired: paired > 0,
      extensionId: extensionIds[0] ?? '',
      takesSpoken: agentHasHelper(),
    };
  });
  handle('browser:helper', helperStatus);
  handle('browser:open-extensions', openExtensionsPage);
  handle('browser:arm-connect', () => {
    armBrowserConnect();
    return true;
  });
  handle('browser:disconnect', () => {
    disconnectBrowser();
    return true;
  });
  handle('browser:show-extension-folder', () =>
    platform()
      .shell.openPath(extensionFolder())
      .then(
        () => true,
        () => false,
      ),
  );
  handle('browser:command', (name: unknown, args: unknown) => browserCommand(asString(name), asRecord(args)));
}
