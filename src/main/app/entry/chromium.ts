// The main process under Node, with the system's Chromium for its windows.
import '../launch/young-space.ts';
import path from 'node:path';
import { createChromiumHost } from '../../../platform/chromium/host.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { workInHomeFolder } from '../launch/working-folder.ts';
import { startDorvane } from '../start-up.ts';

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
// Not awaited: start-up may import a chunk that in turn imports this module, which would wait for itself.
void startDorvane(host);
