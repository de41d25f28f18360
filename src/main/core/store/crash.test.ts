import { spawn } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';
import { expect, test } from 'vitest';
import { setAsideNames } from '../../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { transcript } from '../../../../test/support/dictation/transcripts.ts';
import { flushDataNow, readData, writeData } from './data/data-file.ts';
import { HISTORY_LIMIT } from './data/history.ts';
import { getSettings } from './settings.ts';

const host = useFakeHost();
const KILLS = 30;

/** The last number that the writer reported as saved before it was killed. */
async function killWriterAtRandom(first: number): Promise<number> {
  const script = path.join(import.meta.dirname, 'fixtures/endless-writer.ts');
  const folder = path.dirname(host().app.paths.appData);
  const writer = spawn(process.execPath, [script, folder, String(first)], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  let reported = '';
  writer.stdout.on('data', (chunk: Buffer) => (reported += chunk.toString()));
  writer.stdout.once('data', () => setTimeout(() => writer.kill('SIGKILL'), Math.random() * 40));
  await once(writer, 'close');
  expect(writer.signalCode).toBe('SIGKILL');
  return Number(reported.trim().split('\n').at(-1));
}

test('a writer killed at any moment leaves the old content or the new', { timeout: 600_000 }, async () => {
  writeData({
    ...readData(),
    transcripts: Array.from({ length: HISTORY_LIMIT }, (_, index) => transcript(`old-${index}`)),
  });
  flushDataNow();

  let saved = 0;
  for (let kill = 0; kill < KILLS; kill++) {
    saved = await killWriterAtRandom(saved + 10);
    const { transcripts } = readData();
    expect([saved, saved + 1]).toContain(getSettings().memoryBudgetTokens);
    expect([saved, saved + 1]).toContain(Number(transcripts[0]?.id));
    expect(transcripts).toHaveLength(HISTORY_LIMIT);
  }
  expect([...setAsideNames('settings.json'), ...setAsideNames('flow-data.json')]).toEqual([]);
});
