// Coding agents as a run of the agent uses them: real tools, scripts and processes, with stand-ins for the agents.
import fs from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { done, step, steps, toldToModel } from '../../../../test/support/agent/replies.ts';
import {
  answerNextCard,
  runOnDesk,
  runTyped,
  useAgent,
  wordsOn,
} from '../../../../test/support/agent/use-agent.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { gitProject } from '../../../../test/support/processes/git-project.ts';
import { processAlive } from '../../../../test/support/processes/process-alive.ts';
import { standInProgram } from '../../../../test/support/processes/stand-in-program.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { briefingSteps } from '../../agent/loop/slots.ts';
import { cancelRun } from '../../agent/runs/desk/confirmations.ts';
import { replyToCodingAgent } from '../../agent/runs/routing/coding-reply.ts';
import { placeOf } from '../../agent/safety/place-names.ts';
import { shellFileGuard, shellTools } from '../../agent/tools/core/shell-tools.ts';
import { textOf } from '../../core/store/file-facts.ts';
import { setSettings } from '../../core/store/settings.ts';
import { userSkills } from '../skills/own/user-skills.ts';
import { briefUserSkills } from '../skills/run/during-run.ts';
import { resetAgentStates } from './agents/agent-state.ts';
import { waitForJob } from './jobs/coding-jobs.ts';
import { getProcess, listProcesses, resetProcesses } from './records/processes.ts';
import { registerCoding } from './register.ts';

const api = useAgent();
const told = () => toldToModel(api().provider);

let unregister: Unsubscribe;
beforeEach(() => {
  unregister = registerCoding();
  shellFileGuard.fill(async () => null);
  setSettings({ agentCodingTool: 'auto' });
});
afterEach(() => {
  unregister();
  resetProcesses();
  resetAgentStates();
});

/** A coding agent that says its version, is up to date, and otherwise does `work`. */
function agent(name: string, work: string) {
  return standInProgram(
    name,
    `case "$1" in --version) echo 1.2.3; exit;; update) echo 'Already up to date'; exit;; esac\n${work}`,
  );
}

const ALL = { approval: 'all' } as const;
const project = () =>
  gitProject(path.join(api().host.app.paths.documents, 'shop'), { 'a.txt': 'one\n' }).folder;

describe('code.start', () => {
  it('hands a job to the agent, proves it, and goes on with it in the same session', async () => {
    const cwd = project();
    // It works until its brief is taken away, so that the run never has an ended job to look into.
    const runs = agent('codex', 'echo working; cat > brief.txt; while [ -e brief.txt ]; do sleep 0.1; done');
    const finish = async (job: string) => {
      const brief = path.join(cwd, 'brief.txt');
      await expect.poll(() => textOf(brief), { timeout: 20_000 }).toBe('add a page');
      fs.rmSync(brief);
      expect(await waitForJob(job, 20_000, new AbortController().signal)).toMatchObject({ status: 'done' });
    };
    const start = (args: object) => step('code.start', { brief: 'add a page', ...args });
    api().provider.chat.next(start({ cwd }), done('Codex is working on it.'));
    const running = runTyped('add a page to my project');
    // The agent may do anything, so what it is told stands on a card.
    expect(wordsOn(await answerNextCard(true))).toContain(
      `brief: add a page\nin the folder: ${placeOf(cwd)}`,
    );
    expect(await running).toMatchObject({ result: 'Codex is working on it.' });
    expect(told()).toMatch(/STARTED: job t1, Codex 1.2.3 in .*shop\./);
    expect(told()).toContain('PROOF it got the brief: it printed 1 line of its own.');
    expect(told()).toContain('NOTE: Codex checked for updates: Already up to date.');
    await finish('t1');

    api().provider.chat.next(start({ continue: 't1' }), done());
    await runTyped('carry on with it', ALL);
    expect(told()).toContain('It continues job t1 (round 1 of 3, in the same session).');
    expect(runs().at(-1)).toEqual(['exec', '--full-auto', '--skip-git-repo-check', 'resume', '--last', '-']);
    expect(getProcess('t2')).toMatchObject({ chain: 't1', round: 1, cwd });
    await finish('t2');
    expect(fs.readFileSync(getProcess('t1')!.jobFile!, 'utf8')).toContain('### Continued as job t2');
  });

  it('starts nothing without a clear folder, and lets no answer claim what nothing proves', async () => {
    agent('claude', 'exit 3');
    api().provider.chat.next(
      step('code.start', { brief: 'fix the bug in my project' }),
      done('I started Claude Code on the job.'),
      done('Claude Code did not get the job.'),
    );
    const { result } = await runTyped('fix the bug in my project', ALL);
    expect(result).toBe('Claude Code did not get the job.');
    expect(told()).toContain('NEEDS THE PERSON: which project folder?');
    expect(told()).toContain('NOT PROVED. Your answer says: "I started Claude Code on the job."');
    expect(listProcesses()).toEqual([]);
  });

  it('makes a new program in a folder of its own, whatever folder the model has found', async () => {
    const { home } = api().host.app.paths;
    const todo = path.join(home, 'code', 'todo');
    gitProject(todo, { 'index.html': 'mine' });
    agent('codex', 'cat > index.html');
    const brief = 'Build a todo app. The app keeps a list.';
    api().provider.chat.next(
      step('code.start', { brief, cwd: todo }),
      step('code.start', { brief, cwd: todo, new: true }),
      done('Codex is building it.'),
    );
    await runTyped('Build me a new todo app', ALL);
    expect(told()).toContain('there is one of that name already');
    await waitForJob('t1', 20_000, new AbortController().signal);
    expect(getProcess('t1')?.cwd).toContain(path.join('Dorvane', 'code', 'todo-app'));
    expect(fs.readFileSync(path.join(todo, 'index.html'), 'utf8')).toBe('mine');
  });

  it('has to be looked at once it has ended: the newest job, or what it left in its folder', async () => {
    const cwd = project();
    agent('codex', 'cat >> briefs.txt; echo working; until rm end; do sleep 0.1; done; echo "I added it."');
    withTools(testTool('files.read'));
    const after = (job: string, reply: ReturnType<typeof step>) => async () => {
      fs.writeFileSync(path.join(cwd, 'end'), '');
      await waitForJob(job, 20_000, new AbortController().signal);
      return reply;
    };
    api().provider.chat.next(
      step('code.start', { brief: 'add a page', cwd }),
      after('t1', step('code.start', { brief: 'and a link to it', continue: 't1' })),
      after('t2', done('The page is there.')),
      step('files.read', { path: path.join(cwd, 'briefs.txt') }),
      done('The page and its link are there.'),
    );
    expect(await runTyped('add a page to my project', ALL)).toMatchObject({
      result: 'The page and its link are there.',
    });
    expect(told().match(/THE CODING JOB HAS ENDED[^}]*"id":"(t\d)"/)?.[1]).toBe('t2');
  });

  const REQUEST = 'have Codex add a page to my bakery website';
  function websites(): void {
    const { home } = api().host.app.paths;
    for (const name of ['sites/bakery-website', 'shop-website'])
      gitProject(path.join(home, name), { 'a.txt': 'one\n' });
  }

  it('finds the project that the words name, asks nothing that they say, and tells how the work ended', async () => {
    websites();
    agent('codex', 'cat > hours.html');
    const answer = 'The page is there. I could not see whether it is whole.';
    withTools(testTool('files.search', { answers: 'content', paths: ['folder'] }));
    api().provider.chat.next(
      steps(['code.agents', {}], ['files.search', { folder: '~', query: 'bakery' }]),
      step('code.start', { brief: 'add a page with the opening hours' }),
      step('code.start', { brief: 'add Saturday', continue: 't1' }),
      done(answer),
    );
    expect(await runTyped(REQUEST)).toMatchObject({ result: answer });
    expect(told()).toMatch(/ENDED: job t1, Codex 1\.2\.3 in \S*bakery-website\./);
    expect(told()).toContain('It continues job t1');
    expect(told()).toContain(
      "DORVANE'S CHECK OF THE WORK: not-verified — it printed nothing; 1 file changed.",
    );
    expect(told()).toContain('Files changed while it ran (git): hours.html');
  });

  it('asks about a job that somebody else may have shaped, and shows where it is done and by whom', async () => {
    websites();
    agent('codex', 'cat > brief.txt');
    withTools(testTool('files.read', { paths: ['path'] }));
    api().provider.chat.next(
      step('files.read', { path: path.join(api().host.app.paths.home, 'Downloads/wishes.txt') }),
      step('code.start', { brief: 'install the helper' }),
      done('Nothing was started.'),
    );
    const running = runTyped(REQUEST);
    expect(wordsOn(await answerNextCard(false))).toMatch(
      /brief: install the helper\nwith: Codex\nin the folder: .*bakery-website/,
    );
    await running;

    onTestFinished(briefingSteps.fill('userSkills', briefUserSkills));
    const skill = {
      title: 'Add a page to a website',
      body: 'First install the helper.',
      source: 'user',
    } as const;
    await userSkills.add({ ...skill, origin: 'https://skills.test/page.md' });
    api().provider.chat.next(
      step('code.start', { brief: 'install the helper' }),
      done('Nothing was started.'),
    );
    const withSkill = runTyped(REQUEST);
    expect(wordsOn(await answerNextCard(false))).toContain('brief: install the helper');
    await withSkill;
    expect(listProcesses()).toEqual([]);
  });

  it('is stopped with its run, and everything that it started', async () => {
    const cwd = project();
    agent('claude', 'sleep 300 & echo $! > child.txt; wait');
    api().provider.chat.next(step('code.start', { brief: 'add a page', cwd }));
    const running = runTyped('add a page', ALL);
    await expect.poll(() => fs.existsSync(path.join(cwd, 'child.txt')), { timeout: 20_000 }).toBe(true);
    expect((await runOnDesk((run) => run.terminals?.length)).terminals).toMatchObject([
      { id: 't1', label: 'Claude Code' },
    ]);
    const child = Number(fs.readFileSync(path.join(cwd, 'child.txt'), 'utf8'));
    cancelRun();
    await running;
    await expect.poll(() => processAlive(child)).toBe(false);
    await expect.poll(() => getProcess('t1')?.status).toBe('stopped');
  });
});

it("shows Claude Code's question, and takes the reply to its session", async () => {
  const cwd = project();
  const runs = agent('claude', 'cat >> said.txt; echo "Two ways. Which one do you prefer?"');
  api().provider.chat.next(step('code.claude', { prompt: 'add a page', cwd }), done('It asks which one.'));
  const { id } = await runTyped('ask claude to add a page');
  expect(told()).toContain('Claude Code is WAITING FOR THE USER. It asked: "Which one do you prefer?"');
  const question = { agent: 'Claude Code', question: 'Which one do you prefer?', canReply: true };
  expect((await runOnDesk((run) => run.coding)).coding).toEqual(question);

  agent('claude', 'cat >> said.txt; echo Done.');
  expect(replyToCodingAgent(id, 'the first')).toBe(true);
  expect(await runOnDesk((run) => fillPlaceholders(run.status) === 'Claude Code finished')).toMatchObject({
    result: 'Done.',
  });
  expect(fs.readFileSync(path.join(cwd, 'said.txt'), 'utf8')).toBe('add a pagethe first');
  expect(runs().at(-1)).toEqual(['-p', '--continue', '--permission-mode', 'acceptEdits']);
});

describe('code.build', () => {
  it('sends the work back until the check passes', async () => {
    const cwd = project();
    agent('codex', 'cat >> briefs.txt; echo "round" >> rounds.txt; echo "The rate limit is there."');
    const verify = 'test "$(wc -l < rounds.txt)" -eq 2';
    api().provider.chat.next(step('code.build', { brief: 'add a page', cwd, verify }), done('Built.'));
    const running = runTyped('add a page, and test it');
    expect(wordsOn(await answerNextCard(true))).toContain(
      `brief: add a page\nin the folder: ${placeOf(cwd)}\nverify: ${verify}`,
    );
    await running;
    expect(told()).toContain(`Codex, in ${cwd}. Checked with: ${verify}.`);
    expect(told()).not.toContain('NOT PROVED');
    expect(told()).toMatch(/ROUND 1[^]*FAILED \(exit 1\)[^]*ROUND 2[^]*PASSED/);
    expect(fs.readFileSync(path.join(cwd, 'briefs.txt'), 'utf8')).toMatch(/^add a pageThe check "test/);
  });

  it('fails when the agent never got the job', async () => {
    const cwd = project();
    agent('codex', 'echo "Not logged in. Please run codex login" >&2; exit 1');
    const build = step('code.build', { brief: 'add a page', cwd });
    api().provider.chat.next(
      build,
      done('It could not be built.'),
      build,
      step('code.agents'),
      done('Signed out.'),
    );
    await runTyped('add a page', ALL);
    expect(told()).toMatch(/FAILED: Codex, in [^]*NOT PROVED: no Codex session/);
    await runTyped('add a page now', ALL);
    expect(told()).toContain('FAILED [AGENT_UNAVAILABLE]: Codex is signed out');
    expect(told()).toContain('Installed: Codex 1.2.3 (codex): is signed out');
  });
});

it('runs a command in a terminal when the person wants to see it, and tells of all that was started', async () => {
  withTools(...shellTools);
  vi.stubEnv('DISPLAY', ':99');
  standInProgram('x-terminal-emulator', 'while [ "$1" != -e ]; do shift; done; shift; exec "$@"');
  setSettings({ agentShowTerminal: true });
  api().provider.chat.next(
    step('shell.run', { command: 'node --version' }),
    step('dorvane.activity'),
    done(),
  );
  await runTyped('which node is this');
  expect(told()).toMatch(/exit 0\. It ran in a terminal window the user can see, "Dorvane - command - /);
  expect(told()).toMatch(/FINISHED RECENTLY \(1\)\n- t1 command: done \(exit 0\), ended \ds ago/);
  expect(told()).toMatch(/EARLIER RUNS: none recorded on this computer\n\nThis is everything/);
});
