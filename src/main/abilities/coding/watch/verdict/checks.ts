// The results of tests and builds that a job's log shows, and those that Dorvane's own checks noted in its file.
import { sum } from '../../../../../shared/basics/numbers.ts';
import { cutText } from '../../../../../shared/text/cut.ts';

const MAX_LINES = 6;
const LINE_CHARS = 200;
/** The shortest line that counts anything is "#pass1", and each holds one of these. */
const SHORTEST = 6;
const MAY_COUNT = /pass|fail|error|ERR!|BUILD|Build|\ds\b|\(cached\)/i;
/** A summary line is short. More of a line is not looked at. */
const LOOKED_AT = 1000;

export interface CheckCounts {
  passed: number;
  failed: number;
}

export interface TestTally extends CheckCounts {
  ran: boolean;
  lines: string[];
}

type Named = Partial<Record<keyof CheckCounts | 'of', string>>;

interface CheckRule {
  /** What it says holds until this runner says it anew. */
  runner: string;
  /** The groups hold the counts, and what was checked where a run covers several. */
  shape: RegExp;
  /** For a line without a number of its own. */
  counts?: Partial<CheckCounts>;
  /** Whether the line belongs to the same run as the last: always, or unless that one ended it by failing. */
  goesOn?: 'always' | 'after a pass';
}

/** It runs other runners, and repeats that they failed. */
const NPM = 'npm';

/** The first that matches decides the line. Runs of spaces have become one space, so none is looked at twice. */
const CHECK_RULES: readonly CheckRule[] = [
  // Jest, Vitest and Playwright
  {
    runner: 'jest',
    shape: /^ ?tests? ?:? (?:(?<failed>\d+) failed ?[,|]? ?)?(?:\d+ skipped ?[,|]? ?)?(?<passed>\d+) passed/i,
  },
  // When none passed
  { runner: 'jest', shape: /^ ?tests ?:? (?<failed>\d+) failed\b/i },
  // pytest, which draws no line around its counts when it is to be quiet
  {
    runner: 'pytest',
    shape: /^=* ?(?:(?<passed>\d+) passed, )?(?:\d+ [a-z]+, )?(?<failed>\d+) errors? in [\d.]+s\b/,
  },
  {
    runner: 'pytest',
    shape:
      /^=* ?(?=\d+ (?:failed|passed)\b.* in [\d.]+s\b)(?:(?<failed>\d+) failed,? ?)?(?:(?<passed>\d+) passed)?/i,
  },
  // cargo, which goes on to the next target only after a pass, or says at the end how many failed
  {
    runner: 'cargo',
    shape: /test result: (?:ok|FAILED)\. (?<passed>\d+) passed; (?<failed>\d+) failed/i,
    goesOn: 'after a pass',
  },
  { runner: 'cargo', shape: /^error: (?<failed>\d+) targets? failed/ },
  // dotnet
  {
    runner: 'dotnet',
    shape: /(?:passed|failed)! - failed: (?<failed>\d+), passed: (?<passed>\d+)(?:,.* - (?<of>\S+\.dll))?/i,
  },
  // Mocha
  { runner: 'mocha', shape: /^ ?(?<passed>\d+) passing\b/i },
  { runner: 'mocha', shape: /^ ?(?<failed>\d+) failing\b/i, goesOn: 'after a pass' },
  // Node's test runner
  { runner: 'node', shape: /^[#ℹ] ?pass (?<passed>\d+) ?$/i },
  { runner: 'node', shape: /^[#ℹ] ?fail (?<failed>\d+) ?$/i, goesOn: 'after a pass' },
  // Go
  { runner: 'go', shape: /^FAIL (?<of>\S+) [\d.[]/, counts: { failed: 1 } },
  { runner: 'go', shape: /^ok (?<of>\S+) (?:[\d.]+s\b|\(cached\))/, counts: { passed: 1 } },
  // TypeScript, npm, Gradle and MSBuild
  { runner: 'tsc', shape: /\berror TS\d{3,5}:/, counts: { failed: 1 }, goesOn: 'always' },
  { runner: 'tsc', shape: /^Found 0 errors\b/, counts: { passed: 1 } },
  { runner: 'tsc', shape: /^Found (?<failed>\d+) errors?\b/ },
  { runner: NPM, shape: /^npm (?:ERR!|error) /, counts: { failed: 1 } },
  { runner: 'build', shape: /\b(?:BUILD|Build) FAILED\b/, counts: { failed: 1 } },
  { runner: 'build', shape: /\b(?:BUILD SUCCESSFUL|Build succeeded)\b/, counts: { passed: 1 } },
];

/** How npm begins a script: "> shop@1.0.0 test". */
const SCRIPT = /^> (\S+@\S+ \S+)/;

interface Result extends CheckCounts {
  /** Under which it ran; empty without one. */
  script: string;
  lines: string[];
}

/** The last result of each runner, by its name and what it checked. */
class Results {
  readonly #standing = new Map<string, Result>();
  #script = '';

  /** A script that runs again may say nothing where it found fault before. */
  begin(script: string): void {
    for (const [key, result] of this.#standing) if (result.script === script) this.#standing.delete(key);
    this.#script = script;
  }

  read(line: string): void {
    const spaced = line.slice(0, LOOKED_AT).replace(/\s{2,}|\t/g, ' ');
    for (const { shape, runner, counts, goesOn } of CHECK_RULES) {
      const match = shape.exec(spaced);
      if (!match) continue;
      const { passed, failed, of = '' }: Named = match.groups ?? {};
      const found = { passed: Number(passed ?? 0), failed: Number(failed ?? 0), ...counts };
      if (found.passed + found.failed > 0 && !(runner === NPM && this.#hasFailedHere()))
        this.#note(`${runner} ${of}`, found, cutText(line.trim(), LINE_CHARS), goesOn);
      return;
    }
  }

  #hasFailedHere(): boolean {
    return [...this.#standing.values()].some(({ failed, script }) => failed > 0 && script === this.#script);
  }

  #note(key: string, { passed, failed }: CheckCounts, line: string, goesOn: CheckRule['goesOn']): void {
    const last = this.#standing.get(key);
    const isSameRun = last && (goesOn === 'always' || (goesOn && last.failed === 0));
    const before: Omit<Result, 'script'> = isSameRun ? last : { passed: 0, failed: 0, lines: [] };
    if (before.lines.length < MAX_LINES) before.lines.push(line);
    this.#standing.set(key, {
      passed: before.passed + passed,
      failed: before.failed + failed,
      lines: before.lines,
      script: this.#script,
    });
  }

  tally(): TestTally {
    const results = [...this.#standing.values()];
    return {
      ran: results.length > 0,
      passed: sum(results.map(({ passed }) => passed)),
      failed: sum(results.map(({ failed }) => failed)),
      lines: results.flatMap(({ lines }) => lines).slice(0, MAX_LINES),
    };
  }
}

/** `lines` are the whole log's, cleaned. What failed and was mended is no failure. */
export function testResults(lines: readonly string[]): TestTally {
  const results = new Results();
  for (const line of lines) {
    const script = SCRIPT.exec(line)?.[1];
    if (script) results.begin(script);
    else if (line.length >= SHORTEST && MAY_COUNT.test(line)) results.read(line);
  }
  return results.tally();
}

const CHECK_TITLE = /^Check: (.+) — (PASSED|FAILED)\b/;

/** The last outcome of each check. `titles` are those of the job file's evidence. */
export function jobFileChecks(titles: readonly string[]): CheckCounts {
  const last = new Map(
    titles
      .map((title) => CHECK_TITLE.exec(title)?.slice(1) ?? [])
      .map(([check, outcome]) => [check, outcome]),
  );
  const count = (wanted: string) => [...last.values()].filter((outcome) => outcome === wanted).length;
  return { passed: count('PASSED'), failed: count('FAILED') };
}
