// Runs before each file of unit tests on Windows. A test that then asks for something that only Linux has, or that this
// computer lacks, is skipped with that as the reason.
import childProcess from 'node:child_process';
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { asRecord } from '../../../src/shared/basics/records.ts';
import { skipTest } from './skip-test.ts';

const notInstalled = (program: unknown) => `${String(program)} is not installed`;

const WATCHED = [
  [childProcess, 'execFileSync', 'ENOENT', notInstalled],
  [childProcess, 'spawnSync', 'ENOENT', notInstalled],
  [fs, 'symlinkSync', 'EPERM', () => 'links take the developer mode of Windows'],
  [fs, 'symlinkSync', 'ENOTSUP', () => 'Wine makes no links'],
  [process, 'kill', 'ENOSYS', () => 'Windows has no such signal'],
  [process, 'kill', 'ERR_UNKNOWN_SIGNAL', () => 'Windows has no such signal'],
] as const;

for (const [owner, name, code, reason] of WATCHED) {
  const real: (...args: unknown[]) => unknown = Reflect.get(owner, name);
  Reflect.set(owner, name, (...args: unknown[]) => {
    try {
      const result = real.apply(owner, args);
      if (asRecord(asRecord(result).error).code === code) skipTest(reason(args[0]));
      return result;
    } catch (error) {
      if (asRecord(error).code === code) skipTest(reason(args[0]));
      throw error;
    }
  });
}

/** Wine reports a link as made, and makes none. */
const makeLink = fs.symlinkSync;
fs.symlinkSync = (target, place, type) => {
  makeLink(target, place, type);
  if (!fs.lstatSync(place, { throwIfNoEntry: false })) skipTest('Wine makes no links');
};
syncBuiltinESMExports();
