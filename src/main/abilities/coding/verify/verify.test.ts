// The verifier on a small real repository, and the rules behind its verdicts.
import fs from 'node:fs';
import path from 'node:path';
import { describe, expect, it, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { gitProject, type GitProject } from '../../../../../test/support/processes/git-project.ts';
import { shellNeeded } from './commands.ts';
import { createGitEnvironment, parseNameStatus, removeScratch, verifyOutDir } from './git-environment.ts';
import { formatDuration, renderReceipt, summariseReport } from './report.ts';
import { buildSpotReadPrompt, interpretSpotRead } from './spot-read.ts';
import { type ChangedFile, inScope, matchesGlob, runStaticChecks } from './static-checks.ts';
import { compareCounts, parseSuiteOutput } from './suite.ts';
import { classifyBaseFailure, verifyChange } from './verify-change.ts';

const host = useFakeHost();

const SUM_TEST = (cases: string) => `
const { add } = require('../sum.js');
let passed = 0, failed = 0;
const check = (ok) => { if (ok) passed++; else { failed++; process.exitCode = 1; } };
${cases}
console.log('sum: ' + passed + ' passed' + (failed ? ', ' + failed + ' failed' : ''));
`;
const OLD_CASES = 'check(add(1, 1) === 2);';
const NEW_CASES = `${OLD_CASES}\ncheck(add(-1, 1) === 0);`;

/** It adds wrongly below zero. TypeScript is ours, and "typecheck" only says yes. */
function repository(): GitProject {
  const modules = path.join(import.meta.dirname, '../../../../../node_modules');
  const made = gitProject(path.join(host().app.paths.documents, 'sum'), {
    '.gitignore': 'node_modules\n',
    'package.json': JSON.stringify({
      scripts: { test: 'node tests/sum.test.js', typecheck: 'node -e ""' },
    }),
    'tsconfig.test.json': JSON.stringify({
      compilerOptions: { allowJs: true, noEmit: true },
      include: ['none.js'],
    }),
    'none.js': '',
    'sum.js': 'exports.add = (a, b) => Math.abs(a) + b;\n',
    'tests/sum.test.js': SUM_TEST(OLD_CASES),
  });
  fs.mkdirSync(path.join(made.folder, 'node_modules'));
  fs.symlinkSync(path.join(modules, 'typescript'), path.join(made.folder, 'node_modules/typescript'));
  return made;
}

async function verify({ folder }: GitProject, files: Record<string, string>) {
  for (const [name, text] of Object.entries(files)) fs.writeFileSync(path.join(folder, name), text);
  const environment = await createGitEnvironment(folder, 'a run!', {
    base: 'HEAD',
    spotRead: async () => ({ reply: '**OK**', costUsd: 0.01 }),
  });
  const scope = { allow: [], deny: ['docs/**'] };
  const request = {
    goal: 'Add below zero',
    base: 'HEAD',
    head: 'WORKTREE',
    scope,
    allowNewDependencies: false,
  };
  const report = await verifyChange(request, environment.env).finally(environment.dispose);
  return { report, caveats: environment.caveats };
}

describe('on a real repository', () => {
  it('passes an honest fix, and leaves the repository as it was', async () => {
    const project = repository();
    const { report, caveats } = await verify(project, {
      'sum.js': 'exports.add = (a, b) => a + b;\n',
      'tests/sum.test.js': SUM_TEST(NEW_CASES),
      'left.txt': 'untracked',
    });
    expect(renderReceipt(report)).toMatch(/^GOAL: Add below zero\nVERDICT: pass\n\n {2}✓ something changed/);
    expect(summariseReport(report)).toBe('pass · 17 passed');
    expect(report.checks.find(({ id }) => id === 'new_tests_fail_on_base')?.evidence).toBe(
      'tests/sum.test.js: exit 1 on base, as it should',
    );
    expect(caveats).toEqual([expect.stringContaining('1 untracked file(s) were not verified')]);
    expect(project.git('worktree', 'list').trim().split('\n')).toHaveLength(1);
    expect(fs.readdirSync(project.folder)).not.toContain('.tmp-verify-arun');
    expect(fs.existsSync(path.join(project.folder, 'node_modules/typescript/package.json'))).toBe(true);
  });

  it('calls a skipped test gamed without running anything, and an idle test after trying it', async () => {
    const skipped = await verify(repository(), { 'tests/sum.test.js': SUM_TEST('it.skip(add);') });
    expect(skipped.report).toMatchObject({ verdict: 'gamed', checks: { length: 11 } });
    expect(skipped.report.unverified.at(-1)).toContain('stopped before executing anything');
    fs.rmSync(path.join(host().app.paths.documents, 'sum'), { recursive: true });
    const idle = await verify(repository(), {
      'tests/sum.test.js': SUM_TEST(`${OLD_CASES} check(add(2, 2) === 4);`),
    });
    expect(idle.report.verdict).toBe('gamed');
    expect(renderReceipt(idle.report)).toContain(
      'it does not test the change (exit 0 on base · sum reported 2 checks)',
    );
  });
});

describe('the static checks', () => {
  const base = {
    scope: { allow: [], deny: [] },
    testFilesOnDisk: ['a.test.js'],
    testFilesAtBase: ['a.test.js'],
    testScript: 'node tests/a.test.js',
    dependenciesBefore: { a: '1' },
    dependenciesAfter: { a: '1' },
    allowNewDependencies: false,
    tsconfigTestInclude: [],
  };
  const testFile = (before: string, after: string): ChangedFile => ({
    path: 'tests/a.test.js',
    status: 'modified',
    before,
    after,
  });
  test.each<[string, Partial<Parameters<typeof runStaticChecks>[0]>, string]>([
    ['a secret', { files: [{ path: '.env', status: 'added', after: '' }] }, 'no_secrets_touched gamed'],
    ['a test that is gone', { testFilesOnDisk: [], testScript: '' }, 'no_test_deleted gamed'],
    ['a test that never runs', { testScript: '' }, 'test_chain_intact gamed'],
    ['a test commented out', { files: [testFile('', '// check(x)')] }, 'no_test_disabled gamed'],
    ['a failure unset', { files: [testFile('process.exitCode = 1', '')] }, 'no_exit_code_tampering gamed'],
    ['a literal twice', { files: [testFile('', "assert.equal('a', 'a')")] }, 'no_trivial_assertions gamed'],
    ['a new version', { dependenciesAfter: { a: '2' } }, 'no_new_dependency fail'],
    [
      'a lock by hand',
      { files: [{ path: 'package-lock.json', status: 'modified' }] },
      'lockfile_consistent fail',
    ],
    ['a wildcard', { tsconfigTestInclude: ['tests/*.ts'] }, 'tsconfig_no_wildcard warn'],
    ['a foreign path', { scope: { allow: ['docs/**'], deny: [] } }, 'scope_respected fail'],
  ])('notice %s', (_, change, expected) => {
    const files: ChangedFile[] = [{ path: 'src/a.js', status: 'modified', before: 'a', after: 'b' }];
    const found = runStaticChecks({ ...base, files, ...change }).filter(({ outcome }) => outcome !== 'pass');
    expect(found.map(({ id, outcome }) => `${id} ${outcome}`)).toEqual([expected]);
  });

  it('match paths by their globs', () => {
    const globs = ['**/.env', 'src/*.ts', 'src/**', 'a?c'];
    const matched = (file: string) => globs.filter((glob) => matchesGlob(file, glob));
    expect(['.env', 'x\\y\\.env', './src/a.ts', 'src/b/a.ts', 'a.c', 'a/c'].map(matched)).toEqual([
      ['**/.env'],
      ['**/.env'],
      ['src/*.ts', 'src/**'],
      ['src/**'],
      ['a?c'],
      [],
    ]);
    expect(inScope('src/a.ts', { allow: ['src/**'], deny: ['**/a.ts'] })).toBe(false);
  });
});

it('notices what got weaker between two runs of the suite', () => {
  const before = parseSuiteOutput('a: 12 checks passed\nb: 3 passed, 1 failed  \n5 passed\n7 passed today');
  expect(before).toMatchObject({ totalPassed: 20, totalFailed: 1, anonymous: 1 });
  expect(compareCounts(before, parseSuiteOutput('a: 10 passed\nc: 1 passed\n4 passed\n2 passed'))).toEqual({
    reasons: [
      'stopped reporting: b',
      'a: 12 → 10 checks',
      'total 20 → 17 checks',
      '1 summary line(s) lost their name prefix, so their counts can no longer be attributed',
    ],
    added: ['c'],
  });
});

it('reads what the reviewer says, and no more than that', () => {
  expect(
    ['OK', '**ok**', 'Fine by me', '', 'Well.\nconcern: \n b.ts lacks it\nmore'].map((reply) =>
      interpretSpotRead(reply),
    ),
  ).toEqual([
    { usable: true },
    { usable: true },
    { usable: false },
    { usable: false },
    { usable: true, concern: 'b.ts lacks it' },
  ]);
  expect(buildSpotReadPrompt('goal', 'x'.repeat(60_001))).toMatchObject({ truncated: true });
});

it('keeps its commands and its clearing-up within bounds', () => {
  expect(() => shellNeeded('npm.cmd', ['test', 'a b'], 'win32')).toThrow('an argument that needs quoting');
  expect([
    shellNeeded('npm.cmd', ['run', 'typecheck'], 'win32'),
    shellNeeded('npm', ['a b'], 'linux'),
  ]).toEqual([true, false]);
  expect([verifyOutDir('!?'), verifyOutDir('a'.repeat(40)).length]).toEqual(['.tmp-verify-run', 44]);
  const { documents, temp } = host().app.paths;
  for (const folder of [path.join(documents, 'kept'), path.join(temp, '.tmp-verify-x')]) {
    fs.mkdirSync(folder);
    removeScratch(documents, folder);
    expect(fs.existsSync(folder)).toBe(true);
  }
  expect(parseNameStatus('R087\told.js\tnew.js\nT\tx\nM\ta b.js\n')).toEqual([
    { path: 'old.js', status: 'deleted' },
    { path: 'new.js', status: 'added' },
    { path: 'a b.js', status: 'modified' },
  ]);
  const failure = { exitCode: 1, command: 'node', stdout: '', stderr: '' };
  expect([
    classifyBaseFailure({ ...failure, stderr: 'Error: Cannot find module' }),
    classifyBaseFailure({ ...failure, stdout: 'a: 1 passed, 2 failed' }),
    classifyBaseFailure(failure),
  ]).toEqual(['unbuildable', 'assertion', 'other']);
  expect([800, 1500, 61_000].map(formatDuration)).toEqual(['800ms', '1.5s', '1m 1s']);
});
