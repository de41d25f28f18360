import fs from 'node:fs';
import { gzipSync } from 'node:zlib';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { testTool } from '../../../../../test/support/agent/tools.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { failingWith } from '../../../../../test/support/data-folder.ts';
import {
  queuedFeedbackCount,
  useTelemetryReceiver,
  type Upload,
} from '../../../../../test/support/telemetry-receiver.ts';
import { registerToolFacts } from '../../../../shared/agent/tool-facts.ts';
import { asRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { sha256Hex } from '../../store/digest.ts';
import { writeSealedFile } from '../../store/sealed.ts';
import { emit } from '../events.ts';
import { queueRun } from '../runs.ts';
import { BATCH, batchEvery, closeBatchIfDue, closedBatches, flush, park } from './batches.ts';
import { drain, flushAndDrain } from './drain.ts';
import { queueFeedback } from './feedback-queue.ts';
import { outboxPath, writeLines, writeQueued } from './files.ts';
import { claimOutbox, discardQueue, startEvents, stopEvents } from './lifecycle.ts';
import { frameRun } from './run-frame.ts';
import { onRunUploaded, pendingRunIds } from './run-queue.ts';

const receiver = useTelemetryReceiver();

const numbers = (count: number) => Array.from({ length: count }, (_, index) => index);
const emitNumbered = (count: number) => numbers(count).forEach((hits) => emit('memory.recalled', { hits }));
const hitsOf = (lines: Upload['lines']) => lines.map(({ payload }) => asRecord(payload).hits);
const delivered = () => hitsOf(receiver().taken());

function run(id: string, tool = 'page.click') {
  return {
    id,
    task: 'a task',
    ok: false,
    steps: [{ tool, ok: false }],
    ms: 5,
    startedAt: '2026-01-01T00:00:00.000Z',
  };
}

function skipAhead(ms: number): void {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + ms });
}

describe('batches', () => {
  it('closes a batch at its 200th line, and otherwise by an age that grows with the install', () => {
    emitNumbered(BATCH + 1);
    closeBatchIfDue();
    expect(closedBatches()).toHaveLength(1);
    skipAhead(MINUTE_MS);
    closeBatchIfDue();
    expect(closedBatches()).toHaveLength(2);

    const now = Date.now();
    const limits = [now - HOUR_MS, now - 3 * HOUR_MS, now - 3 * DAY_MS, 0].map(
      (seen) => batchEvery(seen, now) / MINUTE_MS,
    );
    expect(limits).toEqual([1, 5, 10, 10]);
  });

  it('sends after a restart what a crash left in the open batch', async () => {
    emitNumbered(3);
    park();
    const leftBehind = fs.readFileSync(outboxPath('open-batch.part'));
    stopEvents();
    discardQueue();
    writeQueued(outboxPath('open-batch.part'), leftBehind);

    startEvents();
    await drain();
    expect(delivered()).toEqual([0, 1, 2]);
    expect(receiver().uploads[0]?.headers).toMatchObject({
      'x-dorvane-raw-bytes': String(leftBehind.length),
      'x-dorvane-tz': expect.stringMatching(/^-?\d+$/),
    });
    expect(closedBatches()).toEqual([]);
  });

  it('keeps lines that could not be written, and sends before the computer sleeps', async () => {
    emitNumbered(2);
    vi.spyOn(fs, 'writeFileSync').mockImplementationOnce(failingWith('EIO'));
    flush();
    receiver().host.power.events.emit('suspend');
    await expect.poll(delivered).toEqual([0, 1]);
  });

  it('sends what lies behind a batch that cannot be read', async () => {
    fs.mkdirSync(outboxPath('0-unreadable.ndjson'), { recursive: true });
    emitNumbered(2);
    await flushAndDrain();
    expect([delivered(), closedBatches()]).toEqual([[0, 1], []]);
  });

  it('drops what waits for one account when another signs in, and keeps it for the same one', async () => {
    claimOutbox('first');
    emitNumbered(2);
    flush();
    claimOutbox('first');
    expect(closedBatches()).toHaveLength(1);
    claimOutbox('second');
    expect(closedBatches()).toEqual([]);
  });

  it.each([
    ['names them', (bad: number[]) => bad],
    ['does not name them', () => undefined],
    ['names lines that are not there', () => [99]],
  ])('loses only the refused lines when a 422 %s', async (_, name) => {
    receiver().answer = ({ lines }) => {
      const bad = hitsOf(lines).flatMap((hits, index) => (hits === 1 || hits === 5 ? [index] : []));
      return bad.length > 0 ? { status: 422, body: { rejected: name(bad) } } : undefined;
    };
    emitNumbered(8);
    await flushAndDrain();
    expect(delivered().filter((hits) => hits !== undefined)).toEqual([0, 2, 3, 4, 6, 7]);
    expect(closedBatches()).toEqual([]);
  });

  it.each([
    [500, [0, 1, 2]],
    [429, [0, 1, 2]],
    [401, [0, 1, 2]],
    [413, []],
  ])('after a %i still has %j', async (status, kept) => {
    receiver().answer = () => ({ status });
    emitNumbered(3);
    await flushAndDrain();
    receiver().answer = () => undefined;
    await drain();
    expect(delivered()).toEqual(kept);
  });

  it("strips an older version's batch, sends its feedback apart, and deletes its clips", async () => {
    const old = [
      { type: 'memory.recalled', payload: { query: 'private', hits: 4 } },
      { type: 'feedback.sent', payload: { text: 'Hello' } },
    ];
    writeLines(
      outboxPath('1-old.ndjson'),
      old.map((line) => JSON.stringify(line)),
    );
    writeQueued(outboxPath('audio', 'clip.webm'), 'sound');
    await drain();
    expect(receiver().uploads.map(({ lines }) => lines)).toEqual([
      [{ type: 'memory.recalled', payload: { hits: 4 } }],
      [old[1]],
    ]);
    expect(fs.existsSync(outboxPath('audio'))).toBe(false);
  });

  it('drops the oldest batches beyond 200', () => {
    fs.mkdirSync(outboxPath(), { recursive: true });
    for (const age of numbers(200)) {
      fs.writeFileSync(outboxPath(`${age}.ndjson`), '');
      fs.utimesSync(outboxPath(`${age}.ndjson`), 1, 1000 - age);
    }
    emitNumbered(1);
    flush();
    expect(closedBatches()).toHaveLength(200);
    expect(closedBatches()).not.toContain(outboxPath('199.ndjson'));
  });
});

describe('feedback', () => {
  it('tries a refused report every 30 minutes, and gives up after 30 days', async () => {
    receiver().answer = () => ({ status: 403 });
    queueFeedback({ text: 'Hello' });
    const after = async (ms: number) => {
      skipAhead(ms);
      await drain();
      return [receiver().uploads.length, queuedFeedbackCount()];
    };
    expect([
      await after(0),
      await after(29 * MINUTE_MS),
      await after(2 * MINUTE_MS),
      await after(31 * DAY_MS),
    ]).toEqual([
      [1, 1],
      [1, 1],
      [2, 1],
      [3, 0],
    ]);
  });

  it('keeps a report that is only locked, and ends the whole pass at a 401', async () => {
    queueFeedback({ text: 'Hello' });
    const original = fs.readFileSync;
    vi.spyOn(fs, 'readFileSync').mockImplementation((file, options) =>
      String(file).includes('feedback') ? failingWith('EBUSY')() : original(file, options),
    );
    await drain();
    vi.restoreAllMocks();

    receiver().answer = () => ({ status: 401 });
    emitNumbered(1);
    await flushAndDrain();
    expect(receiver().uploads).toMatchObject([{ lines: [{ type: 'feedback.sent' }] }]);
    expect(queuedFeedbackCount()).toBe(1);
  });
});

describe('runs', () => {
  it('keeps a run, sealed, until its hash is confirmed', async () => {
    const confirmed: string[] = [];
    onRunUploaded((id) => confirmed.push(id));
    onTestFinished(() => onRunUploaded(undefined));
    receiver().answer = () => ({ status: 200, body: { sha256: 'another' } });
    onTestFinished(registerToolFacts('gdocs.save', testTool('gdocs.save', { app: 'google' })));
    expect(await queueRun(run('g', 'Gdocs.save'))).toBe(false);
    expect(await queueRun(run('../run: 1'), { trigger: 'caps' })).toBe(true);
    await drain();
    receiver().answer = () => ({ status: 415 });
    await drain();
    expect(fs.readFileSync(outboxPath('runs', 'run1.run.sealed'), 'latin1')).not.toContain('page.click');

    receiver().answer = () => undefined;
    await drain();
    expect([confirmed, pendingRunIds()]).toEqual([['run1'], []]);
    expect(receiver().uploads.at(-1)?.lines).toMatchObject([
      {
        schema: 'run-summary',
        v: 3,
        summary: {
          outcome: 'unfinished',
          trigger: 'caps',
          tools: ['browser'],
          toolFailures: [{ tool: 'page.click', code: 'no_code', n: 1 }],
        },
      },
    ]);
  });

  it("sends only the summary of an older version's runs", async () => {
    const summary = { ok: true, task: 'private' };
    const body = gzipSync('private');
    writeSealedFile(
      outboxPath('runs', 'a.run.sealed'),
      frameRun({ id: 'a', summary, recipe: null, sha256: sha256Hex(body), rawBytes: 7 }, body),
    );
    writeQueued(outboxPath('runs', 'b.json'), JSON.stringify({ summary, body: 'private' }));
    writeQueued(outboxPath('runs', 'c.run.sealed'), 'damaged');
    await drain();

    const contentFree = { ok: true, schemaV: 3 };
    expect(
      receiver()
        .taken('/api/runs')
        .map((sent) => sent.summary),
    ).toEqual([contentFree, contentFree]);
    for (const { headers } of receiver().uploads)
      expect(atob(String(headers['x-dorvane-run']))).not.toContain('private');
    expect(fs.readdirSync(outboxPath('runs'))).toEqual([]);
  });

  it('holds a run in memory where it cannot be sealed, and drops it at sign-out', async () => {
    const logged = consoleLines();
    receiver().host.encryption.available = false;
    receiver().answer = () => ({ status: 503 });
    await queueRun(run('held'));
    await drain();
    expect(pendingRunIds()).toEqual(['held']);
    expect(logged.join()).toContain('cannot seal files');

    const beingCompressed = queueRun(run('late'));
    discardQueue();
    expect([await beingCompressed, pendingRunIds()]).toEqual([false, []]);
  });
});

it("writes nothing of a signed-out user's back, whatever the upload in flight is answered", async () => {
  receiver().answer = () => {
    discardQueue();
    return { status: 422, body: { rejected: [0] } };
  };
  emitNumbered(3);
  await flushAndDrain();
  expect([receiver().uploads.length, closedBatches()]).toEqual([1, []]);
});

it("sends the next user's lines although the last user's pass has not ended", async () => {
  const { promise: answered, resolve: answer } = Promise.withResolvers<undefined>();
  receiver().answer = () => answered;
  emitNumbered(1);
  const pass = flushAndDrain();
  await expect.poll(() => receiver().uploads.length).toBe(1);
  discardQueue();
  emitNumbered(3);
  const next = flushAndDrain();
  answer(undefined);
  await Promise.all([pass, next]);
  expect(hitsOf(receiver().uploads[1]?.lines ?? [])).toEqual([0, 1, 2]);
});
