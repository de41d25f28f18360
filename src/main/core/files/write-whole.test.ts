import { spawn } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { inHome, putFile } from '../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { writeWhole } from './write-whole.ts';

const host = useFakeHost();
const KILLS = 10;
const SIZE = 8 * 1024 * 1024;
const textOf = (file: string) => fs.readFileSync(file, 'utf8');
const namesIn = (folder: string) => fs.readdirSync(inHome(folder)).toSorted();

test('whoever is killed while writing leaves a whole file', { timeout: 120_000 }, async () => {
  const file = putFile('letter.txt', 'a'.repeat(SIZE));
  const script = path.join(import.meta.dirname, 'fixtures/endless-save.ts');
  for (let kill = 0; kill < KILLS; kill++) {
    const writer = spawn(process.execPath, [script, path.dirname(host().app.paths.appData), file], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    writer.stdout.once('data', () => setTimeout(() => writer.kill('SIGKILL'), Math.random() * 40));
    await once(writer, 'close');
    expect(writer.signalCode).toBe('SIGKILL');
    const text = textOf(file);
    expect([text.length, new Set(text).size]).toEqual([SIZE, 1]);
  }
});

test('a file stays what it was but for its content', async () => {
  const file = putFile('papers/plan.sh', 'old');
  fs.chmodSync(file, 0o750);
  fs.symlinkSync(file, inHome('link.sh'));
  const { mode } = fs.statSync(file);
  await writeWhole(inHome('link.sh'), Buffer.from('new'));
  expect([textOf(file), fs.statSync(file).mode]).toEqual(['new', mode]);
  expect(fs.lstatSync(inHome('link.sh')).isSymbolicLink()).toBe(true);

  fs.linkSync(file, inHome('papers/second name.sh'));
  await writeWhole(file, Buffer.from('newer'));
  expect(textOf(inHome('papers/second name.sh'))).toBe('newer');

  await writeWhole(inHome('papers/first.txt'), Buffer.from('made'));
  expect(namesIn('papers')).toEqual(['first.txt', 'plan.sh', 'second name.sh']);
});

test('a file that another program holds is written where it is', async () => {
  const file = putFile('papers/plan.txt', 'a longer text than the next');
  const held = Object.assign(new Error('held'), { code: 'EBUSY' });
  const rename = vi.spyOn(fs.promises, 'rename').mockRejectedValue(held);
  onTestFinished(() => rename.mockRestore());
  await writeWhole(file, Buffer.from('new'));
  expect([textOf(file), namesIn('papers')]).toEqual(['new', ['plan.txt']]);
});
