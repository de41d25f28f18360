// Coding jobs as they really run: scripts, processes and git repositories, with a stand-in for the coding agent.
import fs from 'node:fs';
import path from 'node:path';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { gitProject } from '../../../../../test/support/processes/git-project.ts';
import { processAlive } from '../../../../../test/support/processes/process-alive.ts';
import { standInProgram } from '../../../../../test/support/processes/stand-in-program.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { agentState, resetAgentStates } from '../agents/agent-state.ts';
import { parseJobFile } from '../records/job-file.ts';
import { listProcesses, resetProcesses } from '../records/processes.ts';
import { flushProcesses, loadProcesses, pruneJobFolders } from '../records/saved-record.ts';
import { startCodingJob, stopCodingJob, visibleCheck, waitForJob } from './coding-jobs.ts';
import { exitCodeIn, folderOf, newJobFolder, runsScript, withdrawJob } from './job-folder.ts';
import { appendJobEvidence } from './job-records.ts';
import { runAgentJob, runCommandJob } from './run-jobs.ts';

const host = useFakeHost({ os: 'linux' });
afterEach(() => {
  resetProcesses();
  resetAgentStates();
});

const BRIEF = 'أضف زر الوضع الداكن\n  it\'s "quoted" $(touch hacked) `id` %PATH% \\ & more\n\n';
const PROJECT = "My app's code";

function project() {
  return gitProject(path.join(host().app.paths.documents, PROJECT), {
    'app.txt': 'one\n',
    'notes.txt': 'mine\n',
    'ملف.txt': 'old\n',
  });
}

/** A job for Claude Code, played by this script, without a window. */
async function start(script: string, cwd: string) {
  standInProgram('claude', script);
  return startCodingJob({ kind: 'claude', prompt: BRIEF, cwd, exe: 'claude' });
}

/** Starts something that outlives its shell, notes its id, and waits. */
const BUSY = '(sleep 300 & echo $! > child.txt); cat > /dev/null; touch busy; sleep 300';

function childIn(folder: string): number {
  return Number(fs.readFileSync(path.join(folder, 'child.txt'), 'utf8'));
}

it('hands the brief over byte for byte, and notes what git says has changed', async () => {
  const { folder, git } = project();
  fs.writeFileSync(path.join(folder, 'notes.txt'), 'mine, changed before\n');
  fs.writeFileSync(path.join(folder, 'untouched.txt'), 'was here before\n');
  const work = `
    cat > got.txt
    echo committed > app.txt; git -c user.name=a -c user.email=a@b add app.txt
    git -c user.name=a -c user.email=a@b commit -qm work
    echo again >> notes.txt; echo new > 'ملف.txt'
    printf 'half\\rwhole\\n\\033[32mgreen\\033[0m\\n'; echo wrong >&2`;
  const { entry, done } = await start(work, folder);
  // Added while the job's own file is still being written.
  await appendJobEvidence(entry.id, 'Project folder', 'dorvane', folder);
  const { ok, output, code, process } = await done;

  expect({ ok, output, code }).toEqual({ ok: true, output: 'whole\ngreen\nwrong', code: 0 });
  expect(fs.readFileSync(path.join(folder, 'got.txt'), 'utf8')).toBe(BRIEF);
  expect(process.changed?.toSorted()).toEqual(['app.txt', 'got.txt', 'notes.txt', 'ملف.txt']);
  expect(git('status', '--porcelain')).not.toContain('hacked');
  const file = parseJobFile(fs.readFileSync(entry.jobFile!, 'utf8'));
  expect(file).toMatchObject({ status: 'done', exit: 0, folder, goal: BRIEF.trim() });
  expect(file?.evidence.map((title) => title.replace(/ \([^(]*$/, ''))).toEqual([
    'Project folder',
    'Terminal output, last lines (exit 0, done)',
    'Files changed while it ran (4)',
  ]);

  const { job } = await visibleCheck({ checked: () => entry })('grep -q two app.txt', {
    cwd: folder,
    timeoutMs: 20_000,
  });
  expect(fs.readFileSync(entry.jobFile!, 'utf8')).toContain(
    `Check: grep -q two app.txt — FAILED (exit 1) (job ${job.id})`,
  );
});

it('hands a brief over as an argument too', async () => {
  const { folder } = project();
  standInProgram('copilot', 'printf %s "$2" > got.txt');
  await runAgentJob({ kind: 'copilot', prompt: BRIEF, cwd: folder, exe: 'copilot', timeoutMs: 20_000 });
  expect(fs.readFileSync(path.join(folder, 'got.txt'), 'utf8')).toBe(BRIEF);
});

describe('a stop', () => {
  it('leaves nothing running of what the job started', async () => {
    const { folder } = project();
    const { entry, done } = await start(BUSY, folder);
    await expect.poll(() => fs.existsSync(path.join(folder, 'busy'))).toBe(true);
    const child = childIn(folder);
    expect(processAlive(child)).toBe(true);
    expect(await stopCodingJob(entry.id)).toMatchObject({ ok: true });
    await expect.poll(() => processAlive(child)).toBe(false);
    expect(await done).toMatchObject({ ok: false, output: 'cancelled', process: { status: 'stopped' } });
    expect((await stopCodingJob(entry.id)).text).toBe('Claude Code (t1) had already stopped');
  });

  it('in the first moment keeps the agent from starting, or ends it', async () => {
    const { folder } = project();
    const { entry } = await start(`${BUSY}`, folder);
    await stopCodingJob(entry.id);
    const jobFolder = folderOf(entry)!;
    const pid = Number(fs.readFileSync(path.join(jobFolder, 'pid.txt'), 'utf8'));
    expect(pid > 0 && runsScript(jobFolder, pid)).toBe(false);
    if (fs.existsSync(path.join(folder, 'child.txt'))) expect(processAlive(childIn(folder))).toBe(false);
  });

  it('also ends a command, and one that runs out of time', async () => {
    const { folder } = project();
    const late = await runCommandJob({ command: BUSY, cwd: folder, timeoutMs: 1000 });
    expect(late.process.status).toBe('timed-out');
    expect(processAlive(childIn(folder))).toBe(false);
    const controller = new AbortController();
    const command = runCommandJob({
      command: BUSY,
      cwd: folder,
      timeoutMs: 60_000,
      signal: controller.signal,
    });
    await expect.poll(() => listProcesses()[0]?.status).toBe('running');
    controller.abort();
    expect((await command).output).toBe('cancelled');
  });
});

it('runs a job once, however many launches it takes', async () => {
  const { folder } = project();
  const { entry, done } = await start('echo run >> runs.txt', folder);
  await done;
  const jobFolder = folderOf(entry)!;
  expect(await runProgram('sh', [path.join(jobFolder, 'run.sh')], { timeoutMs: 20_000 })).toMatchObject({
    code: 0,
  });
  expect(fs.readFileSync(path.join(folder, 'runs.txt'), 'utf8')).toBe('run\n');
  expect(withdrawJob(jobFolder)).toBe(false);
});

it('says why a job could not do its work', async () => {
  const gone = await (await start('', path.join(host().app.paths.temp, 'gone'))).done;
  expect(gone).toMatchObject({ ok: false, code: 127, output: 'cannot open the folder' });
  const editor = await startCodingJob({ kind: 'vscode', prompt: 'x', cwd: '/tmp' });
  expect(editor.entry).toMatchObject({ status: 'failed', via: 'none' });
  expect((await editor.done).output).toBe('VS Code has no way to take a job from Dorvane');
  await (
    await start('echo "Error: 429 Too many requests"; exit 1', host().app.paths.temp)
  ).done;
  expect(agentState('claude')).toMatchObject({ ok: false, reason: 'rate-limited' });
  expect(agentState('claude', Date.now() + 3_600_000).ok).toBe(true);
});

describe('after a restart', () => {
  /** What is left of the program's memory when it is killed. */
  function restart() {
    flushProcesses();
    resetProcesses();
    loadProcesses();
  }

  it('a job that goes on is listed again and can be stopped', async () => {
    loadProcesses();
    const { folder } = project();
    const { entry, done } = await start(BUSY, folder);
    await expect.poll(() => entry.status).toBe('running');
    await expect.poll(() => fs.existsSync(path.join(folder, 'busy'))).toBe(true);
    // Under a name that nothing in this process follows.
    const left = { ...entry, id: 't5' };
    const stranger = { ...entry, id: 't7', pid: process.pid };
    const saved = dataPath('terminals/processes.json');
    flushProcesses();
    fs.writeFileSync(saved, JSON.stringify([left, stranger, { id: 3 }, null]));
    resetProcesses();
    loadProcesses();
    expect(listProcesses()).toMatchObject([
      // Its process id belongs to another program by now.
      { id: 't7', status: 'closed' },
      { id: 't5', status: 'running', reattached: true },
    ]);
    const child = childIn(folder);
    const ending = waitForJob('t5', 20_000, new AbortController().signal, 10);
    await stopCodingJob('t5');
    await expect.poll(() => processAlive(child)).toBe(false);
    expect(await ending).toMatchObject({ status: 'stopped', exitCode: null });
    await done;
  });

  it('a damaged record stops nothing, and old folders go', async () => {
    const saved = dataPath('terminals/processes.json');
    fs.mkdirSync(path.dirname(saved), { recursive: true });
    fs.writeFileSync(saved, '[{"id":');
    loadProcesses();
    const { entry, done } = await start('true', project().folder);
    expect([entry.id, (await done).ok]).toEqual(['t1', true]);

    const today = Date.UTC(2026, 11, 31, 12);
    const names = ['20261201T000000-abcde', '20261202T000000-abcde', 'kept'];
    for (const name of names) fs.mkdirSync(dataPath('terminals', name));
    await pruneJobFolders(dataPath('terminals'), today);
    expect(names.filter((name) => fs.existsSync(dataPath('terminals', name)))).toEqual(names.slice(1));
  });

  it('nothing is left of a job begun in incognito once it has ended', async () => {
    loadProcesses();
    setIncognito(true);
    onTestFinished(() => void setIncognito(false));
    const { entry, done } = await start('true', project().folder);
    await done;
    restart();
    expect(listProcesses()).toEqual([]);
    await expect.poll(() => fs.existsSync(folderOf(entry)!)).toBe(false);
    expect(fs.readFileSync(dataPath('terminals/processes.json'), 'utf8')).toBe('[]');
  });
});

it('opens a visible job in a terminal', async () => {
  vi.stubEnv('DISPLAY', ':99');
  setSettings({ agentShowTerminal: true });
  const runs = standInProgram(
    'x-terminal-emulator',
    'while [ "$1" != -e ]; do shift; done; shift; exec "$@"',
  );
  const { entry, done } = await start('echo seen', project().folder);
  expect((await done).ok).toBe(true);
  expect(entry).toMatchObject({
    visible: true,
    via: 'x-terminal',
    title: 'Dorvane - Claude Code - My app s code',
  });
  expect(runs()[0]).toEqual(['-T', entry.title, '-e', 'sh', path.join(folderOf(entry)!, 'run.sh')]);
});

it('reads a done file as the scripts of either system write it', async () => {
  const folder = await newJobFolder();
  const codes = ['\uFEFF0\r\n', 'broken', ' \n'].map((text) => {
    fs.writeFileSync(path.join(folder, 'done.txt'), text);
    return exitCodeIn(folder);
  });
  expect(codes).toEqual([0, 1, undefined]);
});
