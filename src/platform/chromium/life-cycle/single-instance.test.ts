import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { claimInstance } from './single-instance.ts';

test.each([
  ['short', 'data'],
  ['long', 'd'.repeat(150)],
])('in a folder with a %s name, the first instance gets the arguments of the second', async (_, name) => {
  const parent = mkdtempSync(path.join(tmpdir(), 'dorvane-instance-'));
  onTestFinished(() => rmSync(parent, { recursive: true }));
  const folder = path.join(parent, name);
  mkdirSync(folder);
  // As a killed instance leaves it: there, with nobody behind it.
  writeFileSync(path.join(folder, 'instance.sock'), '');

  const handed: string[][] = [];
  const lock = await claimInstance(folder, [], (args) => {
    handed.push(args);
    return 'It runs already.';
  });
  expect(lock).toBeDefined();
  const printed = vi.spyOn(process.stdout, 'write').mockReturnValue(true);
  onTestFinished(() => printed.mockRestore());
  expect(await claimInstance(folder, ['dorvane://auth?code=1'], () => '')).toBeUndefined();
  expect(printed).toHaveBeenCalledWith('It runs already.');
  await expect.poll(() => handed).toEqual([['dorvane://auth?code=1']]);
  lock?.close();
});
