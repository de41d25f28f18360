import { expect, test } from 'vitest';
import {
  cleanLearnActivity,
  cleanLearnBrief,
  cleanLearnScreenshot,
  foldSample,
  selectLearnEvidence,
  type TimelineEntry,
} from './learn-evidence.ts';
import { isCorrection, ledgerEvents, parseSkillPin, type LedgerRun } from './ledger.ts';

const WINDOW = { at: 1, app: 'Excel.EXE', title: 'Totals' };
const JPEG = 'data:image/jpeg;base64,AAA=';

test.each([
  { app: 'KeePass.exe' },
  { title: 'Online Banking - Sign in' },
  { title: 'البنك الأهلي' },
  { title: `${'A long page title '.repeat(10)} - Incognito` },
])('nothing of the private window %j is kept', (place) => {
  const sample = { ...WINDOW, ...place };
  expect(cleanLearnActivity({ ...sample, kind: 'click' })).toBeNull();
  expect(cleanLearnScreenshot({ ...sample, dataUrl: JPEG })).toBeNull();
  expect(foldSample([], sample, 5)).toEqual([{ at: 1, app: '(private)', title: '(private)', ms: 5 }]);
});

test('events, screenshots and the brief are cleaned', () => {
  const click = {
    ...WINDOW,
    kind: 'click',
    button: 1,
    x: -20,
    y: 1400,
    target: { role: 'edit<>', name: 'PIN code' },
  };
  const place = { at: 1, app: 'Excel', title: 'Totals', x: 0, y: 1000 };
  expect(cleanLearnActivity(click)).toEqual({
    ...place,
    kind: 'click',
    button: 1,
    target: { role: 'edit', name: '' },
  });
  expect(cleanLearnActivity({ ...click, kind: 'scroll' })).toEqual({ ...place, kind: 'scroll' });
  expect(cleanLearnActivity({ ...click, kind: 'key' })).toBeNull();
  const pictures = [JPEG, JPEG.replace('jpeg', 'png'), JPEG.slice(0, -1).padEnd(140_001, 'A')];
  expect(pictures.map((dataUrl) => cleanLearnScreenshot({ ...WINDOW, dataUrl }) !== null)).toEqual([
    true,
    false,
    false,
  ]);
  expect([{ job: ' a\0b ', references: 3 }, 'x'].map(cleanLearnBrief)).toEqual([
    { job: 'a b', references: '', situations: '' },
    null,
  ]);
});

test('samples of one window fold together, and the review removes what the person took out', () => {
  const timeline: TimelineEntry[] = [];
  for (const title of ['a', 'a', 'embanking', 'a']) foldSample(timeline, { ...WINDOW, title }, 10);
  const evidence = {
    startedAt: 0,
    endedAt: 1,
    timeline,
    narration: [],
    activity: [],
    screenshots: [],
    brief: null,
  };
  expect(selectLearnEvidence(evidence, { timeline: [2, 2, 7, -1, '0'] }).timeline).toMatchObject([
    { title: 'a', ms: 20 },
    { title: 'embanking', ms: 10 },
  ]);
});

test('a skill pin keeps its first valid items', () => {
  expect(parseSkillPin(' mail.gmail@3 ,mail.gmail@4,a@1,Big@1,ab@1234567')).toEqual([
    { id: 'mail.gmail', version: 3 },
  ]);
});

test('corrections are told from other remarks', () => {
  const corrections = [
    'No, the other file',
    'no',
    'um, I meant Tuesday',
    'wrong one',
    'لا مش ده',
    'You opened the wrong tab',
  ];
  expect(corrections.filter(isCorrection)).toEqual(corrections);
  expect(['Nothing else', 'no worries about that', 'لازم تكمل', 'undoubtedly'].filter(isCorrection)).toEqual(
    [],
  );
});

test('the ledger holds the ended, public, pinned runs and their corrections, in time order', () => {
  const run = (id: string, ms: number, more: Partial<LedgerRun> = {}): LedgerRun => ({
    id,
    ms,
    task: 'sum it up',
    startedAt: new Date(0).toISOString(),
    outcome: 'done',
    skillPin: 'ab@1',
    ...more,
  });
  const records = [
    run('limit', 50, { outcome: 'limit' }),
    run('looped', 40, { loopHits: 2 }),
    run('old', 10),
    run('asked', 20, { outcome: 'asked' }),
    run('private', 20, { task: 'open a private window' }),
    run('unpinned', 20, { skillPin: '' }),
    run('undated', 20, { startedAt: 'never' }),
  ];
  const corrections = ['old', 'private', 'missing'].map((runId) => ({ runId, at: 45 }));
  expect(ledgerEvents(records, 10, corrections).map(({ runId, kind }) => `${runId} ${kind}`)).toEqual([
    'looped recovered',
    'old corrected',
    'limit failed',
  ]);
  const newest = ledgerEvents(
    Array.from({ length: 250 }, (_, index) => run('r', 250 - index)),
    0,
    [],
  );
  expect([newest.length, newest[0]?.at]).toEqual([200, 51]);
});
