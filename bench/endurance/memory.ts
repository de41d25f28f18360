// What the process holds once its garbage is gone.
import { readdirSync } from 'node:fs';
import v8 from 'node:v8';
import { runInNewContext } from 'node:vm';
import { sleep } from '../../src/shared/basics/time.ts';
import type { Program } from './program.ts';

const MB = 2 ** 20;
/** Buffers are freed, and pages given back, a moment after the collection that finds them dead. */
const COLLECTIONS = 4;
const BETWEEN_COLLECTIONS_MS = 250;

export interface Use {
  liveMb: number;
  residentMb: number;
  descriptors: number;
  windows: number;
}

/** The scripted peers remember all that they were sent, and the fake host its closed windows. The program does not. */
function forgetRecords({ host, provider, desktop }: Program): void {
  const { created } = host.windows;
  created.splice(0, created.length, ...host.windows.all());
  const records = [provider.chat.calls, provider.speech.calls, desktop.helper.requests];
  for (const record of [...records, ...created.map(({ sent }) => sent)]) record.length = 0;
}

export async function measureUse(program: Program): Promise<Use> {
  forgetRecords(program);
  v8.setFlagsFromString('--expose-gc');
  const collect: (options: object) => void = runInNewContext('gc');
  for (let round = 0; round < COLLECTIONS; round++) {
    // The only kind that also gives back the heap's empty pages, without which the resident size is mostly chance.
    collect({ type: 'major', execution: 'sync', flavor: 'last-resort' });
    await sleep(BETWEEN_COLLECTIONS_MS);
  }
  const { heapUsed, external, rss } = process.memoryUsage();
  return {
    liveMb: (heapUsed + external) / MB,
    residentMb: rss / MB,
    descriptors: readdirSync('/dev/fd').length,
    windows: program.host.windows.all().length,
  };
}
