// The main process under Node, with the system's Chromium for its windows.
import '../launch/young-space.ts';
import path from 'node:path';

// Loaded only once the young space keeps its size, and what is compiled already is known.
const { findPaths } = await import('../../../platform/chromium/life-cycle/paths.ts');
const { startFromCompiled } = await import('../launch/compiled.ts');
// This file is built into dist/chromium.
const root = path.resolve(import.meta.dirname, '../..');
startFromCompiled(findPaths(root));

const { errorMessage } = await import('../../../shared/basics/errors.ts');
const { createChromiumHost } = await import('../../../platform/chromium/host.ts');
const { workInHomeFolder } = await import('../launch/working-folder.ts');
const { startDorvane } = await import('../start-up.ts');

const host = await createChromiumHost({
  root,
  args: process.argv.slice(2),
  exit: (code) => process.exit(code),
}).catch((error: unknown) => {
  console.error(`Dorvane cannot start. ${errorMessage(error)}`);
  return process.exit(1);
});

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => host.app.quit());

workInHomeFolder(host);
await startDorvane(host);
