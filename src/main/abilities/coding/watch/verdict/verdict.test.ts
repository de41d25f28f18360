import { reasonsText } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { describe, expect, it } from 'vitest';
import { testResults } from './checks.ts';
import { type EndedJob, followUpDecision, judgeJob } from './judge.ts';

const judge = (job: Partial<EndedJob>) =>
  judgeJob({
    status: 'done',
    exitCode: 0,
    log: 'I have fixed it.',
    changed: ['a'],
    evidence: [],
    ending: { word: 'done', question: '' },
    ...job,
  });

const cargoRun = (crate: string, passed: number, failed = 0) =>
  `     Running unittests src/lib.rs (target/debug/deps/${crate}-0a1b2c3d4e5f6071)
test result: ${failed ? 'FAILED' : 'ok'}. ${passed} passed; ${failed} failed; 0 ignored\n`;

describe('the verdict', () => {
  it.each<[string, Partial<EndedJob>, string, string[]]>([
    ['claimed and changed', {}, 'done', ['1 file changed']],
    [
      'stopped',
      { status: 'stopped', exitCode: null, log: 'Which one?' },
      'not-verified',
      ['stopped by you', '1 file changed'],
    ],
    [
      'out of time',
      { status: 'timed-out', exitCode: null, changed: ['a', 'b', 'c'] },
      'partly',
      ['it ran out of time', '3 files changed'],
    ],
    [
      'crashed',
      { status: 'failed', exitCode: 3, changed: [] },
      'failed',
      ['it exited with code 3', '0 files changed'],
    ],
    [
      'failing tests',
      { log: 'Tests: 1 failed, 4 passed\nDone.' },
      'partly',
      ['checks failed', '1 file changed', 'checks: 1 failed, 4 passed'],
    ],
    [
      'a failed check of our own',
      { evidence: ['Check: npm test — FAILED (exit 1) (job t2)', 'Check: tsc — PASSED (job t3)'] },
      'partly',
      ['checks failed', '1 file changed', 'checks: 1 failed, 1 passed'],
    ],
    [
      'something left',
      { ending: { word: 'part', question: '' } },
      'partly',
      ['it says something is left', '1 file changed'],
    ],
    [
      'tests that were mended',
      {
        log: `> shop@1.0.0 test\n> vitest run\n Tests  1 failed | 4 passed (5)\nnpm error code 1
> shop@1.0.0 types\n> tsc\na.ts(1,2): error TS2345: No.\n> shop@1.0.0 types\n> tsc\n Tests  5 passed (5)`,
        evidence: ['Check: npm test — FAILED (exit 1) (job t2)', 'Check: npm test — PASSED (job t3)'],
      },
      'done',
      ['1 file changed', 'checks: 6 passed'],
    ],
    [
      'one package mended of two',
      { log: 'FAIL\ta.com/x\t0.1s\nFAIL\ta.com/y\t0.1s\nok  \ta.com/x\t0.1s\nok  \ta.com/z\t0.1s' },
      'partly',
      ['checks failed', '1 file changed', 'checks: 1 failed, 2 passed'],
    ],
    [
      'another suite that passes',
      {
        log: 'FAIL src/cart.test.js\nTests: 1 failed, 4 passed, 5 total\nPASS src/shop.test.js\nTests: 9 passed, 9 total',
      },
      'partly',
      ['checks failed', '1 file changed', 'checks: 1 failed, 13 passed'],
    ],
    [
      'another package that passes',
      {
        log: '> cart@1.0.0 test\n> vitest run\n Tests  1 failed (1)\n> shop@1.0.0 test\n> vitest run\n Tests  9 passed (9)',
      },
      'partly',
      ['checks failed', '1 file changed', 'checks: 1 failed, 9 passed'],
    ],
    [
      'the same script for one other file',
      {
        log: '> cart@1.0.0 test\n> vitest run\n Tests  1 failed | 4 passed (5)\n> cart@1.0.0 test\n> vitest run b\n Tests  2 passed (2)',
      },
      'partly',
      ['checks failed', '1 file changed', 'checks: 1 failed, 6 passed'],
    ],
    [
      'another crate that passes',
      { log: cargoRun('cart', 4, 1) + cargoRun('shop', 9) },
      'partly',
      ['checks failed', '1 file changed', 'checks: 1 failed, 13 passed'],
    ],
    [
      'the failed crate again, with a test more, after one that passed before',
      { log: cargoRun('shop', 9) + cargoRun('cart', 4, 1) + cargoRun('shop', 9) + cargoRun('cart', 6) },
      'done',
      ['1 file changed', 'checks: 15 passed'],
    ],
    [
      'a larger suite that tells nothing of itself',
      { log: '  4 passing\n  1 failing\n  9 passing' },
      'partly',
      ['checks failed', '1 file changed', 'checks: 1 failed, 13 passed'],
    ],
    [
      'only the failed file again',
      {
        log: 'PASS a.test.js\nFAIL b.test.js\nTests: 1 failed, 4 passed, 5 total\nPASS b.test.js\nTests: 2 passed, 2 total',
      },
      'done',
      ['1 file changed', 'checks: 2 passed'],
    ],
    [
      'silence',
      { log: '== Dorvane: exit 0\n-----' },
      'not-verified',
      ['it printed nothing', '1 file changed'],
    ],
    [
      'an empty claim',
      { log: 'Done — implemented the parser', changed: [] },
      'not-verified',
      ['it says it finished, but git shows no file changed', '0 files changed'],
    ],
    [
      'a review',
      {
        log: 'Two tests fail.\nTests: 2 failed, 4 passed',
        changed: [],
        ending: { word: 'told', question: '' },
      },
      'done',
      ['0 files changed', 'checks: 2 failed, 4 passed'],
    ],
    [
      'nothing done',
      { changed: [], ending: { word: 'open', question: '' } },
      'failed',
      ['no file changed', '0 files changed'],
    ],
    [
      'no repository',
      { changed: null },
      'not-verified',
      ['nothing here can show the work', 'not a git folder: changes unknown'],
    ],
    [
      'tests without a repository',
      { changed: null, log: '  12 passing' },
      'done',
      ['not a git folder: changes unknown', 'checks: 12 passed'],
    ],
  ])('%s', (_, job, verdict, reasons) => {
    const judged = judge(job);
    expect(judged).toMatchObject({ verdict, question: '' });
    expect(reasonsText(judged.reasons)).toBe(reasons.join('; '));
  });

  it('carries the question that the job ended on, unless its window was closed', () => {
    const question = 'Should I also update the tests?';
    const ending = { word: 'open', question } as const;
    expect(judge({ ending })).toMatchObject({ verdict: 'partly', question });
    expect(judge({ ending, status: 'failed', exitCode: 1 })).toMatchObject({ verdict: 'partly', question });
    expect(judge({ ending, status: 'closed', exitCode: null })).toMatchObject({
      verdict: 'partly',
      question: '',
    });
  });
});

it('counts the results of the usual test runners and builds', () => {
  const lines: [string, number, number][] = [
    ['Tests:       1 failed, 2 skipped, 4 passed, 7 total', 4, 1],
    ['      Tests  3 failed | 9 passed (12)', 9, 3],
    ['Tests:       2 failed, 2 total', 0, 2],
    ['=========== 2 failed, 5 passed in 0.12s ===========', 5, 2],
    ['=========== 5 passed, 1 warning, 1 error in 0.12s ===========', 5, 1],
    ['1 failed, 3 passed in 0.12s', 3, 1],
    ['2 failed in 0.12s', 0, 2],
    ['=== no tests ran in 0.01s ===', 0, 0],
    ['test result: FAILED. 8 passed; 1 failed; 0 ignored', 8, 1],
    ['Passed!  - Failed:     0, Passed:    11, Skipped:     0', 11, 0],
    ['# pass 6', 6, 0],
    ['ℹ fail 2', 0, 2],
    ['FAIL\texample.com/shop\t0.014s', 0, 1],
    ['ok  \texample.com/shop\t0.014s', 1, 0],
    ["src/a.ts(1,2): error TS2345: Argument of type 'x'", 0, 1],
    ['Found 3 errors in 2 files.', 0, 3],
    ['npm error code ELIFECYCLE', 0, 1],
    ['BUILD SUCCESSFUL in 3s', 1, 0],
    ['it passed 3 trains', 0, 0],
  ];
  expect(lines.map(([line]) => [line, testResults([line]).passed, testResults([line]).failed])).toEqual(
    lines,
  );
});

it('follows up on unfinished work until the rounds are used up', () => {
  const partly = { verdict: 'partly', question: '', stopped: false } as const;
  const facts = { setting: 'continue', rounds: 0, maxRounds: 3, runStillWorking: false } as const;
  expect(followUpDecision(partly, facts)).toBe('follow-up');
  expect(followUpDecision(partly, { ...facts, rounds: 3 })).toBe('ask-person');
  expect(followUpDecision(partly, { ...facts, setting: 'tell' })).toBe('none');
  expect(followUpDecision(partly, { ...facts, runStillWorking: true })).toBe('none');
  expect(followUpDecision({ ...partly, question: 'Which?' }, { ...facts, setting: 'tell' })).toBe(
    'ask-person',
  );
  expect(followUpDecision({ ...partly, stopped: true }, facts)).toBe('none');
});
