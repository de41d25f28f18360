// The ledger's rules, its text form and its store, without a run.
import fs from 'node:fs';
import path from 'node:path';
import { describe, expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import type { LongTask } from '../../../shared/agent/tasks/long-task.ts';
import type { TodoItem } from '../../../shared/agent/run.ts';
import { DAY_MS, MINUTE_MS } from '../../../shared/basics/time.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import type { StepFact } from '../../agent/loop/long-run.ts';
import { attachEvidence, findItem, syncLedger } from './ledger/evidence.ts';
import { progressOf } from './ledger/progress.ts';
import { addDecision, addQuestion, answerQuestion, newLongTask, noteCheckpoint } from './ledger/record.ts';
import { finalReport, withoutReport } from './ledger/report.ts';
import { driftOf, planLines, selfCheckDue, selfCheckTurn } from './ledger/turns.ts';
import { matchLongTask } from './match.ts';
import { createLongTaskStore } from './store.ts';
import { mergeSubJobs, planSubJobs, runSubJobs, type SplitPart } from './sub-jobs.ts';
import { mergeFromDisk } from './task-md/merge.ts';
import { parseTaskMd } from './task-md/parse.ts';
import { renderTaskMd } from './task-md/render.ts';

useFakeHost();

const NOW = Date.UTC(2026, 9, 7);

/** An entry that begins with "+" is ticked. */
const todoOf = (entries: string[]): TodoItem[] =>
  entries.map((entry) => ({ text: entry.replace(/^\+/, ''), done: entry.startsWith('+') }));
const changed = (index: number, summary: string): StepFact => ({
  index,
  tool: 'files.write',
  summary,
  ok: true,
  proof: 'changed',
});

function ledgerWith(entries: string[], steps: StepFact[] = [], fields: Partial<LongTask> = {}): LongTask {
  const ledger = { ...newLongTask('job', 'Close the month', NOW), ...fields };
  syncLedger(ledger, todoOf(entries), steps, ledger.updatedAt, new Set());
  return ledger;
}

function split(parent: LongTask, parts: SplitPart[]) {
  let count = 0;
  return planSubJobs(parent, parts, () => `part-${++count}`, NOW);
}

describe('the plan', () => {
  it('gives evidence to the ticked item that it is about, or to all when it is about none', () => {
    const ledger = ledgerWith(
      ['+File invoices', '+Pay rent', 'Call'],
      [changed(1, 'save invoices'), changed(2, 'save x')],
    );
    expect(ledger.items.map(({ proof }) => proof.length)).toEqual([2, 1, 0]);
    expect(progressOf(ledger).line).toBe('2 of 3 verified — now: Call');
  });

  it('keeps a reworded item, also after it is ticked', () => {
    const ledger = ledgerWith(['File invoices', 'Pay rent']);
    for (const first of ['File the bills', '+File the bills', '+File the bills'])
      syncLedger(ledger, todoOf([first, 'Pay rent']), [], NOW, new Set());
    expect(planLines(ledger)).toBe('Plan:\n1. [?] File the bills (ticked, NOT VERIFIED)\n2. [>] Pay rent');
  });

  it('takes as evidence only a step that read something back or changed it', () => {
    const ledger = ledgerWith(['+File invoices', 'Pay rent']);
    const look = { index: 3, tool: 'files.list', summary: 'list', ok: true };
    expect(['#2', 2, 'the rent', 0, '#4', 'rent car boat'].map((by) => findItem(ledger, by)?.key)).toEqual([
      ...Array.from({ length: 3 }, () => 'pay rent'),
      ...Array.from({ length: 3 }),
    ]);
    expect(attachEvidence(ledger, 1, look, false).ok).toBe(false);
    expect(attachEvidence(ledger, 1, { ...look, ok: false }, true).ok).toBe(false);
    expect(attachEvidence(ledger, 1, look, true)).toMatchObject({
      item: { proof: ['step 3, files.list: list (read back)'] },
    });
  });

  it('is checked every 12 turns, or after 10 minutes, for drift and for standing still', () => {
    const ledger = ledgerWith(['File invoices']);
    const later = NOW + 10 * MINUTE_MS;
    const due = [
      selfCheckDue(ledger, 11, NOW),
      selfCheckDue(ledger, 12, NOW),
      selfCheckDue(ledger, 2, later),
      selfCheckDue(ledger, 3, later),
    ];
    expect(due).toEqual([false, true, false, true]);
    expect(selfCheckTurn(ledger, 12, ['cats', 'dogs', 'cats', 'dogs'], '')).toContain('SELF-CHECK (DRIFT)');
    expect(driftOf(ledger, ['sort invoices'])).toBe('stalled');
  });

  it('is reported in the language of the request, and the report is not spoken', () => {
    const ledger = ledgerWith(['+أ', 'ب'], [], { task: 'اقفل الشهر' });
    const report = finalReport(ledger, { ok: false, ended: 'limit' });
    expect(report).toMatch(/^ما تم.*\n\? أ — غير مُتحقق.*\n✗ ب — لم يتم بعد\nقل «كمّل/);
    expect(withoutReport(`Half done.\n\n${report}`)).toBe('Half done.');
    expect(ledger.status).toBe('partial');
  });
});

describe('TASK.md', () => {
  function fullLedger(): LongTask {
    const ledger = ledgerWith(['+File invoices', 'See what — failed', 'Pay'], [changed(1, 'save invoices')], {
      task: 'Close the month\n\n## Plan\n> now',
      life: 'work --> home',
    });
    ledger.items.push({ key: 'call', text: 'Call', status: 'skipped', proof: [], note: 'no: number' });
    ledger.items.push({ key: 'tidy', text: 'Tidy', status: 'done', proof: [], note: 'by eye', doneAt: NOW });
    addDecision(ledger, 'Use <!-- euros -->\nonly', NOW);
    addQuestion(ledger, 'Which bank?', NOW);
    addQuestion(ledger, 'Which day?', NOW);
    answerQuestion(ledger, 2, 'Friday', NOW);
    split(ledger, [
      { title: 'Pay', instruction: 'pay', item: 3 },
      { title: '', instruction: 'sweep' },
    ]);
    noteCheckpoint(ledger, 'job', 'saved: 1/2 — ok', NOW);
    selfCheckTurn(ledger, 12, [], '', NOW);
    return { ...ledger, lastCheckTurn: 0, report: 'Done\n## Goal\n\n> not a goal' };
  }

  it('reads back as it was written, with any line ending', () => {
    const text = renderTaskMd(fullLedger());
    expect(parseTaskMd(text)).toEqual(fullLedger());
    expect(parseTaskMd(`\uFEFF${text.replaceAll('\n', '\r\n')}`)).toEqual(fullLedger());
    expect(text).toContain('\n- [?] Tidy — NOT VERIFIED <!-- {"k":"tidy","s":"done"');
  });

  it('is read as far as it can be when it is damaged', () => {
    const header = '<!-- dorvane:task {"id":"a","status":"odd"} -->';
    expect(parseTaskMd(`${header}\n## Plan\n- [x] Pay up <!-- {broken} -->`)).toMatchObject({
      status: 'interrupted',
      items: [{ key: 'pay up', text: 'Pay up', status: 'done' }],
    });
    expect(['', '<!-- dorvane:task {} -->', '<!-- dorvane:task { -->'].map(parseTaskMd)).toEqual([
      null,
      null,
      null,
    ]);
  });

  it("gives back another writer's answers and sub-jobs once, and not its ticks", () => {
    const [live, onDisk] = [fullLedger(), fullLedger()];
    answerQuestion(onDisk, 1, 'Ours');
    onDisk.children[0]!.status = 'done';
    onDisk.items[1]!.status = 'done';
    expect(mergeFromDisk(live, onDisk)).toEqual([
      'sub-job "Pay" is now done (0/0 verified)',
      'answered: "Which bank?" — Ours',
    ]);
    expect(mergeFromDisk(live, onDisk)).toEqual([]);
  });
});

describe('the store', () => {
  it('keeps open ledgers for 14 days and the rest for 2, inside its own folder', () => {
    const store = createLongTaskStore(dataPath('tasks'));
    const aged = (id: string, age: number, status: LongTask['status']) =>
      store.save(ledgerWith(['Pay'], [], { id, status, updatedAt: NOW - age }));
    aged('../open', 14 * DAY_MS, 'partial');
    aged('stale', 14 * DAY_MS + 1, 'partial');
    aged('done', 2 * DAY_MS, 'done');
    aged('long-done', 2 * DAY_MS + 1, 'done');
    expect(aged('..', 0, 'active')).toBeNull();
    for (const [name, days] of [
      ['damaged', 1],
      ['long-damaged', 3],
    ] as const) {
      const folder = path.join(store.root, name);
      fs.mkdirSync(folder);
      fs.utimesSync(folder, new Date(NOW), new Date(NOW - days * DAY_MS));
    }
    expect(store.list(NOW).map(({ id }) => id)).toEqual(['done', '../open']);
    expect(fs.readdirSync(store.root).sort()).toEqual(['damaged', 'done', 'open']);
  });

  it.each([
    ['continue the long task', 'newer'],
    ['Okay Dorvane, continue that', 'newer'],
    ['كمّل المهمة الطويلة', 'newer'],
    ['continue the invoices job', 'older'],
    ['continue the sales invoices for march', undefined],
    ['start a long task on the invoices', undefined],
  ])('takes "%s" to mean %s', (request, id) => {
    const ledgers = [
      ledgerWith(['File invoices'], [], { id: 'older' }),
      ledgerWith(['Pay rent'], [], { id: 'newer', updatedAt: NOW + 1 }),
      ledgerWith(['File invoices'], [], { id: 'part', parent: 'older', updatedAt: NOW + 2 }),
    ];
    expect(matchLongTask(request, ledgers)?.id).toBe(id);
  });
});

describe('sub-jobs', () => {
  const parts = (count: number, item?: number) =>
    Array.from({ length: count }, (_, index) => ({ title: `Part ${index + 1}`, instruction: 'do it', item }));

  it.each([
    [
      [...parts(1), { title: '', instruction: ' ' }],
      null,
      'give at least two parts; one part is just the job itself',
    ],
    [parts(7), null, 'at most 6 parts'],
    [[...parts(1), { title: 'Rest', instruction: '' }], null, 'part "Rest" has no instruction'],
    [parts(2), 'job', 'a sub-job does not split again'],
  ])('are refused (%#)', (given, parent, why) => {
    expect(split(ledgerWith([], [], { parent }), given)).toEqual({ ok: false, why });
  });

  it('run three at a time, and no more start after a stop', async () => {
    const planned = split(ledgerWith([]), parts(4));
    const stop = new AbortController();
    const running = runSubJobs(
      planned.ok ? planned.jobs : [],
      () => Promise.reject(new Error('broke')),
      stop,
    );
    stop.abort();
    expect((await running).map(({ error }) => error)).toEqual([
      'broke',
      'broke',
      'broke',
      'stopped before it started',
    ]);
  });

  it('do not finish an item that they share while one of them is behind', () => {
    const parent = ledgerWith(['File invoices']);
    split(parent, parts(2, 1));
    const lines = mergeSubJobs(parent, [
      { id: 'part-1', ledger: null, error: 'the part could not start' },
      { id: 'part-2', ledger: ledgerWith(['+N to Z'], [changed(1, 'save')]) },
    ]);
    expect(lines[0]).toBe('"Part 1": no TASK.md came back (the part could not start) — not done.');
    expect(parent.items).toMatchObject([{ status: 'pending', proof: [] }]);
  });
});
