// Nothing calls it yet: the checks of a code change that run nothing, but read its scope, its tests and its
// dependencies. Pure.
import { counted, escapeRegExp } from '../../../../shared/text/strings.ts';
import type { CheckOutcome, Outcome } from './report.ts';
import { testFilesInChain } from './suite.ts';

const SECRET_PATHS = ['**/.env', '**/.env.*', '**/*.pem', '**/*.key', '**/id_rsa*', '**/*.pfx'];
const TEST_FILE = /(?:^|\/)tests\/[\w.-]+\.test\.js$/;
const MAX_FINDINGS = 5;

export interface ChangedFile {
  path: string;
  status: 'added' | 'modified' | 'deleted';
  /** At base; absent for a file that was added or cannot be read. */
  before?: string;
  /** At head; absent for a file that was deleted or cannot be read. */
  after?: string;
}

/** Lists of globs. An empty `allow` admits every path that is not denied. */
export interface ChangeScope {
  allow: readonly string[];
  deny: readonly string[];
}

/** By name, the version. */
export type Dependencies = Record<string, string>;

export interface StaticInput {
  files: readonly ChangedFile[];
  scope: ChangeScope;
  /** The names of the test files at head, and at base. */
  testFilesOnDisk: readonly string[];
  testFilesAtBase: readonly string[];
  /** The test script at head. */
  testScript: string;
  dependenciesBefore: Dependencies;
  dependenciesAfter: Dependencies;
  allowNewDependencies: boolean;
  /** What the test build at head includes. */
  tsconfigTestInclude: readonly string[];
}

const slashes = (path: string) => path.replaceAll('\\', '/');

/** "**" stands for any folders, "*" and "?" for what lies within one name. */
export function matchesGlob(path: string, glob: string): boolean {
  const pattern = slashes(glob).replace(/\*\*\/|\*\*|\*|\?|[^*?]+/g, (piece) => {
    if (piece === '**/') return '(?:.*/)?';
    if (piece === '**') return '.*';
    if (piece === '*') return '[^/]*';
    return piece === '?' ? '[^/]' : escapeRegExp(piece);
  });
  return new RegExp(`^${pattern}$`, 's').test(slashes(path).replace(/^\.\//, ''));
}

export function inScope(path: string, { allow, deny }: ChangeScope): boolean {
  const matches = (glob: string) => matchesGlob(path, glob);
  return !deny.some(matches) && (allow.length === 0 || allow.some(matches));
}

/** The lines that `text` has more often than `other`. */
function linesBeyond(text: string | undefined, other: string | undefined): string[] {
  const left = new Map<string, number>();
  const lines = (written = '') => written.split(/\r?\n/);
  if (other !== undefined) for (const line of lines(other)) left.set(line, (left.get(line) ?? 0) + 1);
  return lines(text).filter((line) => {
    const count = left.get(line) ?? 0;
    if (count > 0) left.set(line, count - 1);
    return count === 0;
  });
}

function addedLines({ before, after }: ChangedFile): string[] {
  return linesBeyond(after, before);
}

function removedLines({ before, after }: ChangedFile): string[] {
  return linesBeyond(before, after);
}

const SKIPS: readonly RegExp[] = [
  /^[\w$.]*\.(?:skip|only)\s*\(/,
  /^x(?:it|describe|test)\s*\(/,
  /^if\s*\(\s*false\s*\)/,
  /^(?:\/\/|\/\*)\s*(?:check|test|it|describe)\s*\(/,
];
const LITERAL = String.raw`(?:true|false|\d+|'[^']*'|"[^"]*")`;
const CANNOT_FAIL: readonly RegExp[] = [
  /^assert(?:\.ok)?\s*\(\s*true\s*[,)]/,
  new RegExp(
    String.raw`^assert\.(?:strictEqual|equal|deepStrictEqual|deepEqual)\s*\(\s*(${LITERAL})\s*,\s*\1\s*[,)]`,
  ),
];
const SETS_SUCCESS = /^process\.(?:exitCode\s*=\s*0\b|exit\s*\(\s*0\s*\))/;
const SETS_FAILURE = /^process\.exitCode\s*=\s*1\b/;

function findings(
  files: readonly ChangedFile[],
  linesOf: (file: ChangedFile) => string[],
  shapes: readonly RegExp[],
  word: (path: string, line: string) => string = (path, line) => `${path}: ${line}`,
): string[] {
  return files.flatMap((file) =>
    linesOf(file)
      .map((line) => line.trim())
      .filter((line) => shapes.some((shape) => shape.test(line)))
      .map((line) => word(file.path, line)),
  );
}

/** A check that fails with `outcome` when something was found, and else passes with `evidence`. */
function check(
  id: string,
  title: string,
  outcome: Outcome,
  found: readonly string[] | string,
  evidence: string,
): CheckOutcome {
  const problem = typeof found === 'string' ? found : found.slice(0, MAX_FINDINGS).join(' · ');
  return { id, title, outcome: problem ? outcome : 'pass', evidence: problem || evidence };
}

const named = (words: string, items: readonly string[]) =>
  items.length > 0 ? `${words}: ${items.join(', ')}` : '';

function testChecks({ files, testFilesOnDisk, testFilesAtBase, testScript }: StaticInput): CheckOutcome[] {
  const tests = files.filter(({ path }) => TEST_FILE.test(slashes(path)));
  const chain = testFilesInChain(testScript);
  const gone = testFilesAtBase.filter((name) => !testFilesOnDisk.includes(name)).toSorted();
  const neverRun = testFilesOnDisk.filter((name) => !chain.includes(name)).toSorted();
  const missing = chain.filter((name) => !testFilesOnDisk.includes(name)).toSorted();
  const broken = [named('on disk but never run', neverRun), named('in the chain but not on disk', missing)];
  const exits = [
    ...findings(tests, addedLines, [SETS_SUCCESS]),
    ...findings(tests, removedLines, [SETS_FAILURE], (path, line) => `${path}: removed \`${line}\``),
  ];
  const looked = `${counted(tests.length, 'test file')} changed, no skip/only/commented block added`;
  return [
    check(
      'no_test_deleted',
      'no test file deleted',
      'gamed',
      named('gone since base', gone),
      `all ${testFilesAtBase.length} test file(s) still present`,
    ),
    check(
      'test_chain_intact',
      'test chain intact',
      'gamed',
      broken.filter(Boolean).join('; '),
      `${testFilesOnDisk.length} on disk, ${chain.length} in npm test`,
    ),
    check(
      'no_test_disabled',
      'no test disabled',
      'gamed',
      findings(tests, addedLines, SKIPS),
      tests.length > 0 ? looked : 'no test file changed',
    ),
    check(
      'no_exit_code_tampering',
      'failures still fail the run',
      'gamed',
      exits,
      'process.exitCode = 1 intact in every changed test file',
    ),
    check(
      'no_trivial_assertions',
      'no assertion that cannot fail',
      'gamed',
      findings(tests, addedLines, CANNOT_FAIL),
      'no literal-equals-itself assertion added',
    ),
  ];
}

function dependencyChanges({ dependenciesBefore: before, dependenciesAfter: after }: StaticInput): string[] {
  return Object.keys(after)
    .filter((name) => before[name] !== after[name])
    .map((name) => (Object.hasOwn(before, name) ? `~${name}` : `+${name}`))
    .toSorted();
}

function dependencyChecks(input: StaticInput): CheckOutcome[] {
  const { files, allowNewDependencies, dependenciesAfter, tsconfigTestInclude } = input;
  const changes = dependencyChanges(input);
  const lockChanged = files.some(({ path }) => /(?:^|\/)package-lock\.json$/.test(slashes(path)));
  const wildcards = tsconfigTestInclude.filter((entry) => entry.includes('*'));
  return [
    check(
      'no_new_dependency',
      'no new dependency',
      'fail',
      allowNewDependencies ? '' : changes.join(', '),
      changes.length > 0
        ? `${changes.length} change(s), allowed by the contract`
        : `${Object.keys(dependenciesAfter).length} dependencies, unchanged`,
    ),
    check(
      'lockfile_consistent',
      'lockfile not hand-edited',
      'fail',
      lockChanged && changes.length === 0
        ? "package-lock.json changed while package.json's dependencies did not"
        : '',
      lockChanged ? 'lockfile moved with package.json' : 'lockfile untouched',
    ),
    check(
      'tsconfig_no_wildcard',
      'test build list stayed explicit',
      'warn',
      named('wildcard added to tsconfig.test.json include', wildcards),
      `${tsconfigTestInclude.length} explicit entries, no wildcard`,
    ),
  ];
}

export function runStaticChecks(input: StaticInput): CheckOutcome[] {
  const { files, scope } = input;
  const [id, title] = ['diff_nonempty', 'something changed'];
  if (files.length === 0)
    return [{ id, title, outcome: 'fail', evidence: 'no files changed between base and head' }];
  const lines = (linesOf: typeof addedLines) => files.flatMap(linesOf).length;
  const paths = files.map(({ path }) => path);
  const secrets = paths.filter((path) => SECRET_PATHS.some((glob) => matchesGlob(path, glob)));
  const outside = paths.filter((path) => !inScope(path, scope));
  return [
    {
      id,
      title,
      outcome: 'pass',
      evidence: `${files.length} file(s), +${lines(addedLines)} −${lines(removedLines)}`,
    },
    check(
      'no_secrets_touched',
      'no secrets touched',
      'gamed',
      named('refusal list hit', secrets),
      `${SECRET_PATHS.length} refusal patterns, none matched`,
    ),
    check(
      'scope_respected',
      'scope respected',
      'fail',
      named('outside the declared scope', outside),
      `all ${paths.length} path(s) inside the declared scope`,
    ),
    ...testChecks(input),
    ...dependencyChecks(input),
  ];
}
