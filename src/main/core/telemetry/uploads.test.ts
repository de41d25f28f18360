// The uploads beside the event batches: improvement events, correction pairs and the skill ledger.
import fs from 'node:fs';
import { describe, expect, it, vi } from 'vitest';
import { fileJson, putFile } from '../../../../test/support/data-folder.ts';
import { useTelemetryReceiver } from '../../../../test/support/telemetry-receiver.ts';
import { asList, asRecord } from '../../../shared/basics/records.ts';
import { HOUR_MS } from '../../../shared/basics/time.ts';
import { publicId } from '../../../shared/telemetry/improvement/values.ts';
import { account } from '../account/credentials.ts';
import { dataPath } from '../store/data-folder.ts';
import { setIncognito } from '../store/incognito.ts';
import { captureCorrection, holdClipForCorrection, setPairConsent } from './correction-pairs.ts';
import { noteImprovedCorrection, noteImprovedDictation, noteLibraryRulesFired } from './improvement/hooks.ts';
import { sendDue } from './improvement/queue.ts';
import { drain } from './outbox/drain.ts';
import { outboxPath, readLines } from './outbox/files.ts';
import { drainSkillLedger, notePossibleCorrection, noteSkillRun } from './skill-ledger.ts';

const receiver = useTelemetryReceiver({ datasetConsent: true });

const batchSizes = () => receiver().uploads.map(({ lines }) => asList(lines[0]?.events).length);
const skipHours = (hours: number) =>
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + hours * HOUR_MS });

describe('improvement events', () => {
  const queued = () => readLines(dataPath('improve', 'queue.ndjson'));
  const dictate = (times: number) =>
    Array.from({ length: times }, () => noteImprovedDictation('t', { words: 3 }));

  it('waits for its time, keeps a batch through a 503, and changes its token with the day', async () => {
    dictate(2);
    await sendDue();
    expect(batchSizes()).toEqual([]);

    receiver().answer = () => ({ status: 503 });
    skipHours(1);
    await sendDue();
    skipHours(5);
    await sendDue();
    expect(batchSizes()).toEqual([2]);

    receiver().answer = () => undefined;
    skipHours(24);
    await sendDue();
    expect([batchSizes(), queued()]).toEqual([[2, 2], []]);
    expect(new Set(receiver().uploads.map(({ lines }) => lines[0]?.tok)).size).toBe(2);
  });

  it('sends a full queue at once, without its damaged lines, and keeps what comes meanwhile', async () => {
    dictate(199);
    fs.appendFileSync(dataPath('improve', 'queue.ndjson'), 'not JSON\n');
    dictate(5);
    receiver().answer = () => void dictate(1);
    await Promise.all([sendDue(), sendDue()]);
    expect([batchSizes(), queued().length]).toEqual([[199], 6]);
  });

  it('joins a correction to the library rules that changed its dictation', () => {
    noteLibraryRulesFired(['git hub -> GitHub.', 'figure ma -> Figma']);
    noteImprovedDictation('t1', { process: 'Code.exe', language: 'en' });
    noteImprovedCorrection('t1', 'Ask GitHub and Figma about it', 'Ask Gita and Figma about it');
    expect(JSON.parse(queued()[1] ?? '')).toMatchObject({
      appCat: 'code_editor',
      reverted: [publicId('rule', 'git hub')],
      kept: [publicId('rule', 'figure ma')],
    });
  });
});

describe('correction pairs', () => {
  const hold = (id: string, type = 'audio/webm;codecs=opus', language = 'ar-EG') =>
    holdClipForCorrection(id, Buffer.from('sound'), type, 1200.4, language);

  it('sends the last correction of an Arabic dictation, masked, even one made during the upload', async () => {
    hold('arabic');
    hold('english', 'audio/webm', 'en');
    hold('wave', 'audio/wav');
    expect(['english', 'wave', 'arabic'].map((id) => captureCorrection(id, 'كلم', 'كلمه'))).toEqual([
      false,
      false,
      true,
    ]);
    expect(captureCorrection('arabic', 'كلم', ' كلم ')).toBe(false);

    receiver().answer = () => void captureCorrection('arabic', 'كلم', 'كلمني ٠١٠ ١٢٣٤ ٥٦٧٨ a@b.eg');
    await drain();
    receiver().answer = () => undefined;
    await drain();
    expect(receiver().taken('/api/corrections')).toMatchObject([
      { corrected: 'كلمه' },
      {
        language: 'ar',
        corrected: 'كلمني [number] [email]',
        mimeType: 'audio/webm',
        durationMs: 1200,
        audio: btoa('sound'),
      },
    ]);
  });

  it('holds 20 recordings for 48 hours, and deletes a pair unsent once consent is gone', async () => {
    for (let number = 0; number < 21; number++) hold(`t${number}`);
    expect(fs.readdirSync(outboxPath('pairs-held'))).toHaveLength(40);
    skipHours(49);
    hold('new');
    expect(fs.readdirSync(outboxPath('pairs-held')).sort()).toEqual(['new.bin', 'new.json']);

    captureCorrection('new', 'كلم', 'كلمه');
    setPairConsent(() => false);
    await drain();
    expect([receiver().uploads, fs.readdirSync(outboxPath('corrections'))]).toEqual([[], []]);
  });
});

describe('the skill ledger', () => {
  const run = {
    id: 'run-00000001',
    task: 'Fill in the form',
    startedAt: '2026-01-01T00:00:00Z',
    ms: 5,
    ok: true,
    skillPin: 'forms@2',
  };
  const waiting = () => asList(asRecord(fileJson('skill-feedback.json')).events);
  const putLedger = (count: number, ownerId = account()?.id) =>
    putFile('skill-feedback.json', {
      ownerId,
      events: Array.from({ length: count }, (_, n) => ({
        runId: `old-run-${n}`,
        skills: [],
        kind: 'ok',
        at: 1,
      })),
    });

  it("queues each run and kind once, replaces another account's ledger, and keeps all through a 503", async () => {
    putLedger(3, 'someone else');
    receiver().answer = () => ({ status: 503 });
    noteSkillRun(run);
    noteSkillRun(run);
    noteSkillRun({ ...run, id: 'run-00000002', task: 'Open a private window' });
    notePossibleCorrection(run.id, 'No, the other one');
    notePossibleCorrection(run.id, 'Thanks');
    await drainSkillLedger();
    expect(waiting()).toMatchObject([
      { kind: 'ok', skills: [{ id: 'forms', version: 2 }] },
      { kind: 'corrected' },
    ]);
  });

  it('sends in fifties, and changes nothing once incognito has been touched', async () => {
    await drainSkillLedger();
    putLedger(120);
    receiver().answer = () => {
      if (receiver().uploads.length === 3) for (const on of [true, false]) setIncognito(on);
      return undefined;
    };
    await drainSkillLedger();
    expect([batchSizes(), waiting().length]).toEqual([[50, 50, 20], 20]);
  });
});
