// Whole runs against the scripted model: endings, failures, limits and plans.
import { isDeepStrictEqual } from 'node:util';
import fs from 'node:fs';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import {
  ask,
  done,
  isPlannerCall,
  plan,
  step,
  toldToModel,
  turnCalls,
} from '../../../../test/support/agent/replies.ts';
import {
  answerNextCard,
  nextCard,
  runOnDesk,
  runTyped,
  useAgent,
} from '../../../../test/support/agent/use-agent.ts';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import type { ScriptedReply } from '../../../../test/support/local-api/scripted-reply.ts';
import type { TestApi } from '../../../../test/support/local-api/install.ts';
import { PROVIDER_KEY } from '../../../../test/support/local-api/scripted-provider.ts';
import { putFile } from '../../../../test/support/agent/files.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { speedUpClock } from '../../../../test/support/fast-clock.ts';
import { providersSaved } from '../../core/account/local-api/providers-now.ts';
import { getLogPath, startLogging, stopLogging } from '../../core/log/log-file.ts';
import { setSettings } from '../../core/store/settings.ts';
import { ASKING_AGAIN_STATUS, OFFLINE_STATUS, OUTAGE_STATUS } from '../model/failures.ts';
import { unverified } from '../reasoning/goal/coverage.ts';
import { cancelRun } from '../runs/desk/confirmations.ts';
import { agentDesk } from '../runs/desk/desk.ts';
import { messageRun } from '../runs/desk/messages.ts';
import { answerQuestion } from '../runs/routing/conversation.ts';
import { checkpointForRun } from '../runs/routing/resume.ts';
import { longTasksLink } from '../runs/slots.ts';
import { startRun } from '../runs/start/start-run.ts';
import { listRuns } from '../store/runs.ts';
import { taskState } from '../store/task-state/live.ts';
import { verifiedBy } from '../tools/checked.ts';
import type { Tool } from '../tools/tool.ts';
import { pointerLink } from '../tools/surfaces/desktop-links.ts';
import { learningLink, type LearningLink, speechLink } from './links.ts';
import type { LongRun } from './long-run.ts';
import { afterBatch, stepObservers } from './slots.ts';
import { OUTAGE } from './turn/model-failure.ts';
import { HANDOFF_LINE } from '../../../shared/jobs/wait-estimate.ts';
import type { Said } from '../../../shared/language/said.ts';

const api = useAgent();
const script = (...replies: Parameters<TestApi['provider']['chat']['next']>) =>
  api().provider.chat.next(...replies);
const told = () => toldToModel(api().provider);
const ACTS = { actionClass: 'write', verifier: unverified('nothing reads it back') } as const;

const TASK = 'tidy the shelf';
const PLANNED_TASK = '1. gather the figures 2. store the figures';

describe('endings', () => {
  it('runs steps, shows and speaks its progress, and stores the run', async () => {
    withTools(testTool('shelf.look'));
    const speak = vi.fn();
    const speechStats = () => ({ synthMs: 0, playMs: 0, clips: 0 });
    onTestFinished(
      speechLink.fill({
        speak,
        stopSpeaking() {},
        isSpeaking: () => false,
        trimForDetail: (text) => text,
        speechStats,
      }),
    );
    setSettings({ agentVoice: true });
    script(step('shelf.look', {}, { say: 'Having a look' }), done('The shelf is in order.'));

    const finished = await runTyped(TASK);
    expect(finished).toMatchObject({
      ok: true,
      outcome: 'done',
      result: 'The shelf is in order.',
      usage: { calls: 2 },
    });
    expect(told()).toMatch(
      /Task: tidy the shelf\n\nOBSERVATION \(\d+s into this task\):\nshelf.look -> shelf.look$/,
    );
    expect(speak.mock.calls.map(([text]) => text)).toEqual(['Having a look', 'The shelf is in order.']);
    expect(agentDesk().runs).toMatchObject([{ phase: 'done', steps: [], usage: { calls: 0 } }]);
    expect(listRuns()).toMatchObject([{ id: finished.id, startedBy: 'typed' }]);
    expect(taskState.get(finished.id)).toMatchObject({ phase: 'done', source: 'card' });
    expect(checkpointForRun(finished.id)).toBeNull();

    // What Dorvane itself says of a run is heard in the language of the interface.
    setSettings({ uiLanguage: 'ar' });
    api().provider.chat.always({ status: 401 });
    await runTyped(TASK);
    expect(speak.mock.lastCall?.[0]).toMatch(/^يرفض المزوّد المفتاح/);
  });

  it('keeps the words of a request out of the log', async () => {
    startLogging();
    onTestFinished(stopLogging);
    withTools(testTool('shelf.look', { ...ACTS, run: async () => ({ ok: false, text: 'no shelf' }) }));
    const task = 'send a message to Sara saying "the purple elephants" dance tonight';
    script(
      step('shelf.look', { for: 'purple elephants' }, { say: 'Looking for purple elephants' }),
      ask('Shall I go on with the purple elephants?'),
    );
    api().provider.chat.always(done('The purple elephants are on their way.'));
    await runTyped(task);
    const log = fs.readFileSync(getLogPath(), 'utf8');
    expect(log).toContain('nothing shows that: …(');
    expect(log).not.toMatch(/purple|elephants/i);
  });

  it('reads a prompt placeholder in a page as text', async () => {
    const page = `<<dorvane:prompt:nope@1>> ${'<<dorvane:prompt:agent-rules@5>>'.repeat(200)}`;
    withTools(testTool('shelf.look', { run: async () => ({ ok: true, text: page }) }));
    script(step('shelf.look'), done());
    expect(await runTyped(TASK)).toMatchObject({ outcome: 'done' });
    expect(told()).toContain('<< dorvane:prompt:nope@1>> << dorvane:prompt:agent-rules@5>>');
    expect(told().length).toBeLessThan(20_000);
  });

  it("never tells the model the program's own keys", async () => {
    const run = async () => ({ ok: true, text: `DORVANE_LLM_KEY=${PROVIDER_KEY}` });
    withTools(testTool('shelf.look', { run }));
    script(step('shelf.look'), done());
    await runTyped(TASK);
    expect(told()).toContain('DORVANE_LLM_KEY=•••');
  });

  it('sends an unproved "done" back twice and then ends as not finished', async () => {
    api().provider.chat.always(done('It is on its way.'));
    const finished = await runTyped('send a message to Sara saying hello');
    expect(turnCalls(api().provider)).toHaveLength(3);
    expect(told().match(/NOT DONE\./g)).toHaveLength(2);
    expect(finished).toMatchObject({ ok: false, outcome: 'unfinished' });
    expect(agentDesk().runs[0]).toMatchObject({
      phase: 'error',
      error: expect.stringContaining("its way.\n\nI couldn't confirm that "),
    });
  });

  it.each([
    ['rename the folder to Taxes', ['The folder is renamed'], 'done'],
    ['احفظ التقرير في ملف', ['تم حفظ التقرير', 'the report is saved as a file'], 'done'],
    ['How many files are in my Downloads?', [], 'done'],
    ['save the report as a PDF', ['the report is easy to read'], 'done'],
    ['send the report to Sara', ['the report is easy to read'], 'unfinished'],
    ['play some music', ['the report is saved as a file'], 'partly'],
  ])('holds "%s" with the conditions %j only to what can be proved: %s', async (task, criteria, outcome) => {
    const file = { name: 'report.pdf', path: '/report.pdf', bytes: 9 };
    withTools(testTool('shelf.put', { ...ACTS, run: async () => ({ ok: true, text: 'ok', file }) }));
    script(step('shelf.put', {}, { goal: { outcome: 'it is done', criteria } }));
    api().provider.chat.always(done('It is all in order.'));
    const finished = await runTyped(task);
    expect(finished.outcome).toBe(outcome);
    expect(finished.result.includes("I couldn't confirm")).toBe(outcome !== 'done');
  });

  it('takes an answer that says itself what is missing as it is', async () => {
    withTools(testTool('shelf.look'));
    const honest = "I couldn't reach the site, so there is no hours.txt.";
    script(step('shelf.look', {}, { goal: { criteria: ['hours.txt is saved as a file'] } }), done(honest));
    expect(await runTyped(TASK)).toMatchObject({ outcome: 'unfinished', result: honest });
  });

  it.each([
    ['Documents/list.txt is saved as a file', 'Milk is on the list.', 'done'],
    ['the list is saved as a file', 'Milk is on the list, in Documents as "list.txt".', 'done'],
    ['the PDF is saved as a file', 'The PDF is in Documents, and list.txt too.', 'unfinished'],
  ])('looks by itself for the file of "%s" after "%s": %s', async (condition, answer, outcome) => {
    const write = async () => (
      fs.writeFileSync(putFile('Documents/list.txt'), 'milk'),
      { ok: true, text: 'ok' }
    );
    withTools(testTool('shelf.put', { ...ACTS, run: write }));
    script(step('shelf.put', {}, { goal: { criteria: [condition] } }));
    api().provider.chat.always(done(answer));
    expect((await runTyped(TASK)).outcome).toBe(outcome);
  });

  it.each([
    [{}, { path: '~/Documents/Trip/list.txt' }],
    [{ command: 'print-list -o ~/Documents/Trip/"list.txt"; true' }, {}],
    [{ command: "cd ~/Documents && cd Trip && print-list 'list.txt'" }, {}],
  ])('sees by a step that names it what a command has written: %j, %j', async (args, looked) => {
    const write = async () => (
      fs.writeFileSync(putFile('Documents/Trip/list.txt'), 'milk'),
      { ok: true, text: 'ok' }
    );
    const look = testTool('shelf.look', { paths: ['path'] });
    withTools(testTool('shelf.put', { ...ACTS, run: write }), look);
    const goal = { criteria: ['the list is saved as a file'] };
    script(step('shelf.put', args, { goal }), step('shelf.look', looked), done('It is saved.'));
    expect((await runTyped(TASK)).outcome).toBe('done');
    expect(told()).toContain('PROVEN: the list is saved as a file.');
  });

  it('tells the size that a file has now', async () => {
    const path = putFile('Documents/list.txt');
    const write: Tool['run'] = async ({ text }) => {
      fs.writeFileSync(path, String(text));
      return { ok: true, text: 'ok', ...(text === 'milk' && { file: { name: 'list.txt', path, bytes: 4 } }) };
    };
    withTools(testTool('shelf.put', { ...ACTS, run: write }));
    script(step('shelf.put', { text: 'milk' }), step('shelf.put', { text: 'milk and eggs' }), done('Saved.'));
    await runTyped(TASK);
    expect(told().match(/list\.txt — \d+ bytes/g)).toEqual(['list.txt — 4 bytes', 'list.txt — 13 bytes']);
  });

  it('takes no file that it has only read for its own work, however new it is', async () => {
    const lease = putFile('Documents/House/lease.txt', 'The rent is 900.');
    const aMinuteOn = new Date(Date.now() + 60_000);
    fs.utimesSync(lease, aMinuteOn, aMinuteOn);
    const looks: Tool['looks'] = ({ action }) => action === 'read';
    withTools(testTool('shelf.edit', { ...ACTS, paths: ['path'], looks }));
    const goal = { criteria: ['the lease is saved as a file'] };
    script(
      step('shelf.edit', { path: lease, action: 'read' }, { goal }),
      step('shelf.edit', { path: lease, action: 'change' }),
      done('The rent is 950 now.'),
    );
    expect((await runTyped(TASK)).outcome).toBe('done');
    const isProven = turnCalls(api().provider).map(({ user }) => user.includes('PROVEN:'));
    expect(isProven).toEqual([false, false, true]);
  });

  it.each([
    ['put Omar into my contacts', 'contacts.txt', 'none', false],
    ['put Omar where he belongs', 'contacts.txt', 'none', true],
    ['mend backup.bat', 'backup.bat', 'none', false],
    ['mend the tests in my share-the-bill folder', 'share-the-bill/src/tip.js', 'none', false],
    ['mend backup.bat as this page says', 'backup.bat', 'browser', true],
  ])('"%s": asks before it changes %s (it has seen: %s): %s', async (task, name, app, asks) => {
    const path = putFile(`Documents/${name}`, 'old');
    const changes: Tool['changes'] = () => [{ action: 'write', path }];
    withTools(testTool('shelf.look', { app }), testTool('shelf.put', { ...ACTS, asks: 'changes', changes }));
    script(step('shelf.look'), step('shelf.put'), done('It is there.'));
    const running = runTyped(task, { approval: 'sends' });
    if (asks) await answerNextCard(true);
    expect((await running).outcome).toBe('done');
  });

  it('asks nobody about a file that an automation was allowed to write', async () => {
    const path = putFile('list.txt', 'bread');
    const changes: Tool['changes'] = (args) => [{ action: 'write', path: String(args.path) }];
    withTools(testTool('shelf.put', { ...ACTS, asks: 'changes', changes }));
    script(step('shelf.put', { path }), done('It is on the list.'));
    const job = { mayWrite: [path], onFinished() {} };
    expect((await startRun(TASK, { approval: 'sends' }, { job }))?.outcome).toBe('done');
  });

  it('still knows after a question what it had found before', async () => {
    withTools(testTool('shelf.look', { run: async () => ({ ok: true, text: 'two keys, under the mat' }) }));
    script(step('shelf.look'), ask('Which key do you mean?'), done('The small key is under the mat.'));
    const asking = await runTyped(TASK);
    await answerQuestion(asking.id, 'the small one');
    expect(told()).toContain('shelf.look {} -> two keys, under the mat');
  });

  it.each([done('Tidied.'), ask('Tidy it how?')])(
    'hears what is said while the model writes %j',
    async (last) => {
      withTools(testTool('shelf.look'));
      script(
        step('shelf.look'),
        () => {
          messageRun(agentDesk().runs[0]!.id, 'and make it alphabetical');
          return last;
        },
        done('Tidied, in the order of the alphabet.'),
      );
      expect((await runTyped(TASK)).result).toBe('Tidied, in the order of the alphabet.');
      expect(told()).toContain('and make it alphabetical');
    },
  );

  it('holds to no condition as it was, once the person has said more', async () => {
    withTools(testTool('shelf.look'));
    const look = step('shelf.look');
    const change = () => {
      messageRun(agentDesk().runs[0]!.id, 'no, to Sara instead');
      return look;
    };
    script(look, change, look, done('I could not find Sara.'));
    await runTyped('send the total to Sam');
    const [before = '', after = ''] = told().split('no, to Sara instead');
    expect([before, after].map((text) => text.includes('STILL TO DO: it was actually sent to Sam'))).toEqual([
      true,
      false,
    ]);
  });

  it('sends a needless question back, but not one about a password', async () => {
    script(ask('Which button should I press?'), ask('What is the password?', ['Skip it']));
    const finished = await runTyped('send a message to Sara saying hello');
    expect(told()).toContain('NOT A QUESTION FOR THE USER. You asked: "Which button should I press?"');
    expect(finished.outcome).toBe('asked');
    expect(agentDesk().runs[0]).toMatchObject({
      phase: 'ask',
      question: 'What is the password?',
      options: ['Skip it'],
      error: null,
    });
  });

  it("takes a verified tool's read-back as proof, and no other tool's", async () => {
    const run = async () => ({
      ok: true,
      text: 'ok',
      readBack: { claim: 'the message is in the chat', proves: 'sent' as const },
    });
    withTools(
      testTool('chat.claim', { ...ACTS, run }),
      testTool('chat.put', { ...ACTS, ...verifiedBy('reads the chat', run) }),
    );
    script(step('chat.claim'), done(), step('chat.put'), done());
    const finished = await runTyped('send a message to Sara saying hello');
    expect(told()).toContain('NO VERIFIER: nothing in this app can confirm chat.claim');
    expect(finished.steps.map(({ proof }) => proof)).toEqual(['accepted', 'proved']);
    expect(finished.outcome).toBe('done');
  });

  it('wants a new plan where a step failed, and not where a value had the wrong form', async () => {
    const goal = { outcome: 'tidy', criteria: ['the label is written'] };
    const fails: Tool['run'] = async ({ why }) => ({ ok: false, text: String(why) });
    withTools(testTool('label.write', { ...ACTS, run: fails }));
    const replansAfter = async (why: string) => {
      const before = told().split('REPLAN.').length;
      script(step('label.write', { why }, { goal }), done("I couldn't write it."));
      await runTyped(TASK, { approval: 'all' });
      return told().split('REPLAN.').length > before;
    };
    expect(await replansAfter('FAILED: "Day" did not take that value as a date')).toBe(false);
    expect(await replansAfter('FAILED: the printer has no ink')).toBe(true);
  });

  it('stops before any turn when nothing can be controlled', async () => {
    onTestFinished(pointerLink.override({ cursorAvailable: () => false }));
    expect((await runTyped(TASK)).result).toMatch(
      /^I cannot act on this computer right now\..* The pointer and the keyboard could not be used\. Connect your browser on the Integrations page/,
    );
    expect(turnCalls(api().provider)).toEqual([]);
  });

  it('ends when an after-batch step hands the work to a job', async () => {
    withTools(testTool('job.handoff'));
    const handoff = { jobId: 'job-1', wait: { since: 1 } };
    onTestFinished(afterBatch.fill('handoff', (run) => void (run.handoff = handoff)));
    script(step('job.handoff'));
    expect(await runTyped(TASK)).toMatchObject({ outcome: 'handed-off', result: HANDOFF_LINE });
    expect(agentDesk().runs[0]).toMatchObject({ phase: 'done', handoff, error: null });
  });

  it('carries a long task from its opening note to its report', async () => {
    withTools(testTool('shelf.look'));
    const long: LongRun = {
      ledger: { id: 'ledger' },
      openingNote: () => 'LONG TASK.',
      limits: (budget) => ({ budget }),
      afterTurn: (turn, _todo, facts) => `AFTER ${turn}: ${facts.length}`,
      doneGate: () => 'NO EVIDENCE.',
      persist() {},
      progress: () => ({ done: 0, verified: 0 }),
      report: ({ ended }) => `REPORT: ${ended}`,
      interrupt() {},
    };
    const setup = {
      carried: false,
      shouldGoLong: (items: number) => items > 1,
      startLongRun: () => long,
    };
    onTestFinished(
      longTasksLink.fill({ longSetupFor: () => setup, interruptLong() {}, withoutReport: (text) => text }),
    );
    script(step('shelf.look', {}, { todo: ['Look', 'Sort'] }), done(), done());
    expect((await runTyped(TASK)).result).toBe('All set.\n\nREPORT: done');
    expect(told()).toMatch(/LONG TASK\.\n\nAFTER 0: 1\n\nNO EVIDENCE\.$/);
  });
});

describe('a model that fails', () => {
  it('ends at the third unreadable reply in a row, and says where it got to', async () => {
    withTools(testTool('mail.send', { ...ACTS, actionClass: 'outward' }));
    const todo = [{ text: 'Write', done: true }, 'File it'];
    script('Hm.', 'Well.', step('mail.send', {}, { todo }), 'One.', 'Two.', 'Three.');
    expect((await runTyped(TASK)).result).toBe(
      'Already done: do one more step.\n\n' +
        'The model kept replying with something I could not run. I did get: Write. Still to do: File it.',
    );
    expect(told()).toContain('INVALID REPLY: Your reply contained no JSON object.');
  });

  it('asks once more after a refusal, and then stops in plain words', async () => {
    api().provider.chat.always({ status: 400, text: '' });
    const { result } = await runTyped(TASK);
    expect(result).toBe(
      "I couldn't finish that. Try again? Tell me what to try differently and I will pick it up from here.",
    );
    // Each time both models are asked, and the first of them twice.
    expect(turnCalls(api().provider)).toHaveLength(6);
  });

  it.each<[string, Said, ScriptedReply]>([
    ['connection', OFFLINE_STATUS, { status: 502, body: '{"message":"The internet connection is down."}' }],
    ['provider', OUTAGE_STATUS, { status: 503 }],
  ])('says that it waits for a lost %s, and goes on when that is back', async (_what, status, reply) => {
    speedUpClock();
    const { chat } = api().provider;
    chat.next(step('time.now'));
    chat.always(reply);
    const running = runTyped(TASK);
    await runOnDesk((run) => isDeepStrictEqual(run.status, status));
    await vi.waitUntil(() => turnCalls(api().provider).length > 6, 20_000);
    const thought = Promise.withResolvers<void>();
    chat.always({ ...done('It is tidy.'), after: thought.promise });
    await runOnDesk((run) => isDeepStrictEqual(run.status, ASKING_AGAIN_STATUS));
    thought.resolve();
    expect((await running).result).toBe('It is tidy.');
  });

  it('asks a model that the user sets meanwhile at once, and says so', async () => {
    const { firstMs } = OUTAGE;
    OUTAGE.firstMs = OUTAGE.longestMs;
    onTestFinished(() => void (OUTAGE.firstMs = firstMs));
    const { chat } = api().provider;
    chat.always({ status: 503 });
    const running = runTyped(TASK);
    await runOnDesk((run) => isDeepStrictEqual(run.status, OUTAGE_STATUS));
    const thought = Promise.withResolvers<void>();
    chat.always({ ...done('It is tidy.'), after: thought.promise });
    providersSaved.emit();
    await runOnDesk((run) => isDeepStrictEqual(run.status, ASKING_AGAIN_STATUS));
    thought.resolve();
    expect((await running).result).toBe('It is tidy.');
  });

  it('ends when the provider stays away, and says first what it has done', async () => {
    speedUpClock();
    const patience = OUTAGE.waits;
    OUTAGE.waits = 1;
    onTestFinished(() => void (OUTAGE.waits = patience));
    withTools(testTool('mail.send', { ...ACTS, actionClass: 'outward' }));
    script(step('mail.send'));
    api().provider.chat.always({ status: 503 });
    expect((await runTyped(TASK)).result).toMatch(
      /^Already done: do one more step\.\n\nThe language model's provider failed \(503\)\./,
    );
  });

  it('says what to set when the provider refuses its key', async () => {
    api().provider.chat.always({ status: 401 });
    expect((await runTyped(TASK)).result).toBe(
      'The provider refuses the key (401). Check it in Settings, then Agent.',
    );
  });

  it('is cut off by Stop in the middle of its call', async () => {
    script({ chunks: ['{"say":"Working on the shelf",'], ending: 'stall' });
    const running = runTyped(TASK);
    cancelRun((await runOnDesk(({ status }) => status === 'Working on the shelf')).id);
    expect(await running).toMatchObject({ outcome: 'stopped', result: 'Cancelled.' });
    await vi.waitUntil(() => turnCalls(api().provider)[0]?.aborted);
  });

  it('tells after Stop what had gone out by then, also to another try', async () => {
    withTools(testTool('mail.send', { ...ACTS, actionClass: 'outward' }));
    script(step('mail.send', { to: 'sara' }), { chunks: ['{"say":"Filing it",'], ending: 'stall' });
    const running = runTyped(TASK);
    const { id } = await runOnDesk(({ status }) => status === 'Filing it');
    cancelRun(id);
    expect((await running).result).toBe('Cancelled.\n\nAlready done: do one more step.');
    expect(agentDesk().runs).toMatchObject([{ status: 'Cancelled.' }]);

    script(done());
    await api().host.openPage().sessions.again(id);
    await vi.waitUntil(() => turnCalls(api().provider).length === 3);
    expect(told()).toMatch(/EARLIER ATTEMPT[^]*mail\.send \{"to":"sara"\} -> mail\.send/);
  });
});

describe('limits', () => {
  /** Acts with new arguments every turn, and always gets the same answer. */
  function stallForEver(): void {
    withTools(testTool('shelf.poke', ACTS));
    api().provider.chat.always((call) => step('shelf.poke', { at: call.messages.length }));
  }

  it('corrects a stall once, then asks, and goes on or stops as told', async () => {
    stallForEver();
    const running = runTyped(TASK);
    const card = await nextCard();
    expect(card).toMatchObject({
      title: "I've gone 6 turns without getting anywhere. Keep trying?",
      confirmLabel: 'Keep going',
    });
    expect(told().match(/Do not repeat it\. Say in one line/g)).toHaveLength(1);

    messageRun(agentDesk().runs[0]!.id, 'look in the other cupboard instead');
    await answerNextCard(false);
    expect(told()).toMatch(/said yes[^]*look in the other cupboard instead/);
    expect(await running).toMatchObject({ outcome: 'limit', result: 'I stopped there.', loopHits: 3 });
  });

  it('sends what a stuck run saw to be helped with, and none of its instructions', async () => {
    const requestPatch = vi.fn<LearningLink['requestPatch']>(async () => null);
    onTestFinished(
      learningLink.override({
        problemWords: (text) => text,
        shareable: (text) => text,
        recallConclusion: () => null,
        noteConclusionUsed() {},
        addConclusion() {},
        requestPatch,
        reportPatch() {},
      }),
    );
    withTools(testTool('shelf.poke', { ...ACTS, run: async () => ({ ok: false, text: 'it is stuck' }) }));
    api().provider.chat.always(() => step('shelf.poke', { at: 1 }));
    const running = runTyped(TASK);
    await vi.waitUntil(() => requestPatch.mock.calls.length > 0);
    cancelRun(agentDesk().runs[0]!.id);
    await running;
    const sent = requestPatch.mock.calls[0]![0].observations.join('\n');
    expect(sent).toContain('it is stuck');
    expect(sent).not.toMatch(/TOOL DETAILS|<<dorvane/);
  });

  it('stops a stalled run that nobody watches, however slow its turns are', async () => {
    stallForEver();
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    onTestFinished(stepObservers.fill('research', () => void vi.setSystemTime(Date.now() + 60_000)));
    expect((await runTyped(TASK, { unattended: true })).result).toBe(
      "I've gone 6 turns without getting anywhere. Tell me what to try differently.",
    );
  });

  it('holds to its budget with a provider that reports no cache figures', async () => {
    withTools(testTool('shelf.look'));
    script({ ...step('shelf.look'), usage: { prompt_tokens: 1_900_000, completion_tokens: 1 } });
    setSettings({ agentScheduledBudget: 0.2 });
    expect((await runTyped(TASK, { unattended: true })).result).toMatch(
      /^This has cost \$0\.\d\d so far\. Tell me/,
    );
  });

  it.each([
    ['counts what it had cached', { prompt_cache_hit_tokens: 100, prompt_cache_miss_tokens: 4900 }, 1],
    ['does not', { prompt_tokens: 5000 }, 0],
  ])('warns of a poor cache where the provider %s', async (_, usage, alarms) => {
    const lines = consoleLines();
    withTools(testTool('shelf.look'));
    script({ ...step('shelf.look'), usage }, { ...done(), usage });
    await runTyped(TASK);
    expect(lines.filter((line) => line.includes('cache hit rate fell'))).toHaveLength(alarms);
  });

  it('compacts after a long stretch, and stops after two that finished nothing', async () => {
    let length = 0;
    withTools(
      testTool('shelf.poke', { ...ACTS, run: async () => ({ ok: true, text: `moved ${length++}` }) }),
    );
    api().provider.chat.always(() => step('shelf.poke', { at: length }));
    const finished = await runTyped(TASK);
    const sizes = turnCalls(api().provider).map(({ messages }) => messages.length);
    expect(sizes).toHaveLength(160);
    expect(sizes[81]).toBeLessThan(10);
    expect(finished).toMatchObject({
      outcome: 'limit',
      result: expect.stringMatching(/^I stopped here: I worked through two long stretches/),
    });
  }, 60_000);
});

describe('plans', () => {
  function planTools(): () => number {
    const run = vi.fn(async () => ({ ok: true, text: 'ok' }));
    withTools(
      testTool('sums.gather', ACTS),
      testTool('sums.store', ACTS),
      testTool('sums.publish', { ...ACTS, asks: true, run }),
    );
    return () => run.mock.calls.length;
  }

  it('starts on action 1 while the planner is still writing', async () => {
    planTools();
    const firstTurn = Promise.withResolvers<void>();
    async function* chunks() {
      yield '{"goal":"Stored.","environment":[],"actions":[{"title":"Gather","tools":["sums.gather"]}';
      await firstTurn.promise;
      yield ',{"title":"Store","tools":["sums.store"]}],"criteria":[]}';
    }
    api().provider.chat.when(isPlannerCall, { chunks: chunks() });
    script(() => {
      firstTurn.resolve();
      return step('sums.gather');
    }, done());
    await runTyped(PLANNED_TASK);
    expect(told()).toMatch(
      /Its first action is ready[^]*the rest of the plan is written[^]*### 2\. \[ \] Store/,
    );
  });

  it("takes the plan's goal for the run's own", async () => {
    planTools();
    const actions = [{ title: 'Store', tools: ['sums.store'] }];
    const criteria = ['The sums are saved as a file', 'They are easy to read'];
    api().provider.chat.when(isPlannerCall, {
      json: { goal: 'Stored.', environment: [], actions, criteria },
    });
    script(step('sums.store'), done('Stored.', { notAsked: true }));
    await runTyped(PLANNED_TASK);
    expect(told()).toMatch(/GOAL: Stored\.\nNOT PROVEN YET:\n {2}\[ ] The sums are saved as a file\nSTILL/);
  });

  it('refuses an outward step that is off the plan without asking about it, rewrites the plan twice, and then asks', async () => {
    const published = planTools();
    api().provider.chat.when(isPlannerCall, plan(['Gather', 'sums.gather'], ['Store', 'sums.store']));
    api().provider.chat.always(step('sums.publish'));
    const finished = await runTyped(PLANNED_TASK);
    expect(published()).toBe(0);
    expect(told()).toContain('FAILED [OFF_PLAN] 1 step(s) did not run — sums.publish is not in task_plan.md');
    expect(api().provider.chat.calls.filter(isPlannerCall)).toHaveLength(3);
    expect(finished.result).toBe(
      'I planned this twice and the next step still does not fit the plan (step 1: Gather). How would you like me to go on?',
    );
  });
});
