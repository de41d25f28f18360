// The results of tests and builds that a job's log shows, and those that Dorvane's own checks noted in its file.
import { cutText } from '../../../../../shared/text/cut.ts';

const MAX_LINES = 6;
const LINE_CHARS = 200;
/** The shortest line that counts anything is "#pass1", and each holds one of these. */
const SHORTEST = 6;
const MAY_COUNT = /pass|fail|error|ERR!|BUILD|Build|\ds\b/i;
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

type Named = Partial<Record<keyof CheckCounts, string>>;

interface CheckRule {
  /** The groups hold the counts. */
  shape: RegExp;
  /** For a line without a number of its own. */
  counts?: Partial<CheckCounts>;
}

/** The first that matches decides the line. Runs of spaces have become one space, so none is looked at twice. */
const CHECK_RULES: readonly CheckRule[] = [
  // Jest, Vitest and Playwright
  {
    shape: /^ ?tests? ?:? (?:(?<failed>\d+) failed ?[,|]? ?)?(?:\d+ skipped ?[,|]? ?)?(?<passed>\d+) passed/i,
  },
  // When none passed
  { shape: /^ ?tests ?:? (?<failed>\d+) failed\b/i },
  // pytest, which draws no line around its counts when it is to be quiet
  { shape: /^=* ?(?:(?<passed>\d+) passed, )?(?:\d+ [a-z]+, )?(?<failed>\d+) errors? in [\d.]+s\b/ },
  {
    shape:
      /^=* ?(?=\d+ (?:failed|passed)\b.* in [\d.]+s\b)(?:(?<failed>\d+) failed,? ?)?(?:(?<passed>\d+) passed)?/i,
  },
  // cargo
  { shape: /test result: (?:ok|FAILED)\. (?<passed>\d+) passed; (?<failed>\d+) failed/i },
  // dotnet
  { shape: /(?:passed|failed)! - failed: (?<failed>\d+), passed: (?<passed>\d+)/i },
  // Mocha
  { shape: /^ ?(?<passed>\d+) passing\b/i },
  { shape: /^ ?(?<failed>\d+) failing\b/i },
  // Node's test runner
  { shape: /^[#ℹ] ?pass (?<passed>\d+) ?$/i },
  { shape: /^[#ℹ] ?fail (?<failed>\d+) ?$/i },
  // Go
  { shape: /^--- FAIL: /, counts: { failed: 1 } },
  { shape: /^ok \S+ [\d.]+s\b/, counts: { passed: 1 } },
  // TypeScript, npm, Gradle and MSBuild
  { shape: /\berror TS\d{3,5}:/, counts: { failed: 1 } },
  { shape: /^Found (?<failed>\d+) errors?\b/ },
  { shape: /^npm (?:ERR!|error) /, counts: { failed: 1 } },
  { shape: /\b(?:BUILD|Build) FAILED\b/, counts: { failed: 1 } },
  { shape: /\b(?:BUILD SUCCESSFUL|Build succeeded)\b/, counts: { passed: 1 } },
];

function countsIn(line: string): CheckCounts | null {
  for (const { shape, counts } of CHECK_RULES) {
    const match = shape.exec(line);
    if (!match) continue;
    const { passed, failed }: Named = match.groups ?? {};
    return { passed: Number(passed ?? 0), failed: Number(failed ?? 0), ...counts };
  }
  return null;
}

/** `lines` are the whole log's, cleaned. */
export function testResults(lines: readonly string[]): TestTally {
  const tally: TestTally = { ran: false, passed: 0, failed: 0, lines: [] };
  for (const line of lines) {
    if (line.length < SHORTEST || !MAY_COUNT.test(line)) continue;
    const counts = countsIn(line.slice(0, LOOKED_AT).replace(/\s{2,}|\t/g, ' '));
    if (!counts || counts.passed + counts.failed === 0) continue;
    tally.ran = true;
    tally.passed += counts.passed;
    tally.failed += counts.failed;
    if (tally.lines.length < MAX_LINES) tally.lines.push(cutText(line.trim(), LINE_CHARS));
  }
  return tally;
}

const CHECK_TITLE = /^Check: .+ — (PASSED|FAILED)\b/;

/** `titles` are those of the job file's evidence. */
export function jobFileChecks(titles: readonly string[]): CheckCounts {
  const outcomes = titles.map((title) => CHECK_TITLE.exec(title)?.[1]);
  return {
    passed: outcomes.filter((outcome) => outcome === 'PASSED').length,
    failed: outcomes.filter((outcome) => outcome === 'FAILED').length,
  };
}
