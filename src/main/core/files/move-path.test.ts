import fs from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { movePath } from './move-path.ts';

useFakeHost();

/** Memory, and so never on the same drive. Windows has no second one that can be counted on. */
const OTHER_DRIVE = '/dev/shm';

function folderIn(place: string): string {
  const folder = fs.mkdtempSync(path.join(place, 'move-path-'));
  onTestFinished(() => fs.rmSync(folder, { recursive: true, force: true }));
  return folder;
}

test.runIf(fs.existsSync(OTHER_DRIVE))('a folder moves to another drive whole, or stays', async () => {
  const [here, there] = [folderIn(tmpdir()), folderIn(OTHER_DRIVE)];
  const [from, to] = [path.join(here, 'papers'), path.join(there, 'papers')];
  fs.mkdirSync(path.join(from, 'old'), { recursive: true });
  fs.writeFileSync(path.join(from, 'old', 'عقد.txt'), 'signed');

  fs.mkdirSync(path.join(to, 'in the way'), { recursive: true });
  await expect(movePath(from, to)).rejects.toThrow();
  expect([fs.readdirSync(from), fs.readdirSync(there)]).toEqual([['old'], ['papers']]);

  fs.rmSync(to, { recursive: true });
  await expect(movePath(from, to, AbortSignal.abort())).rejects.toThrow('aborted');
  expect([fs.readdirSync(from), fs.readdirSync(there)]).toEqual([['old'], []]);

  await movePath(from, to);
  expect(fs.readFileSync(path.join(to, 'old', 'عقد.txt'), 'utf8')).toBe('signed');
  expect([fs.readdirSync(here), fs.readdirSync(there)]).toEqual([[], ['papers']]);
});
