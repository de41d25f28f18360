// The main process under Electron, which becomes ready only after this module has finished loading.
import '../launch/young-space.ts';

// Loaded only once the young space keeps its size, and what is compiled already is known.
const { findPaths } = await import('../../../platform/electron/paths.ts');
const { startFromCompiled } = await import('../launch/compiled.ts');
startFromCompiled(findPaths());

const { createElectronHost } = await import('../../../platform/electron/host.ts');
const { workInHomeFolder } = await import('../launch/working-folder.ts');
const { startDorvane } = await import('../start-up.ts');

const host = createElectronHost();
workInHomeFolder(host);
// Not awaited: it waits until Electron is ready.
void startDorvane(host);
