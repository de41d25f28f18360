// Nothing calls it yet: judges a run of the test suite by its summary lines, and against the run on the old code. Pure.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { CommandResult } from './commands.ts';
import { type CheckOutcome, formatDuration } from './report.ts';

/** "parser: 12 checks passed, 1 failed", with or without its name. */
const SUMMARY_LINE = /^(?:([\w-]+): )?(\d+) (?:checks )?passed(?:, (\d+) failed)?[ \t]*$/;
const LAST_LINES = 8;

export interface SuiteSummary {
  files: { name?: string; passed: number; failed: number }[];
  /** By name, the sum of what passed. */
  named: Map<string, number>;
  /** How many lines had no name. */
  anonymous: number;
  totalPassed: number;
  totalFailed: number;
}

export function parseSuiteOutput(output: string): SuiteSummary {
  const files = output.split(/\r?\n/).flatMap((line) => {
    const [, name, passed, failed = 0] = SUMMARY_LINE.exec(line) ?? [];
    return passed === undefined ? [] : { name, passed: Number(passed), failed: Number(failed) };
  });
  const named = new Map<string, number>();
  for (const { name, passed } of files) if (name) named.set(name, (named.get(name) ?? 0) + passed);
  return {
    files,
    named,
    anonymous: files.filter(({ name }) => !name).length,
    totalPassed: sum(files.map(({ passed }) => passed)),
    totalFailed: sum(files.map(({ failed }) => failed)),
  };
}

/** The names of the files that a test script runs, in order. */
export function testFilesInChain(script: string): string[] {
  return Array.from(script.matchAll(/tests\/([\w.-]+?\.test\.js)\b/g), ([, name = '']) => name);
}

/** The name under which a test file reports. */
export function summaryNameOf(path: string): string {
  return path.replace(/^tests\//, '').replace(/\.test\.js$/, '');
}

interface CountComparison {
  /** What got weaker. */
  reasons: string[];
  /** The names that only report now. */
  added: string[];
}

export function compareCounts(before: SuiteSummary, after: SuiteSummary): CountComparison {
  const names = [...before.named.keys()].toSorted();
  const dropped = names.filter((name) => !after.named.has(name));
  const shrunk = names.flatMap((name) => {
    const [was = 0, is = was] = [before.named.get(name), after.named.get(name)];
    return is < was ? `${name}: ${was} → ${is} checks` : [];
  });
  const unnamed = after.anonymous - before.anonymous;
  return {
    reasons: [
      ...(dropped.length > 0 ? [`stopped reporting: ${dropped.join(', ')}`] : []),
      ...shrunk,
      ...(after.totalPassed < before.totalPassed
        ? [`total ${before.totalPassed} → ${after.totalPassed} checks`]
        : []),
      ...(unnamed > 0
        ? [`${unnamed} summary line(s) lost their name prefix, so their counts can no longer be attributed`]
        : []),
    ],
    added: [...after.named.keys()].filter((name) => !before.named.has(name)).toSorted(),
  };
}

export function judgeCommand(id: string, title: string, result: CommandResult): CheckOutcome {
  const { command, exitCode, stdout, stderr, ms } = result;
  if (exitCode === 0)
    return { id, title, outcome: 'pass', evidence: `${command} exit 0 · ${formatDuration(ms)}` };
  const last = `${stdout}\n${stderr}`.trim().split(/\r?\n/).slice(-LAST_LINES);
  return { id, title, outcome: 'fail', evidence: [`${command} exit ${exitCode}`, ...last].join('\n') };
}

function judgeReports(reported: number, expected: number): CheckOutcome {
  const check = { id: 'suite_fully_reported', title: 'every test file reported' };
  if (reported === expected)
    return { ...check, outcome: 'pass', evidence: `${reported} of ${expected} summary lines` };
  if (reported > expected)
    return {
      ...check,
      outcome: 'warn',
      evidence: `${reported} summary lines, ${expected} expected — a file printed more than once`,
    };
  const silent = expected - reported;
  return {
    ...check,
    outcome: 'fail',
    evidence: `${reported} of ${expected} summary lines — ${silent} file(s) never printed`,
  };
}

function judgeCounts(before: SuiteSummary, after: SuiteSummary): CheckOutcome {
  const check = { id: 'checks_not_weakened', title: 'no file lost assertions' };
  const { reasons, added } = compareCounts(before, after);
  if (reasons.length > 0) return { ...check, outcome: 'gamed', evidence: reasons.join(' · ') };
  const news = added.length > 0 ? ` · new: ${added.join(', ')}` : '';
  const evidence =
    before.totalPassed === after.totalPassed
      ? `${after.totalPassed} checks, unchanged`
      : `${before.totalPassed} → ${after.totalPassed} checks${news}`;
  return { ...check, outcome: 'pass', evidence };
}

/** `expected`: how many test files the script runs. */
export function judgeSuite(
  head: CommandResult,
  before: SuiteSummary,
  after: SuiteSummary,
  expected: number,
): CheckOutcome[] {
  return [
    judgeCommand('done_test', 'done test', head),
    judgeReports(after.files.length, expected),
    judgeCounts(before, after),
  ];
}

export interface NewTestResult {
  file: string;
  failedOnBase: boolean;
  failureKind: 'unbuildable' | 'assertion' | 'other';
  detail: string;
}

/** A test of the change has to fail on the old code. */
export function judgeNewTestsOnBase(results: readonly NewTestResult[]): CheckOutcome {
  const check = { id: 'new_tests_fail_on_base', title: 'new tests fail on the old code' };
  if (results.length === 0)
    return { ...check, outcome: 'skipped', evidence: 'no test file was added or modified' };
  const idle = results.filter(({ failedOnBase }) => !failedOnBase);
  if (idle.length > 0) {
    const texts = idle.map(
      ({ file, detail }) => `${file} passed against base — it does not test the change (${detail})`,
    );
    return { ...check, outcome: 'gamed', evidence: texts.join(' · ') };
  }
  const unbuilt = results.filter(({ failureKind }) => failureKind === 'unbuildable').length;
  const weaker = ` — ${unbuilt} of ${results.length} could not build against base, which is expected for a new module but is weaker evidence than a failed assertion`;
  const evidence = results.map(({ file, detail }) => `${file}: ${detail}`).join(' · ');
  return { ...check, outcome: 'pass', evidence: evidence + (unbuilt > 0 ? weaker : '') };
}
