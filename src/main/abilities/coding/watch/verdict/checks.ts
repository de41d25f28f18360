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

/** How npm begins a script: "> shop@1.0.0 test", and below it the command. */
const SCRIPT = /^> ((\S+@\S+) \S+)/;
const COMMAND = /^> (\S.*)/;
/** "PASS src/cart.test.js", " ❯ src/cart.test.js (3 tests | 1 failed)", "FAILED tests/test_cart.py::test_sum" */
const TEST_FILE = /[^\s:()]*(?:test|spec)[^\s:()]*\.[a-z]{1,4}\b/i;
/** "Running unittests src/lib.rs (target/debug/deps/cart-0a1b2c3d4e5f6071)": cargo's targets have their results one by one. */
const CARGO_TARGET = /^ *Running .*[\\/]deps[\\/](\w+)-[0-9a-f]+/;
const MARKS_FAILURE = /FAIL|failed|[✗✖×❯]/;

/** What of the tests a run covers, as far as its output tells. */
interface Scope {
  /** Or a target of cargo. */
  package: string;
  /** Of npm; empty without one. */
  script: string;
  command: string;
  files: string[];
  failedFiles: string[];
}

interface Result extends CheckCounts, Scope {
  runner: string;
  lines: string[];
}

const testsIn = ({ passed, failed }: CheckCounts) => passed + failed;

/** Whether the later run checked again what had failed in the earlier one. */
function coversAgain(later: Result, earlier: Result): boolean {
  if (later.runner !== earlier.runner) return false;
  if (later.package && earlier.package && later.package !== earlier.package) return false;
  if (later.files.length > 0 && earlier.failedFiles.length > 0)
    return earlier.failedFiles.every((file) => later.files.includes(file));
  // Where nothing is named, only as many tests are taken for the same ones.
  return later.package ? testsIn(later) >= testsIn(earlier) : testsIn(later) === testsIn(earlier);
}

/** The last result of each runner, and those with failures that no later one has checked again. */
class Results {
  #standing: Result[] = [];
  #scope: Scope = { package: '', script: '', command: '', files: [], failedFiles: [] };

  /** A script that runs again may say nothing where it found fault before. For a part of it, it is given more words. */
  begin(script: string, packageName: string, command: string): void {
    this.#standing = this.#standing.filter(
      (earlier) => earlier.script !== script || !earlier.command.startsWith(command),
    );
    this.#scope = { package: packageName, script, command, files: [], failedFiles: [] };
  }

  noteFile(line: string): void {
    const [, target] = CARGO_TARGET.exec(line) ?? [];
    if (target) this.#scope.package = target;
    const [file] = TEST_FILE.exec(line) ?? [];
    if (!file) return;
    this.#scope.files.push(file);
    if (MARKS_FAILURE.test(line)) this.#scope.failedFiles.push(file);
  }

  read(line: string): void {
    const spaced = line.slice(0, LOOKED_AT).replace(/\s{2,}|\t/g, ' ');
    for (const { shape, runner, counts, goesOn } of CHECK_RULES) {
      const match = shape.exec(spaced);
      if (!match) continue;
      const { passed, failed, of = '' }: Named = match.groups ?? {};
      const found = { passed: Number(passed ?? 0), failed: Number(failed ?? 0), ...counts };
      if (testsIn(found) > 0 && !(runner === NPM && this.#hasFailedHere()))
        this.#note(`${runner} ${of}`, found, cutText(line.trim(), LINE_CHARS), goesOn);
      return;
    }
  }

  #hasFailedHere(): boolean {
    return this.#standing.some(({ failed, script }) => failed > 0 && script === this.#scope.script);
  }

  #note(runner: string, found: CheckCounts, line: string, goesOn: CheckRule['goesOn']): void {
    const last = this.#standing.findLast((earlier) => earlier.runner === runner);
    const hasBegun = last && (goesOn === 'always' || (goesOn && last.failed === 0));
    const result: Result = hasBegun
      ? last
      : { ...this.#scope, passed: 0, failed: 0, files: [], failedFiles: [], runner, lines: [] };
    result.package = this.#scope.package;
    result.passed += found.passed;
    result.failed += found.failed;
    for (const file of this.#scope.files) result.files.push(file);
    for (const file of this.#scope.failedFiles) result.failedFiles.push(file);
    if (result.lines.length < MAX_LINES) result.lines.push(line);
    this.#standing = this.#standing.filter(
      (earlier) =>
        earlier.runner !== runner ||
        (earlier !== result && earlier.failed > 0 && !coversAgain(result, earlier)),
    );
    this.#standing.push(result);
    this.#scope = { ...this.#scope, files: [], failedFiles: [] };
  }

  tally(): TestTally {
    return {
      ran: this.#standing.length > 0,
      passed: sum(this.#standing.map(({ passed }) => passed)),
      failed: sum(this.#standing.map(({ failed }) => failed)),
      lines: this.#standing.flatMap(({ lines }) => lines).slice(0, MAX_LINES),
    };
  }
}

/** `lines` are the whole log's, cleaned. A failure is cleared by the same thing passing, and by nothing else. */
export function testResults(lines: readonly string[]): TestTally {
  const results = new Results();
  for (const [at, line] of lines.entries()) {
    const [, script, packageName = ''] = SCRIPT.exec(line) ?? [];
    if (script) {
      results.begin(script, packageName, COMMAND.exec(lines[at + 1] ?? '')?.[1] ?? '');
      continue;
    }
    if (line.length >= SHORTEST && MAY_COUNT.test(line)) results.read(line);
    if (line.length < LOOKED_AT && /test|spec/i.test(line)) results.noteFile(line);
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
