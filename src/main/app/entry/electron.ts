// The main process under Electron.
import { createElectronHost } from '../../../platform/electron/host.ts';
import { startDorvane } from '../start-up.ts';

// Not awaited: Electron becomes ready only after this module has finished loading, and start-up waits for that.
void startDorvane(createElectronHost());
