// The main process under Electron.
import '../launch/young-space.ts';
import { createElectronHost } from '../../../platform/electron/host.ts';
import { workInHomeFolder } from '../launch/working-folder.ts';
import { startDorvane } from '../start-up.ts';

const host = createElectronHost();
workInHomeFolder(host);
// Not awaited: Electron becomes ready only after this module has finished loading, and start-up waits for that.
void startDorvane(host);
