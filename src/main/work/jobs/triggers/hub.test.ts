import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { readTrigger, type Trigger } from '../../../../shared/jobs/trigger.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { ownerKey } from '../record/model.ts';
import { realEnvironment, type TriggerEnvironment } from './environment.ts';
import { estimate, EtaBook, etaKeyFor } from './eta.ts';
import { PAGE_EVERY_MS, TriggerHub } from './hub.ts';
import { matchesNotification, matchesPageEvent, pageText } from './matching.ts';

useFakeHost();

function hubWith(env: Partial<TriggerEnvironment> = {}) {
  const clock = { now: 1e9 };
  const fired: string[] = [];
  const hub = new TriggerHub(
    { now: () => clock.now, exists: () => false, stat: () => null, ...env },
    (owner, _trigger, detail) => fired.push(`${owner}: ${detail}`),
  );
  return { hub, fired, clock };
}

test('a time that has passed fires just after arming, and a later one on its tick', async () => {
  const { hub, fired, clock } = hubWith();
  hub.add('past', { kind: 'time', at: 5 });
  hub.add('later', { kind: 'time', at: clock.now + 1 });
  expect(fired).toEqual([]);
  await Promise.resolve();
  expect(fired).toEqual(['past: the time came']);
  clock.now++;
  await hub.tick();
  await hub.tick();
  expect(fired).toHaveLength(2);
});

test('an answer wakes only its own job', () => {
  const { hub } = hubWith();
  for (const jobId of ['a', 'b']) hub.add(ownerKey(jobId, 'm2'), { kind: 'answer', questionId: 'q1' });
  expect(hub.answer('a', 'q1', 'blue')).toEqual(['job:a/m2']);
});

test('a file that was missing when armed, and written while the program was closed, wakes its owner', async () => {
  const trigger = { kind: 'file', path: 'out.mp4', change: true } as const;
  hubWith().hub.add('job', trigger);
  const { hub, fired } = hubWith({ exists: () => true });
  hub.add('job', structuredClone(trigger));
  await hub.tick();
  expect(fired).toEqual(['job: out.mp4 was written']);
});

test('a file wakes nobody while it is still being written', async () => {
  const file = { size: 1, mtimeMs: 1e9, ino: 1, birthtimeMs: 1 };
  const { hub, fired, clock } = hubWith({ exists: () => true, stat: () => file });
  hub.add('job', { kind: 'file', path: 'film.mp4' });
  for (let second = 0; second < 20; second++) {
    file.mtimeMs = clock.now += 1000;
    await hub.tick();
  }
  expect(fired).toEqual([]);
  clock.now += 5000;
  await hub.tick();
  expect(fired).toEqual(['job: film.mp4 is there']);
});

test('a file that grows is being written, though Windows does not tell the time of the last write yet', async () => {
  const file = { size: 1, mtimeMs: 1e9 - 60_000, ino: 1, birthtimeMs: 1 };
  const { hub, fired, clock } = hubWith({ exists: () => true, stat: () => file });
  hub.add('job', { kind: 'file', path: 'film.mp4', change: true });
  for (let second = 0; second < 20; second++) {
    clock.now += 1000;
    file.size++;
    await hub.tick();
  }
  expect(fired).toEqual([]);
  clock.now += 5000;
  await hub.tick();
  expect(fired).toEqual(['job: film.mp4 was written']);
});

test('a log that is written to all the time wakes its owner all the same', async () => {
  const file = { size: 1, mtimeMs: 1e9, ino: 1, birthtimeMs: 1 };
  const { hub, fired, clock } = hubWith({ exists: () => true, stat: () => file });
  hub.add('job', { kind: 'file', path: 'server.log', change: true, baseline: '0:0' });
  await hub.tick();
  expect(fired).toEqual([]);
  file.mtimeMs = clock.now += 600_000;
  await hub.tick();
  expect(fired).toEqual(['job: server.log was written']);
});

test('a folder tells which files are new in it', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'inbox-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  writeFileSync(join(folder, 'old.pdf'), 'old');
  const { hub, fired, clock } = hubWith({ ...realEnvironment, now: () => clock.now });
  await setTimeout(20);
  clock.now = Date.now();
  hub.add('job', { kind: 'file', path: folder, change: true });
  await setTimeout(20);
  writeFileSync(join(folder, 'invoice.pdf'), 'new');
  clock.now = Date.now() + 10_000;
  await hub.tick();
  expect(fired).toEqual([`job: ${folder} has these new files: ${join(folder, 'invoice.pdf')}`]);
});

test('a folder wakes nobody before what is downloaded into it has arrived', async () => {
  let isReceiving = true;
  const stat = () => ({ size: 1, mtimeMs: 1, ino: 1, birthtimeMs: 1 });
  const { hub, fired } = hubWith({ exists: () => true, stat, isReceiving: () => isReceiving });
  hub.add('job', { kind: 'file', path: 'Downloads', change: true, baseline: '1:0' });
  await hub.tick();
  expect(fired).toEqual([]);
  isReceiving = false;
  await hub.tick();
  expect(fired).toEqual(['job: Downloads was written']);
});

test('a page that could not be fetched, or whose watch is gone, fires nothing', async () => {
  const answers = ['one', null, 'two'];
  const { hub, fired, clock } = hubWith({ fetchPage: async () => answers.shift() ?? null });
  hub.add('page', { kind: 'page', url: 'https://a.test' });
  await hub.tick();
  clock.now += PAGE_EVERY_MS;
  await hub.tick();
  clock.now += PAGE_EVERY_MS;
  const ticking = hub.tick();
  hub.remove('page');
  await ticking;
  expect([fired, answers]).toEqual([[], []]);
});

test('mail is asked for every two minutes, also after a failure, back to when the wait began', async () => {
  const hasReply = vi
    .fn(async () => ({ replied: true, detail: '' }))
    .mockRejectedValueOnce(new Error('down'));
  let connected = false;
  const { hub, fired, clock } = hubWith({ mail: { name: 'Mail', isConnected: () => connected, hasReply } });
  const trigger: Trigger = { kind: 'email-reply', thread: 'Rent' };
  expect(fillPlaceholders(hub.blocker(trigger, true)!)).toContain('No mail integration');
  connected = true;
  expect(hub.blocker(trigger, true)).toBeNull();
  const armedAt = clock.now;
  hub.add('mail', trigger);
  await hub.tick();
  await hub.tick();
  expect(fired).toEqual([]);
  clock.now += 120_000;
  hub.add('mail', readTrigger(structuredClone(trigger))!);
  await hub.tick();
  expect(fired).toEqual(['mail: a reply on "Rent"']);
  expect(hasReply.mock.calls).toEqual([...Array(2)].map(() => ['Rent', armedAt, undefined]));
});

test.each([
  ['https://a.test/', undefined, 'http://www.a.test:8/x?y', 'title', true],
  ['https://a.test/shop/', undefined, 'https://a.test/shop/1', 'title', true],
  ['https://a.test/shop', undefined, 'https://a.test/shopping', 'title', false],
  ['https://a.test/shop', undefined, 'https://a.test/shop', 'load', false],
  ['https://a.test', 'DONE', 'https://a.test/done', 'load', true],
  ['https://a.test', 'done', 'https://b.test/done', 'title', false],
] as const)('a watch on %s for %s, and an event from %s (%s)', (url, match, seen, kind, fires) => {
  expect(matchesPageEvent({ kind: 'page', url, match }, { url: seen, title: 'Shop', kind })).toBe(fires);
});

test('matches an app by whole words, and a page by its visible text', () => {
  const fires = (app: string) =>
    matchesNotification(
      { kind: 'notification', app: 'whatsapp', match: 'sam  says' },
      { app, title: 'Sam', body: 'Says hi' },
    );
  expect(['WhatsApp Desktop', 'WhatsAppBeta', ''].map(fires)).toEqual([true, false, false]);
  expect(pageText('<style>a{}</style><p>In&nbsp;<!-- <b>1 -->stock</p><SCRIPT>\nif (a<b) c()</script>')).toBe(
    'In stock',
  );
});

test('learns how long a kind of wait takes', () => {
  expect([etaKeyFor('Download the file for my report'), etaKeyFor('the a of')]).toEqual([
    etaKeyFor('download file report'),
    '',
  ]);
  expect(estimate([600, 70, 60, 90, 80])).toEqual({ lowMs: 60, highMs: 90, samples: 5 });
  const save = vi.fn();
  const book = new EtaBook({
    load: () => ({ key: ['x', -1, 1, ...Array.from({ length: 11 }, () => 9000)] }),
    save,
  });
  book.record('key', 4900);
  book.record('key', 5000);
  expect(save).toHaveBeenCalledExactlyOnceWith({ key: [...Array.from({ length: 11 }, () => 9000), 5000] });
});
