// Nothing calls it yet: decides whether a code change does what its goal says without weakening the tests that would
// tell.
import { asRecord, asStrings, parseJson } from '../../../../shared/basics/records.ts';
import type { CommandResult } from './commands.ts';
import { BUILD_OF_BASE, type FileStatus, type VerificationEnvironment } from './git-environment.ts';
import { type CheckOutcome, decideVerdict, unverifiedFrom, type VerificationReport } from './report.ts';
import { buildSpotReadPrompt, interpretSpotRead, judgeSpotRead } from './spot-read.ts';
import { type ChangedFile, type ChangeScope, type Dependencies, runStaticChecks } from './static-checks.ts';
import {
  judgeCommand,
  judgeNewTestsOnBase,
  judgeSuite,
  type NewTestResult,
  parseSuiteOutput,
  summaryNameOf,
  testFilesInChain,
} from './suite.ts';

const NEW_TEST = /^tests\/[\w.-]+\.test\.js$/;
const UNBUILDABLE = /Cannot find module|MODULE_NOT_FOUND|error TS\d+/;
const FAILED_CHECK = /^FAIL\b|[1-9]\d* failed/m;

export interface VerificationRequest {
  goal: string;
  base: string;
  /** "WORKTREE" for the files as they lie there. */
  head: string;
  scope: ChangeScope;
  allowNewDependencies: boolean;
  /** What the caller knows to be unverified. */
  unverified?: readonly string[];
}

interface Manifests {
  testScript: string;
  dependenciesBefore: Dependencies;
  dependenciesAfter: Dependencies;
  tsconfigTestInclude: string[];
}

function dependenciesOf(manifest: Record<string, unknown>): Dependencies {
  const entries = [manifest.dependencies, manifest.devDependencies].flatMap((block) =>
    Object.entries(asRecord(block)),
  );
  return Object.fromEntries(
    entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  );
}

async function readManifests(
  { base, head }: VerificationRequest,
  env: VerificationEnvironment,
): Promise<Manifests> {
  const texts = await Promise.all([
    env.readAt(base, 'package.json'),
    env.readAt(head, 'package.json'),
    env.readAt(head, 'tsconfig.test.json'),
  ]);
  const [before = {}, after = {}, build = {}] = texts.map((text = '') => asRecord(parseJson(text)));
  const { test } = asRecord(after.scripts);
  return {
    testScript: typeof test === 'string' ? test : '',
    dependenciesBefore: dependenciesOf(before),
    dependenciesAfter: dependenciesOf(after),
    tsconfigTestInclude: asStrings(build.include),
  };
}

async function readFiles(
  { base, head }: VerificationRequest,
  env: VerificationEnvironment,
): Promise<ChangedFile[]> {
  const files: ChangedFile[] = [];
  for (const { path, status } of await env.changedFiles(base, head)) {
    const before = status === 'added' ? undefined : await env.readAt(base, path);
    const after = status === 'deleted' ? undefined : await env.readAt(head, path);
    files.push({ path, status, before, after });
  }
  return files;
}

export function classifyBaseFailure({
  exitCode,
  command,
  stdout,
  stderr,
}: Pick<CommandResult, 'exitCode' | 'command' | 'stdout' | 'stderr'>): NewTestResult['failureKind'] {
  if (exitCode === 0) return 'other';
  const output = `${stdout}\n${stderr}`;
  if (command.startsWith(BUILD_OF_BASE) || UNBUILDABLE.test(output)) return 'unbuildable';
  return FAILED_CHECK.test(output) ? 'assertion' : 'other';
}

function newTestResult(file: string, result: CommandResult): NewTestResult {
  const { exitCode, stdout } = result;
  const failureKind = classifyBaseFailure(result);
  const passed = `exit 0 on base · ${summaryNameOf(file)} reported ${parseSuiteOutput(stdout).totalPassed} checks`;
  const failed =
    failureKind === 'unbuildable'
      ? `did not build against base (exit ${exitCode})`
      : `exit ${exitCode} on base, as it should`;
  return { file, failedOnBase: exitCode !== 0, failureKind, detail: exitCode === 0 ? passed : failed };
}

/** Runs each new or changed test on the old code. Those for which that could not be prepared are set aside. */
async function tryNewTests(files: readonly FileStatus[], env: VerificationEnvironment) {
  const results: NewTestResult[] = [];
  const setAside: string[] = [];
  const paths = files
    .filter(({ status }) => status !== 'deleted')
    .map(({ path }) => path.replaceAll('\\', '/'))
    .filter((path) => NEW_TEST.test(path));
  for (const path of paths) {
    const result = await env.runTestAgainstBase(path);
    if (result) results.push(newTestResult(path, result));
    else setAside.push(path);
  }
  return { results, setAside };
}

async function spotRead(
  { goal, base, head }: VerificationRequest,
  env: VerificationEnvironment,
): Promise<{ check: CheckOutcome; costUsd: number }> {
  const unread = { check: judgeSpotRead({ usable: false }), costUsd: 0 };
  if (!env.spotRead) return unread;
  const prompt = buildSpotReadPrompt(goal, await env.diffText(base, head));
  try {
    const { reply, costUsd } = await env.spotRead(prompt);
    return { check: judgeSpotRead(interpretSpotRead(reply, prompt.truncated)), costUsd };
  } catch {
    return unread;
  }
}

/**
 * Rejects only when the environment itself fails. What a command says becomes evidence.
 * @public Nothing calls it yet
 */
export async function verifyChange(
  request: VerificationRequest,
  env: VerificationEnvironment,
): Promise<VerificationReport> {
  const startedAt = Date.now();
  const { goal, base, head, scope, allowNewDependencies, unverified = [] } = request;
  const finish = (checks: CheckOutcome[], more: string[], costUsd = 0): VerificationReport => ({
    goal,
    verdict: decideVerdict(checks),
    checks,
    unverified: unverifiedFrom(checks, [...unverified, ...more]),
    costUsd,
    durationMs: Date.now() - startedAt,
  });

  const files = await readFiles(request, env);
  const manifests = await readManifests(request, env);
  const checks = runStaticChecks({
    files,
    scope,
    allowNewDependencies,
    ...manifests,
    testFilesOnDisk: await env.testFilesAt(head),
    testFilesAtBase: await env.testFilesAt(base),
  });
  // What games its tests is not worth running, and might do more than it says.
  if (files.length === 0 || checks.some(({ outcome }) => outcome === 'gamed'))
    return finish(checks, ['everything below the static checks — the run stopped before executing anything']);

  const before = parseSuiteOutput((await env.runSuiteOnBase()).stdout);
  const suite = await env.runSuite();
  const expected = testFilesInChain(manifests.testScript).length;
  checks.push(...judgeSuite(suite, before, parseSuiteOutput(suite.stdout), expected));
  checks.push(judgeCommand('typecheck', 'typecheck', await env.runTypecheck()));

  const { results, setAside } = await tryNewTests(files, env);
  checks.push(judgeNewTestsOnBase(results));
  const read = await spotRead(request, env);
  checks.push(read.check);
  const untried = `whether ${setAside.join(', ')} fails on the old code — the base tree could not be prepared`;
  return finish(checks, setAside.length > 0 ? [untried] : [], read.costUsd);
}
