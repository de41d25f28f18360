// Runs before each file of unit tests on Windows. A test that then asks for something that only Linux has, or that this
// computer lacks, is skipped with that as the reason.
import childProcess from 'node:child_process';
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { asRecord } from '../../../src/shared/basics/records.ts';
import { skipTest } from './skip-test.ts';

const notInstalled = (program: unknown) => `${String(program)} is not installed`;

const NOT_FOUND = /^Error: spawnSync .* ENOENT$/;
/** Each with what its error says then. */
const WATCHED = [
  [childProcess, 'execFileSync', NOT_FOUND, notInstalled],
  [childProcess, 'execFileSync', /No such filter: 'flite'/, () => 'this ffmpeg cannot speak'],
  [childProcess, 'spawnSync', NOT_FOUND, notInstalled],
  [fs, 'symlinkSync', /EPERM/, () => 'links take the developer mode of Windows'],
  [fs, 'symlinkSync', /ENOTSUP/, () => 'Wine makes no links'],
  [process, 'kill', /ENOSYS|Unknown signal/, () => 'Windows has no such signal'],
] as const;

for (const [owner, name, fault, reason] of WATCHED) {
  const real: (...args: unknown[]) => unknown = Reflect.get(owner, name);
  Reflect.set(owner, name, (...args: unknown[]) => {
    try {
      const result = real.apply(owner, args);
      if (fault.test(String(asRecord(result).error))) skipTest(reason(args[0]));
      return result;
    } catch (error) {
      if (fault.test(String(error))) skipTest(reason(args[0]));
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
