// What leaves a run, and what is remembered of the problems that it got past.
import { afterEach, describe, expect, it } from 'vitest';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { RunStep } from '../../../../shared/agent/run.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import {
  addConclusion,
  forgetLearned,
  learnedView,
  noteConclusionUsed,
  recallConclusion,
} from './conclusions.ts';
import { forgetLearnedFile, learned } from './learned-file.ts';
import { fixesFromSteps, fixFor, problemWords } from './problems.ts';
import { shareable } from './shareable.ts';
import { draftSkill } from './skill-draft.ts';

describe('shareable', () => {
  it.for([
    ['Typed "my mother\'s name" into the box', 'Typed "…" into the box'],
    ['Opened https://bank.test/a/b?key=1 at once', 'Opened https://bank.test at once'],
    ['Opened https://sam:pass@bank.test/a', 'Opened https://bank.test'],
    ['bank.test stays', 'bank.test stays'],
    ['Saved C:\\Users\\Sam Hill\\Notes\\a.txt', 'Saved C:\\Users\\[user]\\Notes\\a.txt'],
    ['Call +20 100 123 4567 or 12345678', 'Call [number] or 12345678'],
    ["To 'sam@example.test'", "To '[email]'"],
    ['with sk-abcdefghijkl1234 and ghp_abcdefghijkl1234', 'with [secret] and [secret]'],
    [`id ${'a1-'.repeat(12)}`, 'id [token]'],
  ])('turns %s into %s', ([text, clean]) => {
    expect(shareable(text)).toBe(clean);
  });
});

describe('problems', () => {
  const step = (tool: string, ok: boolean, summary: string, error?: string): RunStep => ({
    tool,
    ok,
    summary,
    ms: 1,
    ...(error && { error }),
  });

  it('pairs a failure with the next success of the same tool, but not one command with another', () => {
    withTools(testTool('shell.run', { reachesAnyFile: true }));
    const fixes = fixesFromSteps([
      step('page.click', false, 'Click Save', 'FAILED [NOT_FOUND]: the Save button is hidden'),
      step('page.read', true, 'Read the page'),
      step('page.click', true, 'Click "More", then Save'),
      step('page.click', false, 'Click Save', 'FAILED: the save button is hidden'),
      step('files.read', false, 'Read', 'FAILED: no such file anywhere'),
      step('shell.run', false, 'Run Get-Printer', "The term 'Get-Printer' is not recognized as a name"),
      step('shell.run', true, 'Run dir'),
    ]);
    expect(fixes).toEqual([
      { problem: 'the save button is hidden', fix: 'Click "More", then Save', tool: 'page.click' },
    ]);
    expect(fixFor('FAILED: the Save button is now hidden', fixes, 'page.click')).toBe(fixes[0]);
    expect(fixFor('the Save button is hidden', fixes, 'screen.click')).toBeNull();
  });

  it('knows a failure by its words alone', () => {
    expect(problemWords('FAILED [TIMEOUT]: app.test/x/1 gave 500 for a@b.test in C:\\tmp\\x')).toBe(
      'app.test gave for in'.replace('.', ' '),
    );
    expect(problemWords('https://a.test/b C:\\x 123')).toBe('');
  });
});

it('makes a procedure of a straight way only, and of a detour when a problem was solved on it', () => {
  const done = (tool: string, summary: string) => ({ tool, summary, ok: true, ms: 1 });
  const failed = { ...done('page.click', 'Press Save'), ok: false, error: 'the Save button is hidden' };
  const straight = [
    done('files.read', 'Read bills.txt'),
    done('sheet.create', 'Make bills.xlsx'),
    done('sheet.read', 'Read bills.xlsx'),
    done('sheet.read', 'Read bills.xlsx'),
  ];
  const draft = (
    steps: RunStep[],
    changed: { changed?: true } = { changed: true },
    task = 'Make a sheet of my bills',
  ) => {
    const run = {
      ...changed,
      id: 'r1',
      task,
      outcome: 'done' as const,
      result: 'Done.',
      steps,
    };
    return draftSkill(run, { covered: false, conclusions: [] });
  };
  expect(draft(straight)?.steps).toEqual(['Read bills.txt', 'Make bills.xlsx', 'Read bills.xlsx']);
  const titles = [
    'Download the invoice that Sara Adel sent me yesterday and put it in my accounts folder',
    'Please make a chart in Excel for Omar Nabil from the sales list',
  ].map((task) => draft(straight, undefined, task)?.title);
  expect(titles).toEqual(['Download the invoice', 'Make a chart in Excel']);
  expect(draft(straight, {})).toBeNull();
  expect(draft([failed, ...straight])).toBeNull();
  expect(draft([done('shell.run', 'run Get-Volume | ForEach-Object { $_.Name +…'), ...straight])).toBeNull();
  expect(draft([failed, done('page.click', 'Open the menu'), ...straight])?.fixes).toHaveLength(1);
});

describe('conclusions', () => {
  useFakeHost();
  afterEach(() => {
    setIncognito(false);
    forgetLearnedFile();
  });
  const found = {
    problem: 'FAILED: the export button does nothing',
    fix: 'Press Ctrl+E in its place, says sam@example.test',
    tool: 'page.click',
    app: 'chrome — Budget — Google Sheets',
    origin: 'research',
    runId: 'r1',
  };
  const recall = (tool = 'page.click', app = 'msedge — Budget') =>
    recallConclusion('the export button still does nothing', tool, app);

  it('offers a fix for the same problem in the same place, also after a restart', () => {
    const added = addConclusion(found);
    expect(added?.fix).toBe('Press Ctrl+E in its place, says [email]');
    expect(addConclusion({ ...found, runId: 'r2', fix: 'Use the File menu' })?.id).toBe(added?.id);
    forgetLearnedFile();
    expect(recall()).toMatchObject({ id: added?.id, fix: 'Use the File menu', runId: 'r2' });
    expect(recall('screen.click')).toBeNull();
    expect(recall('page.click', 'figma — Poster')).toBeNull();
    expect(recall('page.click', 'chrome — New tab')).toBeNull();
  });

  it('drops one that stops working, and never learns again what was forgotten', () => {
    const { id } = addConclusion(found)!;
    for (const proved of [true, true, false, false]) noteConclusionUsed(id, proved);
    expect(learned().conclusions).toMatchObject([{ uses: 4, misses: 2 }]);
    noteConclusionUsed(id, false);
    expect(learned().conclusions).toEqual([]);

    const again = addConclusion(found)!;
    expect(learnedView().conclusions).toMatchObject([{ id: again.id, from: 'research' }]);
    expect(forgetLearned(again.id).conclusions).toEqual([]);
    expect(addConclusion(found)).toBeNull();
  });

  it('keeps nothing in incognito', () => {
    const { id } = addConclusion(found)!;
    setIncognito(true);
    expect(addConclusion({ ...found, problem: 'something else entirely failed' })).toBeNull();
    forgetLearned(id);
    expect(learned().conclusions).toHaveLength(1);
  });
});
