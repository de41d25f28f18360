// How a new version tells the waiting watcher that it runs when it cannot write the marker: a full disk is no reason to
// end it and put the old one back.
import net from 'node:net';
import { dataPath } from '../../../core/store/data-folder.ts';
import { shortHash } from '../../../core/store/digest.ts';

/** What the signal says. */
export const RUNS = 'runs';

/** A named pipe, which reads like a file. The version before has to know it by the same name. */
export function launchSignal(version: string): string {
  return String.raw`\\.\pipe\dorvane-runs-${version}-${shortHash(dataPath(), 8)}`;
}

/** Given until the program ends. */
export function giveLaunchSignal(version: string): void {
  // Elsewhere this would be the name of a file.
  if (process.platform !== 'win32') return;
  net
    .createServer((watcher) => watcher.on('error', () => {}).end(`${RUNS}\r\n`))
    .on('error', () => {})
    .listen(launchSignal(version))
    .unref();
}
