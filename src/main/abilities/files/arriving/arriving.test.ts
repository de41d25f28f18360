import { readFileSync, renameSync } from 'node:fs';
import { basename } from 'node:path';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { isReceiving, waitForFile } from './downloads.ts';
import { pastedName, registerDropInIpc } from './drop-in.ts';

const host = useFakeHost();

/** Waits on a clock of its own, with one event between each two polls. */
function wait(name: string, ...events: (() => unknown)[]) {
  let time = Date.now();
  const sleep = async (ms: number) => [(time += ms), events.shift()?.()];
  return waitForFile({ name, timeoutMs: 4000, now: () => time, sleep });
}

it('answers a download only once it has its name and has stopped growing', async () => {
  putFile('Downloads/other.png');
  const partial = putFile('Downloads/report.pdf.crdownload', 'a');
  const final = inHome('Downloads/report (1).pdf');
  const { file } = await wait(
    'report.pdf',
    () => renameSync(partial, final),
    () => putFile(final, 'abc'),
  );
  expect(file).toEqual({ path: final, name: 'report (1).pdf', bytes: 3 });
});

it('tells a download that never started from one under way, and stops when cancelled', async () => {
  putFile('Downloads/empty.pdf', '');
  expect((await wait('.pdf')).text).toMatch(/nothing matching ".pdf" arrived in .* in 4s/);
  expect((await wait('.pdf', () => putFile('Downloads/a.part'))).text).toContain('still in progress');
  expect((await waitForFile({ signal: AbortSignal.abort() })).text).toBe('FAILED: cancelled');
});

it.each([
  ['my:report?.pdf', 'application/pdf', 'my report.pdf'],
  ['image.png', 'image/jpeg', 'Pasted 090507.jpg'],
  ['../../..', '', 'Pasted 090507'],
  ['x'.repeat(80), 'image/png', `${'x'.repeat(60)}.png`],
])('names the pasted %s', (name, type, saved) => {
  expect(pastedName(name, type, new Date(2026, 0, 1, 9, 5, 7))).toBe(saved);
});

it('saves two pastes of one name side by side, and folds files into the request', async () => {
  registerDropInIpc();
  const { agent } = host().openPage();
  const saved = await Promise.all(
    [1, 2].map((byte) => agent.savePasted('a.png', 'image/png', Uint8Array.of(0, byte).subarray(1))),
  );
  const paths = saved.map((answer) => (answer.ok ? answer.path : ''));
  expect(paths.map((path) => basename(path)).sort()).toEqual(['a (2).png', 'a.png']);
  expect(paths.map((path) => [...readFileSync(path)])).toEqual([[1], [2]]);
  expect(await agent.savePasted('a', '', new Uint8Array())).toEqual({
    ok: false,
    error: 'nothing was pasted',
  });
  expect(await agent.withFiles('Sum up ', ['/a', '', '/a'])).toBe(
    'Sum up\n\nFiles the person gave you for this (use exactly these):\n- /a',
  );
});

it('knows a folder that is receiving a download, and one where a download was given up', () => {
  putFile('Downloads/a.pdf');
  expect(isReceiving(inHome('Downloads'))).toBe(false);
  putFile('Downloads/b.pdf.crdownload');
  expect([0, 120_000].map((later) => isReceiving(inHome('Downloads'), Date.now() + later))).toEqual([
    true,
    false,
  ]);
});
