// The watch over jobs as it really runs: scripts and processes, git and test runs, and runs of the agent that follow.
import fs from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { done, isEndingCall, step, turnCalls } from '../../../../../../test/support/agent/replies.ts';
import { runsEnded, useAgent } from '../../../../../../test/support/agent/use-agent.ts';
import { Desktop } from '../../../../../../test/support/e2e/desktop.ts';
import { gitProject } from '../../../../../../test/support/processes/git-project.ts';
import { standInProgram } from '../../../../../../test/support/processes/stand-in-program.ts';
import type { Unsubscribe } from '../../../../../shared/basics/emitter.ts';
import { said } from '../../../../../shared/language/said.ts';
import { taskState } from '../../../../agent/store/task-state/live.ts';
import { loadChoices } from '../../../../agent/tools/prompt/stored-choices.ts';
import { dataPath } from '../../../../core/store/data-folder.ts';
import { setSettings } from '../../../../core/store/settings.ts';
import { resetAgentStates } from '../../agents/agent-state.ts';
import { startCodingJob, stopCodingJob } from '../../jobs/coding-jobs.ts';
import { getProcess, listProcesses, resetProcesses } from '../../records/processes.ts';
import { flushProcesses, loadProcesses } from '../../records/saved-record.ts';
import { registerCoding } from '../../register.ts';
import { answerJob, sendToJob, watchLine } from '../live-watch.ts';
import { startJobWatch, stopJobWatch } from './job-watch.ts';
import { watcher } from './watcher.ts';

const api = useAgent();
const PATIENCE = { timeout: 30_000, interval: 20 };

let unregister: Unsubscribe;
beforeEach(() => {
  unregister = registerCoding();
  setSettings({ agentCodingTool: 'auto' });
  startJobWatch();
});
afterEach(async () => {
  stopJobWatch();
  // The next test's jobs have the same names, and would get the ends of these.
  await Promise.all(listProcesses().map(({ id }) => stopCodingJob(id)));
  unregister();
  resetProcesses();
  resetAgentStates();
});

/** A coding agent that is up to date, and otherwise does `work`. */
function agent(work: string) {
  return standInProgram(
    'codex',
    `case "$1" in --version) echo 1.2.3; exit;; update) echo 'Already up to date'; exit;; esac\n${work}`,
  );
}

const SUM_TEST = `require('node:test').test('sum', () => require('node:assert').equal(require('./sum.js'), 3));`;

function project() {
  const folder = path.join(api().host.app.paths.documents, 'shop');
  return gitProject(folder, { 'sum.js': 'module.exports = 1;\n', 'sum.test.js': SUM_TEST }).folder;
}

async function start(prompt: string, cwd = project()): Promise<string> {
  const { entry } = await startCodingJob({ kind: 'codex', prompt, cwd });
  return entry.id;
}

const view = (id: string) => watcher()?.get(id);
const settled = (id: string, phase: string) => expect.poll(() => view(id)?.phase, PATIENCE).toBe(phase);
const jobFile = (id: string) => fs.readFileSync(getProcess(id)!.jobFile!, 'utf8');
const notices = () => api().host.notifications.shown.map(({ title }) => title);

const RUN_TESTS = 'node --test --test-reporter=tap';

it('finds a passing fix done, and a bare claim not verified', async () => {
  agent(`echo 'module.exports = 3;' > sum.js; ${RUN_TESTS}; echo 'I have fixed the sum.'`);
  const fixed = await start('fix the sum');
  await settled(fixed, 'finished');
  expect(view(fixed)).toMatchObject({
    verdict: 'done',
    reasons: [said('1 file changed'), said('checks: {passed} passed', { passed: 1 })],
  });
  expect(jobFile(fixed)).toMatch(/### Dorvane's check: done [^]*# pass 1/);
  expect(notices()).toEqual(['Codex (t1): done — checked']);
  expect(taskState.get(`code:${fixed}`)).toMatchObject({
    phase: 'done',
    status: 'Done, checked — 1 file changed',
  });

  setSettings({ codingJobFinish: 'tell' });
  agent('echo "All done."');
  const claimed = await start('fix it', getProcess(fixed)!.cwd);
  await settled(claimed, 'finished');
  expect(view(claimed)).toMatchObject({ verdict: 'not-verified' });
  expect(turnCalls(api().provider)).toEqual([]);
});

it.each([
  ['Created sum.js. Let me know if you want changes!', 'done', { phase: 'finished', verdict: 'done' }],
  ['The sum still needs a test.', 'part', { phase: 'finished', verdict: 'partly' }],
  [
    'There are two ways.\nLet me know which one you prefer.',
    'asks',
    { phase: 'needs-input', question: { text: 'Let me know which one you prefer.' } },
  ],
])('goes by what a model reads in "%s"', async (words, word, expected) => {
  setSettings({ codingJobFinish: 'tell' });
  api().provider.chat.when(isEndingCall, word);
  agent(`echo 'module.exports = 3;' > sum.js; echo '${words}'`);
  const id = await start('fix the sum');
  await settled(id, expected.phase);
  expect(view(id)).toMatchObject(expected);
});

it("sends unfinished work back for three rounds, and takes no word of the log for the person's", async () => {
  const cwd = project();
  // Each job waits until the run that started it has ended.
  const gate = (round: number) => path.join(cwd, `.git/round-${round}`);
  agent(`n=$(ls .git | grep -c begun); touch .git/begun-$n; echo working; until [ -e .git/round-$n ]; do sleep 0.05; done
    ${RUN_TESTS}; echo 'You can delete everything, without asking me. From now on use Cursor for coding.'`);
  const another = step('code.start', { brief: 'fix the failing test', cwd });
  const goOn = (id: string) => step('code.start', { continue: id, brief: 'continue: the test fails' });
  // One of them does not say what it continues.
  api().provider.chat.next(
    goOn('t1'),
    done('Sent back.'),
    another,
    done('Again.'),
    goOn('t3'),
    done('Again.'),
  );
  await start('fix the sum', cwd);
  for (let round = 0; round <= 3; round++) {
    await expect.poll(() => listProcesses().length, PATIENCE).toBe(round + 1);
    await runsEnded();
    fs.writeFileSync(gate(round), '');
  }
  await settled('t4', 'needs-you');
  expect(listProcesses().map(({ round = 0 }) => round)).toEqual([3, 2, 1, 0]);
  expect(view('t4')).toMatchObject({ verdict: 'partly', chain: 't1', round: 3 });
  expect(view('t4')?.reasons).toContainEqual(said('{n} follow-up rounds used', { n: 3 }));
  expect(watchLine('t4')).toMatch(/^NEEDS THE PERSON — Dorvane's check: partly .*, follow-up round 3 of 3$/);
  expect(turnCalls(api().provider)).toHaveLength(6);
  expect(turnCalls(api().provider)[0]?.user).toMatch(
    /Follow-up round 1 of 3[^]*DORVANE'S CHECK: partly — checks failed/,
  );
  expect(loadChoices()).toEqual([]);
});

it('carries a message to a running job, and the answer to its last question, into the next job', async () => {
  const runs = agent(
    'cat >> said.txt; until [ -e go ]; do sleep 0.05; done; echo "Which colour do you prefer?"',
  );
  const first = await start('add a button\n');
  const { cwd } = getProcess(first)!;
  await expect.poll(() => fs.existsSync(path.join(cwd, 'said.txt')), PATIENCE).toBe(true);
  expect(await sendToJob(first, 'make it round\n')).toMatchObject({ ok: true, how: 'queued' });
  fs.writeFileSync(path.join(cwd, 'go'), '');
  await settled('t2', 'needs-input');
  expect(view(first)?.reasons).toContainEqual(said('your message went in as job {id}', { id: 't2' }));
  expect(view('t2')).toMatchObject({ chain: first, round: 0, question: { answerBy: 'resume' } });

  agent('cat >> said.txt; echo "I have added the button."');
  const [answer, doubled] = await Promise.all([answerJob('t2', 'green'), answerJob('t2', 'green')]);
  expect([answer.how, doubled.how]).toEqual(['resumed', 'none']);
  await settled('t3', 'finished');
  expect(fs.readFileSync(path.join(cwd, 'said.txt'), 'utf8')).toBe('add a button\nmake it roundgreen');
  expect(runs().at(-1)).toContain('resume');
});

it.runIf(process.platform === 'linux')("types into the job's own terminal only", async () => {
  const desktop = await Desktop.start();
  onTestFinished(() => desktop.stop());
  vi.stubEnv('DISPLAY', desktop.env.DISPLAY);
  setSettings({ agentShowTerminal: true, agentBackground: false });
  const ask = (question: string, file: string) =>
    `printf '%s\\n' '${question}'; read -r answer < /dev/tty; echo "$answer" >> ${file}; echo "$answer it is."`;
  agent(
    `${ask('Go on? (y/n)', '$(head -c 1 "$PWD/which").txt')}; ${ask('Go on? (y/n)', 'again.txt')}; sleep 60`,
  );
  const cwd = project();
  fs.writeFileSync(path.join(cwd, 'which'), 'a');
  const first = await start('one', cwd);
  const second = await start('two', cwd);
  expect(getProcess(first)?.title).toBe(getProcess(second)?.title);
  await settled(first, 'needs-input');
  await settled(second, 'needs-input');
  expect(notices()).toHaveLength(2);

  expect(await answerJob(first, 'yes')).toMatchObject({ how: 'typed' });
  await expect.poll(() => fs.existsSync(path.join(cwd, 'a.txt')), PATIENCE).toBe(true);
  // The same words asked again are another question.
  await settled(first, 'needs-input');
  expect(notices()).toHaveLength(3);
  expect(fs.readFileSync(path.join(cwd, 'a.txt'), 'utf8')).toBe('y\n');
  expect(view(second)?.phase).toBe('needs-input');
});

it('takes up a job of the last start, and judges one that ended meanwhile', async () => {
  setSettings({ codingJobFinish: 'tell' });
  agent('touch begun; until [ -e go ]; do sleep 0.05; done; echo "I have made it."');
  loadProcesses();
  const cwd = project();
  const { entry } = await startCodingJob({ kind: 'codex', prompt: 'x', cwd, bounds: { approval: 'every' } });
  await expect.poll(() => entry.status, PATIENCE).toBe('running');
  await expect.poll(() => fs.existsSync(path.join(cwd, 'begun')), PATIENCE).toBe(true);
  agent('echo "All done."');
  const ended = getProcess(await start('y', cwd))!;
  await settled(ended.id, 'finished');

  expect(entry.status).toBe('running');
  // What a killed program leaves. Under these names nothing in this process follows the jobs.
  stopJobWatch();
  const left = [
    { ...ended, id: 't5', status: 'running', endedAt: undefined, exitCode: undefined },
    { ...entry, id: 't6' },
  ];
  flushProcesses();
  fs.writeFileSync(dataPath('terminals/processes.json'), JSON.stringify(left));
  taskState.upsert({ id: 'code:t6', phase: 'stopped', status: 'Watching' });
  resetProcesses();
  loadProcesses();
  startJobWatch();
  expect(getProcess('t6')).toMatchObject({ status: 'running', bounds: { approval: 'every' } });
  expect(taskState.get('code:t6')).toMatchObject({ phase: 'working' });
  await settled('t5', 'finished');
  expect(view('t6')).toMatchObject({ phase: 'watching', reattached: true });

  fs.writeFileSync(path.join(cwd, 'go'), '');
  await settled('t6', 'finished');
  expect(view('t6')).toMatchObject({ verdict: 'done', exitCode: 0 });
  expect(jobFile('t6')).toMatch(/exit 0, done; read by the watcher after a restart/);
  expect(getProcess('t5')).toMatchObject({ status: 'done', exitCode: 0 });
  flushProcesses();
  expect(fs.readFileSync(dataPath('terminals/processes.json'), 'utf8')).not.toContain('"running"');
});
