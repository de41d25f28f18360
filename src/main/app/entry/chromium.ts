// The main process under Node, with the system's Chromium for its windows.
import '../launch/young-space.ts';
import path from 'node:path';

// Loaded only once the young space keeps its size.
const { errorMessage } = await import('../../../shared/basics/errors.ts');
const { createChromiumHost } = await import('../../../platform/chromium/host.ts');
const { workInHomeFolder } = await import('../launch/working-folder.ts');
const { startDorvane } = await import('../start-up.ts');

const host = await createChromiumHost({
  // This file is built into dist/chromium.
  root: path.resolve(import.meta.dirname, '../..'),
  args: process.argv.slice(2),
  exit: (code) => process.exit(code),
}).catch((error: unknown) => {
  console.error(`Dorvane cannot start. ${errorMessage(error)}`);
  return process.exit(1);
});

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => host.app.quit());

workInHomeFolder(host);
await startDorvane(host);
