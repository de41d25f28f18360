// Files that another program holds, and a disk that is full, for as long as a test wants them to be.
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import path from 'node:path';
import { onTestFinished, vi } from 'vitest';

type Method =
  | 'readFileSync'
  | 'renameSync'
  | 'copyFileSync'
  | 'rmSync'
  | 'unlinkSync'
  | 'openSync'
  | 'writeFileSync';
type PromiseMethod = 'readFile' | 'rename' | 'copyFile' | 'rm' | 'open' | 'writeFile' | 'appendFile';

const EVERY_USE: readonly Method[] = ['readFileSync', 'renameSync', 'copyFileSync', 'rmSync', 'unlinkSync'];
const EVERY_LATER_USE: readonly PromiseMethod[] = ['readFile', 'rename', 'copyFile', 'rm', 'open'];
const WRITES: readonly Method[] = ['openSync', 'writeFileSync'];
const LATER_WRITES: readonly PromiseMethod[] = ['writeFile', 'appendFile'];

/** Only what names a path that matches fails. Gives the function that ends it. */
function failWhere(
  code: string,
  matches: (file: string, args: readonly unknown[]) => boolean,
  [now, later]: readonly [readonly Method[], readonly PromiseMethod[]],
): () => void {
  const fails = (args: readonly unknown[]) =>
    args
      .slice(0, 2)
      .some((value) => typeof value === 'string' && path.isAbsolute(value) && matches(value, args));
  const error = (name: string, args: readonly unknown[]) =>
    Object.assign(new Error(`${code}: simulated, ${name} '${String(args[0])}'`), { code });
  const spies = [
    ...now.map((name) => {
      const real: (...args: never[]) => unknown = fs[name];
      return vi.spyOn(fs, name).mockImplementation(((...args: never[]) => {
        if (fails(args)) throw error(name, args);
        return Reflect.apply(real, fs, args);
      }) as never);
    }),
    ...later.map((name) => {
      const real: (...args: never[]) => unknown = fs.promises[name];
      return vi.spyOn(fs.promises, name).mockImplementation((async (...args: never[]) => {
        if (fails(args)) throw error(name, args);
        return Reflect.apply(real, fs.promises, args);
      }) as never);
    }),
  ];
  // Those who import a function by its name see the change too.
  syncBuiltinESMExports();
  const end = () => {
    for (const spy of spies) spy.mockRestore();
    syncBuiltinESMExports();
  };
  onTestFinished(end);
  return end;
}

/** A virus scanner or a backup has these files open. Paths beside them, such as "notes.json.tmp", are free. */
export function holdFiles(matches: (file: string) => boolean): () => void {
  return failWhere('EBUSY', matches, [EVERY_USE, EVERY_LATER_USE]);
}

/** Nothing more can be written below a folder: its disk is full, or "EACCES", it may only be read. */
export function fillDisk(folder: string, code = 'ENOSPC'): () => void {
  const isWrite = (args: readonly unknown[]) => typeof args[1] !== 'string' || args[1] !== 'r';
  return failWhere(code, (file, args) => file.startsWith(folder) && isWrite(args), [WRITES, LATER_WRITES]);
}
