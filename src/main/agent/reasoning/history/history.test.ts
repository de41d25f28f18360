import { describe, expect, test } from 'vitest';
import type { AgentTurn } from '../../../../shared/agent/action.ts';
import { compact, compactDue, wireTurns } from './compact.ts';
import { clipObservation, toRecord } from './records.ts';
import { COMPACT_HEADER, renderRecord, renderRunHistory } from './render.ts';

const PICTURE = [{ dataUrl: 'data:image/png;base64,AA==' }];
const conversation = (length: number): AgentTurn[] =>
  Array.from({ length }, (_, index) => ({ role: index % 2 ? 'assistant' : 'user', text: `turn ${index}` }));

/** Every tenth step fails, and every answer is too long for one line. */
function longRun(length: number) {
  const steps = Array.from({ length }, (_, index) => ({
    tool: index % 3 ? 'page.read' : 'page.navigate',
    summary: `open https://example.com/order/${index + 1}`,
    ok: index % 10 !== 0,
    error: index % 10 ? undefined : `problem ${index + 1}`,
    ms: 5,
  }));
  const records = steps.map(({ tool, ok, summary }, index) =>
    toRecord({
      step: index + 1,
      action: tool,
      args: { url: summary.slice(5) },
      ok,
      text: `${ok ? '' : 'FAILED [TIMEOUT]: '}${'word '.repeat(400)}THE-END`,
      effect: index === 1 ? 'NO_CHANGE' : undefined,
    }),
  );
  return { steps, records };
}

describe('a record', () => {
  test.each([
    ['FAILED [TIMEOUT]: page did not load', '[TIMEOUT] page did not load'],
    ['FAILED: nothing  to note', 'nothing to note'],
    ['', 'failed'],
    ['x'.repeat(200), 'x'.repeat(200)],
    ['x'.repeat(12_345), `${'x'.repeat(120)} — 12,345 chars, id obs_17`],
    ['one\ntwo', 'one two — 7 chars, id obs_17'],
    [`${'x'.repeat(119)}${'😀'.repeat(50)}`, `${'x'.repeat(119)} — 219 chars, id obs_17`],
  ])('summarises answer %#', (text, result) => {
    const record = toRecord({ step: 17, action: 'a', text, ok: false });
    expect(record.result).toBe(result);
    expect(record.observationId).toBe(result.endsWith('obs_17') ? 'obs_17' : undefined);
  });

  test('is written in one stable, bounded form', () => {
    const args = {
      z: [-0, 1 / 3, NaN],
      gone: undefined,
      a: { b: { c: {}, d: [1, 2] } },
      long: 'y'.repeat(1400),
    };
    const record = toRecord({
      step: 2,
      action: 'x.y',
      args,
      text: 'fine',
      ok: true,
      ms: 1050,
      effect: 'CHANGED',
    });
    expect(renderRecord(record, 'compact')).toBe(
      `{"step":2,"action":"x.y","args":{"a":{"b":{"c":"{…}","d":"[2 items]"}},"long":"${'y'.repeat(160)}…(+1,240 chars)","z":[0,0.333333,null]},"result":"fine","ok":true,"effect":"CHANGED","ms":1100}`,
    );
    expect(renderRecord(toRecord({ step: 1, action: 'wait', text: 'a\nb', ok: true }), 'prose')).toBe(
      '{"steps":[{"tool":"wait","args":{}}]}\n\nOBSERVATION:\nwait -> a\nb',
    );
  });
});

describe('compaction', () => {
  test('of 250 records keeps the task, plan, todo, every step, the facts, the problems and the recent turns', () => {
    const { steps, records } = longRun(250);
    const turns = conversation(501);
    turns[498]!.images = turns[500]!.images = PICTURE;
    const [opening] = turns;
    const todo = [
      { text: 'a', done: true },
      { text: 'b', done: false, skipped: 'no access' },
      { text: 'c', done: false },
    ];
    compact(turns, steps, ['the total is 42'], {
      keepRecent: 4,
      records,
      task: 'check orders',
      plan: '# Task plan\n',
      todo,
    });

    expect(turns[0]).toBe(opening);
    expect(turns.slice(2).map(({ text, images }) => [text.slice(0, 8), Boolean(images)])).toEqual([
      ['turn 497', false],
      ['turn 498', false],
      ['turn 499', false],
      ['turn 500', true],
    ]);
    const summary = turns[1]!.text;
    const blocks = summary.split('\n\n');
    expect(blocks.toSpliced(4, 1)).toEqual([
      '[Older history was condensed to keep this conversation fast. 496 turns were removed.]',
      'TASK: check orders',
      'PLAN (current; this is the job):\n# Task plan',
      'TODO:\n  [x] a\n  [-] b — skipped: no access\n  [ ] c',
      'FACTS you wrote down:\n  the total is 42',
      [
        'OPEN problems:',
        ...[221, 231, 241].map((step) => `  open https://example.com/order/${step}: problem ${step}`),
      ].join('\n'),
      expect.stringMatching(/^NOW: .*run\.recall.*\nNever state a URL/s),
    ]);
    const [header, ...lines] = blocks[4]!.split('\n');
    expect(header).toBe(COMPACT_HEADER);
    expect(lines.map((line) => JSON.parse(line))).toEqual(records.map(({ detail, ...record }) => record));
    expect(summary).not.toContain('THE-END');
  });

  test('rolls up what is older than 250 records, with its failures', () => {
    const lines = renderRunHistory(longRun(262).records, 'compact').split('\n');
    expect(lines.slice(1, 5)).toEqual([
      'EARLIER: steps 1-12 are summarised, not listed — 10 worked, 2 failed, 1 changed nothing — page.read x8, page.navigate x4',
      expect.stringMatching(/^ {2}step 1 page.navigate FAILED: \[TIMEOUT\] word/),
      expect.stringMatching(/^ {2}step 11 page.read FAILED: /),
      expect.stringMatching(/^\{"step":13,/),
    ]);
    expect(lines).toHaveLength(254);
  });

  test('leaves a short conversation alone, and lists the steps when it has no records', () => {
    const [short, longer] = [conversation(5), conversation(6)];
    for (const turns of [short, longer]) compact(turns, longRun(1).steps, [], { keepRecent: 4 });
    expect(short).toEqual(conversation(5));
    expect(longer[1]!.text).toContain(
      '1 turns were removed.]\n\nDONE (oldest first):\n- open https://example.com/order/1 (failed)',
    );
  });

  test.each([
    [65_001, 0, 5, false],
    [65_001, 0, 6, true],
    [32_000, 20_000, 6, false],
    [32_001, 20_000, 6, true],
    [32_001, 0, 6, false],
  ])('at %i tokens, from %i, after %i turns is due: %s', (tokens, first, turns, due) => {
    expect(compactDue(tokens, first, turns)).toBe(due);
  });
});

test('a picture is sent until the model has replied to it, and stays in the stored turn', () => {
  const turns = conversation(2);
  turns[0]!.images = PICTURE;
  expect(wireTurns(turns)[0]).toEqual({
    role: 'user',
    text: expect.stringContaining('turn 0\n\n[A screenshot'),
  });
  expect(turns[0]!.images).toBe(PICTURE);
});

test('the newest pictures of files go on being sent, as they do not go out of date', () => {
  const turns = conversation(9);
  for (const turn of turns) turn.images = [{ ...PICTURE[0]!, lasts: true }];
  turns[8]!.images!.push(...PICTURE);
  turns.push({ role: 'assistant', text: '' });
  expect(wireTurns(turns).map(({ images = [] }) => images.length)).toEqual([0, 0, 0, 1, 1, 1, 1, 1, 1, 0]);
});

test('each of several pictures keeps its name when others are left out', () => {
  const images = Array.from({ length: 12 }, (_, at) => ({ ...PICTURE[0]!, lasts: true, name: `at ${at}s` }));
  const turns = [
    { role: 'user' as const, text: 'twelve', images },
    { role: 'assistant' as const, text: '' },
  ];
  const [sent] = wireTurns(turns);
  expect(sent?.images?.map(({ name }) => name)).toEqual([
    'at 6s',
    'at 7s',
    'at 8s',
    'at 9s',
    'at 10s',
    'at 11s',
  ]);
  expect(sent?.text).toContain('[No longer shown: at 0s, at 1s, at 2s, at 3s, at 4s, at 5s.');
});

test.each([
  ['page.read', 8400, undefined, 8400],
  ['page.read', 8401, 'lots', 8000],
  ['page.read', 9000, 9000, 9000],
  ['page.read', 30_000, 50_000, 20_000],
  ['run.recall', 30_000, undefined, 30_000],
])('%s of %i characters with maxChars %s shows %i', (tool, length, maxChars, shown) => {
  const [text, notice] = clipObservation(tool, 'x'.repeat(length), 'obs_3', maxChars).split('\n');
  expect(text).toHaveLength(shown);
  if (shown < length)
    expect(notice).toContain(`${length - shown} more characters not shown. run.recall {"id":"obs_3"}`);
});

test('a result is clipped at a late line break', () => {
  expect(clipObservation('a', `${'x'.repeat(7000)}\n${'y'.repeat(3000)}`, 'id')).toMatch(
    /^x+\n\[… 3001 more/,
  );
});
