// Routines through the real loop, on a clock that the test sets.
import { cpSync } from 'node:fs';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { ask, done, step, toldToModel, turnCalls } from '../../../../test/support/agent/replies.ts';
import {
  answerNextCard,
  PATIENCE,
  runsEnded,
  runTyped,
  useAgent,
} from '../../../../test/support/agent/use-agent.ts';
import { fillDisk } from '../../../../test/support/failing-disk.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { platform } from '../../../platform/current.ts';
import { askedFor, lastWords } from '../../../shared/agent/answered-task.ts';
import { awaitsYes, type Routine } from '../../../shared/agent/routines/routine.ts';
import { isRoutineRun } from '../../../shared/agent/run-row.ts';
import { closingInArabic } from '../../../shared/agent/tasks/run-answer.ts';
import { routeSpoken } from '../../../shared/agent/spoken/route.ts';
import { HOUR_MS, MINUTE_MS } from '../../../shared/basics/time.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { setSettings } from '../../core/store/settings.ts';
import { setAppLocked } from '../../core/lifecycle/app-lock.ts';
import { cancelRun } from '../../agent/runs/desk/confirmations.ts';
import { agentDesk, liveRoutineIds } from '../../agent/runs/desk/desk.ts';
import { followUpTarget } from '../../agent/runs/desk/follow-up.ts';
import { listRuns } from '../../agent/store/runs.ts';
import { answerQuestion, continueConversation } from '../../agent/runs/routing/conversation.ts';
import { handleSpoken } from '../../agent/runs/routing/handle-spoken.ts';
import { onAgentGateClosed } from '../../agent/runs/start/admission.ts';
import { listTasks } from '../../agent/store/routines.ts';
import { registerRoutines } from './register.ts';
import { changeTask, findTask, upsertTask } from './routine-list.ts';
import { runTaskNow, tick } from './scheduler.ts';

const api = useAgent();
const chat = () => api().provider.chat;
const at = (local: string) => new Date(local).getTime();
const stored = () => findTask('shelf')!;
const FAILURE = { status: 400, text: 'The model is away.' };

let notices: { title: string; body: string }[];

beforeEach(() => {
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ toFake: ['Date'], now: at('2025-06-02T08:00') });
  notices = [];
  vi.spyOn(platform().notifications, 'show').mockImplementation((notice) => {
    notices.push(notice);
    return () => {};
  });
  chat().always(done('The shelf is tidy.'));
  return registerRoutines();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  setIncognito(false);
  setAppLocked(false);
});

function save(fields: Partial<Routine> = {}): void {
  upsertTask({
    id: 'shelf',
    name: 'Shelf',
    instruction: 'tell me about the shelf',
    schedule: { kind: 'daily', time: '09:00' },
    unattended: true,
    enabled: true,
    createdAt: '',
    ...fields,
  });
}

async function tickAt(time: number): Promise<void> {
  vi.setSystemTime(time);
  tick();
  await runsEnded();
}

describe('the scheduler', () => {
  it('goes on after two weeks away without the network, once the clock has held for some hours', async () => {
    save();
    await tickAt(at('2025-06-02T09:00'));
    const back = at('2025-06-16T10:00');
    await tickAt(back);
    expect(stored().history).toHaveLength(1);
    for (let awake = 0; awake <= 3 * HOUR_MS; awake += MINUTE_MS / 2) await tickAt(back + awake);
    expect(stored().history).toHaveLength(2);
    expect(stored().nextRunAt).toBe(at('2025-06-17T09:00'));
  });

  it('keeps to the clock on the wall when the user travels', async () => {
    save();
    vi.stubEnv('TZ', 'Africa/Cairo');
    await tickAt(at('2025-06-02T16:30'));
    expect(stored().nextRunAt).toBe(at('2025-06-03T09:00'));
    expect(stored().history).toBeUndefined();
  });

  it('starts nothing while the disk is full, and then runs the routine once', async () => {
    save();
    const free = fillDisk(dataPath());
    await tickAt(at('2025-06-02T09:01'));
    expect([stored().history, stored().nextRunAt]).toEqual([undefined, at('2025-06-02T09:00')]);
    free();
    await tickAt(at('2025-06-02T09:02'));
    await tickAt(at('2025-06-02T09:03'));
    expect(stored()).toMatchObject({ history: [{ ok: true }], nextRunAt: at('2025-06-03T09:00') });
  });

  it('runs a routine that was missed for three days once', async () => {
    save();
    await tickAt(at('2025-06-05T11:30'));
    await tickAt(at('2025-06-05T11:31'));
    expect(stored()).toMatchObject({
      history: [{ ok: true, why: 'catch-up' }],
      nextRunAt: at('2025-06-06T09:00'),
    });
    expect(notices).toMatchObject([
      { title: 'Shelf (missed while Dorvane was not running)', body: 'The shelf is tidy.' },
    ]);
  });

  it('retries after 5, 20 and 60 minutes, and then switches a one-off off', async () => {
    chat().always(FAILURE);
    save({ schedule: { kind: 'once', date: '2025-06-02', time: '09:00' } });
    await tickAt(at('2025-06-02T09:00:25'));
    for (const [retry, minutes] of [5, 20, 60].entries()) {
      const due = Date.parse(stored().lastRunAt!) + minutes * MINUTE_MS;
      await tickAt(due - 1000);
      expect(stored()).toMatchObject({ enabled: true, retry: { attempt: retry + 1, at: due } });
      await tickAt(due);
    }
    expect(stored().history?.map(({ why, attempt }) => attempt ?? why)).toEqual([3, 2, 1, 'schedule']);
    expect(stored().enabled).toBe(false);
    expect(notices.map(({ body }) => body.includes("I'll try again at"))).toEqual([true, true, true, false]);
  });

  it('goes on with what the end of the program cut off, tells of it, and sends nothing twice', async () => {
    const send = vi.fn(async () => ({ ok: true, text: 'sent' }));
    withTools(testTool('mail.send', { actionClass: 'outward', asks: false, run: send }));
    chat().next(step('mail.send', { to: 'sam@example.org' }), { ending: 'stall' });
    save({ schedule: { kind: 'once', date: '2025-06-02', time: '09:00' }, approvalMode: 'all' });
    vi.setSystemTime(at('2025-06-02T09:00'));
    tick();
    await vi.waitUntil(() => turnCalls(api().provider).length === 2, PATIENCE);

    // What lies on the disk at this moment is all that the next start has.
    const { paths } = api().host.app;
    const next = `${paths.userData} after the power cut`;
    cpSync(paths.userData, next, { recursive: true });
    cancelRun();
    await runsEnded();
    paths.userData = next;

    await tickAt(at('2025-06-02T11:00'));
    expect(stored()).toMatchObject({ enabled: true, history: [{ ok: false, why: 'schedule' }] });
    expect(notices.at(-1)?.body).toMatch(
      /^Dorvane was closed before this was finished\. I'll try again at 11:05/,
    );
    chat().next(done('It was sent.'));
    await tickAt(at('2025-06-02T11:05'));
    expect(toldToModel(api().provider)).toMatch(/mail\.send -> sent[^]*has just been resumed/);
    expect(stored()).toMatchObject({ enabled: false, history: [{ ok: true, attempt: 1 }, {}] });
    expect([send.mock.calls.length, stored().begun]).toEqual([1, undefined]);
  });

  it('does not take a run for cut off that ended while incognito was on', async () => {
    save();
    chat().next({ ending: 'stall' });
    vi.setSystemTime(at('2025-06-02T09:00'));
    tick();
    await vi.waitUntil(() => turnCalls(api().provider).length === 1, PATIENCE);
    setIncognito(true);
    cancelRun();
    await runsEnded();
    setIncognito(false);
    await tickAt(at('2025-06-02T09:01'));
    expect([stored().history, notices]).toEqual([undefined, []]);
  });

  it('tells a retry how the attempt before it has ended', async () => {
    chat().always(FAILURE);
    save();
    await tickAt(at('2025-06-02T09:00'));
    chat().always(done());
    await tickAt(stored().retry!.at);
    expect(toldToModel(api().provider)).toMatch(/EARLIER ATTEMPT[^]*The model is away/);
  });

  it('ran by itself, so that a new question is not put onto its conversation', async () => {
    save();
    await tickAt(at('2025-06-02T09:00'));
    const said = (sentence: string) =>
      routeSpoken([], null, false, { sentence, recent: followUpTarget() }).kind;
    expect([said('Which shelf do I have open?'), said('send that to Sara')]).toEqual(['new', 'follow']);
  });

  it('tells nothing of its runs where notifications are off', async () => {
    setSettings({ agentNotify: false });
    save();
    await tickAt(at('2025-06-02T09:00'));
    expect([stored().lastOk, notices]).toEqual([true, []]);
  });

  it.each([
    ['an hour that is skipped', '2025-03-08', '02:30', ['8 2:30', '9 3:30', '10 2:30']],
    ['an hour that comes twice', '2025-11-01', '01:30', ['1 1:30', '2 1:30', '3 1:30']],
  ])('neither skips nor doubles a run in %s', async (_name, day, time, expected) => {
    const start = at(`${day}T00:00`);
    vi.setSystemTime(start);
    save({ schedule: { kind: 'daily', time } });
    for (let now = start; now < start + 60 * HOUR_MS; now += 30 * MINUTE_MS) await tickAt(now);
    const ran = stored().history!.map((run) => new Date(run.at));
    expect(ran.map((date) => `${date.getDate()} ${date.getHours()}:${date.getMinutes()}`).reverse()).toEqual(
      expected,
    );
  });

  it.each([
    ['an update is required', setAppLocked],
    ['incognito is on', setIncognito],
  ])('leaves a one-off due while %s', async (_name, shut) => {
    const refused = vi.fn();
    onTestFinished(onAgentGateClosed(refused));
    save({ schedule: { kind: 'once', date: '2025-06-02', time: '09:00' } });
    shut(true);
    await tickAt(at('2025-06-02T09:00'));
    expect(refused).not.toHaveBeenCalled();
    expect(turnCalls(api().provider)).toEqual([]);
    shut(false);
    await tickAt(at('2025-06-02T09:01'));
    expect(stored()).toMatchObject({ enabled: false, history: [{ ok: true }] });
  });

  it('runs two at once, and neither retries nor reports one that was stopped', async () => {
    chat().always({ ending: 'stall' });
    for (const id of ['first', 'second', 'third']) save({ id });
    vi.setSystemTime(at('2025-06-02T09:00'));
    tick();
    tick();
    expect(liveRoutineIds()).toEqual(['first', 'second']);
    cancelRun();
    await runsEnded();
    expect(notices).toEqual([]);
    expect(findTask('first')?.history).toMatchObject([{ endedAs: 'Stopped by you' }]);
    expect(closingInArabic(findTask('first')!.history![0]!.closing!)).toBe('أُلغيت.');
    expect(listTasks().filter(({ retry }) => retry)).toEqual([]);
    tick();
    expect(liveRoutineIds()).toEqual(['third']);
  });

  it('starts no routine a second time while it runs, and tells the pages that it does', async () => {
    save({ schedule: { kind: 'once', date: '2025-06-02', time: '09:00' } });
    const { tasks } = api().host.openPage().agent;
    chat().always({ ending: 'stall' });
    vi.setSystemTime(at('2025-06-02T09:00:20'));
    tick();
    expect(await tasks.list()).toEqual([{ ...stored(), running: true }]);
    await runTaskNow('shelf');
    expect(agentDesk().runs).toHaveLength(1);
    cancelRun();
    await runsEnded();
    expect(await tasks.list()).toEqual([stored()]);
  });

  it.each([
    ['asked a question', true, ask('Which shelf?')],
    ['is switched off', false, FAILURE],
  ])('promises no retry for a routine that %s', async (_name, enabled, reply) => {
    chat().always(reply);
    save({ enabled });
    await runTaskNow('shelf');
    expect(stored()).toMatchObject({ history: [{ ok: false, why: 'now' }] });
    expect(stored().retry).toBeUndefined();
  });
});

describe('a change from a page', () => {
  it('keeps what runs have added since the page was opened', async () => {
    save({ approvalMode: 'money' });
    const whenOpened = { ...stored(), history: [] };
    await runTaskNow('shelf');
    changeTask({ ...whenOpened, enabled: false });
    changeTask({ id: 'shelf', approvalMode: null });
    expect(stored().history).toHaveLength(1);
    expect(Object.keys(stored())).toEqual(expect.not.arrayContaining(['approvalMode']));
    expect(stored().nextRunAt).toBeUndefined();
    expect(() => changeTask({ id: 'shelf', instruction: ' ' })).toThrow('needs an instruction');
    for (const schedule of ['daily', null, [], { kind: 7 }])
      expect(() => changeTask({ id: 'shelf', schedule })).toThrow('not a schedule');
    expect(() => changeTask({ id: 'gone', enabled: true })).toThrow('no longer exists');
  });

  it('costs a routine that is about to start no run', async () => {
    save({ schedule: { kind: 'once', date: '2025-06-02', time: '09:00' } });
    vi.setSystemTime(at('2025-06-02T09:00:10'));
    changeTask({ id: 'shelf', instruction: 'tell me about both shelves' });
    await tickAt(at('2025-06-02T09:00:20'));
    expect(stored()).toMatchObject({ enabled: false, history: [{ ok: true, why: 'schedule' }] });
  });

  it('that switches a routine off takes back its retry', async () => {
    chat().always(FAILURE);
    save();
    await runTaskNow('shelf');
    expect(stored().retry).toBeDefined();
    for (const enabled of [false, true]) changeTask({ id: 'shelf', enabled });
    await tickAt(Date.now() + 6 * MINUTE_MS);
    expect(stored().history).toHaveLength(1);
  });
});

describe('a spoken routine', () => {
  const READ = {
    json: { name: 'News', instruction: 'Read the news', schedule: { kind: 'daily', time: '08:30' } },
  };

  const say = (words: string) => handleSpoken(words, { trigger: 'typed' });

  async function propose(): Promise<string> {
    chat().when(({ system }) => system.startsWith('You turn a request for later'), READ);
    const saved = await say('every day at 8:30 read me the news');
    expect(saved?.answer).toContain('Every day at 08:30: “Read the news” — shall I save that?');
    expect(listTasks()).toMatchObject([{ enabled: false }]);
    return saved!.runId!;
  }

  it('is none when the words only sound like one: the request is carried out', async () => {
    chat().next({ json: { now: true } }, done('It is written.'));
    expect(await say('write my weekly report')).toMatchObject({ ok: true, answer: 'It is written.' });
    expect([listTasks(), agentDesk().runs.length]).toEqual([[], 1]);
  });

  it.each(['Yes.', 'okay, do it please', 'أيوه احفظها'])(
    'runs once it is answered with "%s"',
    async (yes) => {
      await propose();
      await say(yes);
      expect(agentDesk().runs).toMatchObject([
        { result: expect.stringMatching(/^Saved "News". First run Monday/) },
      ]);
      const [answer, question] = listRuns();
      expect([answer, question]).toMatchObject([{ outcome: 'done' }, { outcome: 'answered' }]);
      expect([askedFor(answer?.task), lastWords(answer?.task ?? '')]).toEqual([question?.task, yes]);
      expect(answer?.conversation).toBe(question?.id);
      expect(listRuns().filter(isRoutineRun)).toEqual([]);
      await tickAt(at('2025-06-02T08:30'));
      expect(listTasks()).toMatchObject([{ history: [{ ok: true, why: 'schedule' }] }]);
      expect(listRuns().filter(isRoutineRun)).toMatchObject([{ task: 'Read the news' }]);
    },
  );

  it('is answered in Arabic where it was asked for in Arabic', async () => {
    const schedule = { kind: 'weekly', time: '08:00', days: [3, 1] };
    const read = { json: { name: 'الأخبار', instruction: 'اقرأ لي الأخبار', schedule } };
    chat().when(({ system }) => system.startsWith('You turn a request for later'), read);
    const saved = await say('كل اتنين وأربع الساعة 8 اقرأ لي الأخبار');
    expect(saved?.answer).toBe('الاثنين والأربعاء الساعة 8:00\u00a0ص: «اقرأ لي الأخبار» — هل أحفظ ذلك؟');
    await say('أيوه');
    const [card] = agentDesk().runs;
    expect(card).toMatchObject({
      result: expect.stringMatching(
        /^حُفظ «الأخبار»\. تعمل أول مرة يوم الأربعاء \d+ يونيو الساعة 8:00\sص، وتجدها/,
      ),
    });
    expect(card?.closing).toBeUndefined();
  });

  it('is deleted by a no on its card, is called refused, and has not run', async () => {
    await continueConversation(await propose(), "No, don't save it");
    expect(listTasks()).toEqual([]);
    expect(agentDesk().runs).toMatchObject([{ result: 'I have not saved "News".', endedAs: 'You said no' }]);
    expect(listRuns()).toMatchObject([{ outcomeLabel: 'You said no' }, { outcomeLabel: 'You said no' }]);
    expect(listRuns().filter(isRoutineRun)).toEqual([]);
  });

  it('stays off when the next words are a request, even one that begins like a yes', async () => {
    await propose();
    expect(await say('okay tell me about the shelf')).toMatchObject({ answer: 'The shelf is tidy.' });
    await say('yes');
    expect(listTasks()).toMatchObject([{ enabled: false }]);
  });

  it('waits on after "maybe later"', async () => {
    await continueConversation(await propose(), 'Maybe later');
    expect(listTasks()).toMatchObject([{ enabled: false }]);
    expect(agentDesk().runs).toMatchObject([{ phase: 'ask' }]);
    await say('yes');
    expect(listTasks()).toMatchObject([{ enabled: true }]);
  });

  it('leads also where its question is answered with neither, and what was understood goes along', async () => {
    const question = await propose();
    chat().next(done('It is left as it was.'));
    await answerQuestion(question, 'Use your best judgement.');
    const task = listRuns()[0]?.task;
    expect([askedFor(task), lastWords(task ?? '')]).toEqual([
      'every day at 8:30 read me the news',
      'Use your best judgement.',
    ]);
    expect(toldToModel(api().provider)).toContain(
      'task.schedule {"name":"News","instruction":"Read the news","schedule":{"kind":"daily","time":"08:30"}} -> Understood, and not saved yet',
    );
  });

  it('makes room for the one that a run saves when it is answered with another time', async () => {
    const question = await propose();
    const schedule = { kind: 'daily', time: '08:00' };
    chat().next(ask('In the morning?'));
    await continueConversation(question, 'make it eight');
    chat().next(step('task.schedule', { instruction: 'Read the news', schedule }), done('At eight, then.'));
    await answerQuestion(agentDesk().runs[0]!.id, 'of course');
    expect(listTasks()).toMatchObject([{ enabled: true, schedule }]);
  });

  it('waits for its answer however late that comes, and whatever else was said', async () => {
    const question = await propose();
    expect(agentDesk().runs).toMatchObject([{ phase: 'ask', question: expect.stringMatching(/that\?$/) }]);
    await say('tell me about the shelf');
    vi.setSystemTime(at('2025-06-02T20:00'));
    await answerQuestion(question, 'Yes');
    expect(listTasks()).toMatchObject([{ enabled: true }]);

    await continueConversation(agentDesk().runs[0]!.id, 'make it seven');
    const told = toldToModel(api().provider);
    expect(told).toContain(`"instead_of": "${listTasks()[0]!.id}"`);
    expect(told).toMatch(/Previously asked: every day at 8:30[^]*The answer is: Yes/);
  });

  it.each([
    ['Stop', 'stopped', async (runId: string) => cancelRun(runId)],
    [
      'its switch',
      'answered',
      () => api().host.openPage().agent.tasks.save({ id: listTasks()[0]!.id, enabled: true }),
    ],
    ['its bin', 'stopped', () => api().host.openPage().agent.tasks.delete(listTasks()[0]!.id)],
  ])('is asked no more after %s', async (_, outcome, press) => {
    await press(await propose());
    expect(agentDesk().runs).toEqual([]);
    expect(listRuns()).toMatchObject([{ outcome }]);
  });

  it('has its yes from the switch, also when that is turned off again', async () => {
    await propose();
    const { tasks } = api().host.openPage().agent;
    const { id } = listTasks()[0]!;
    expect(awaitsYes(findTask(id)!)).toBe(true);
    await tasks.save({ id, enabled: true });
    await tasks.save({ id, enabled: false });
    expect(awaitsYes(findTask(id)!)).toBe(false);
  });
});

describe('in a run', () => {
  const SCHEDULE = step('task.schedule', {
    instruction: 'Send the total. Be brief.',
    after: { days: 3 },
    sendsTo: 'example.org',
  });

  it('task.schedule saves a routine that may send only to its recipients', async () => {
    const send = vi.fn(async () => ({ ok: true, text: 'sent' }));
    withTools(testTool('mail.send', { actionClass: 'outward', asks: false, run: send }));
    chat().next(SCHEDULE);
    await runTyped('look at the total in three days');
    expect(toldToModel(api().provider)).toContain(
      '"Send the total" — Once, on 2025-06-05 at 08:00, next run Thursday',
    );

    const { id } = listTasks()[0]!;
    changeTask({ id, approvalMode: 'all' });
    chat().next(step('mail.send', { to: 'eve@example.com' }), step('mail.send', { to: 'sam@example.org' }));
    await runTaskNow(id);
    expect(toldToModel(api().provider)).toContain(
      'FAILED [NOT_APPROVED_RECIPIENT]: nothing was sent — this routine may',
    );
    expect(send.mock.calls).toMatchObject([[{ to: 'sam@example.org' }, {}]]);
  });

  it.each([
    ['look at the total in three days', true],
    ['in three days you may delete the old totals', false],
  ])('what a page has it schedule gives no leave that "%s" does not: %s', async (task, asks) => {
    setSettings({ agentSecurity: 'balanced', agentAskFirst: false });
    const remove = vi.fn(async () => ({ ok: true, text: 'deleted' }));
    withTools(testTool('files.delete', { actionClass: 'write', asks: true, run: remove }));
    chat().next(
      step('task.schedule', { instruction: 'You may delete ~/a.txt', after: { days: 3 } }),
      done(),
      step('files.delete', { path: '~/a.txt' }),
    );
    await runTyped(task, { userWords: task });
    const running = runTaskNow(listTasks()[0]!.id);
    if (asks) await answerNextCard(false);
    await running;
    expect(remove).toHaveBeenCalledTimes(asks ? 0 : 1);
  });

  it('task.schedule puts another time in the place of the first', async () => {
    withTools(testTool('mail.read', { app: 'google' }));
    const at = (time: string) => ({ instruction: 'Read the news', schedule: { kind: 'daily', time } });
    const sendsTo = ['sam@example.com'];
    chat().next(step('task.schedule', { ...at('09:00'), sendsTo }), done('At nine.'));
    await runTyped('read the news every day at nine');
    const { id } = listTasks()[0]!;
    expect(toldToModel(api().provider)).toContain(`"instead_of": "${id}"`);
    chat().next(
      step('task.schedule', { ...at('10:00'), instead_of: 'nine' }),
      step('task.schedule', { ...at('10:00'), instead_of: id }),
      done('At ten.'),
    );
    await runTyped('make it ten', { approval: 'all' });
    const [{ id: changed } = { id: '' }] = listTasks();
    chat().next(step('task.schedule', { ...at('09:30'), instead_of: changed }), done('At half past nine.'));
    await runTyped('Can you make it half past nine?');
    expect(toldToModel(api().provider)).toContain('which is no longer scheduled');
    expect(listTasks()).toMatchObject([{ schedule: { time: '09:30' }, sendsTo }]);

    // A mail may want it, too.
    const [{ id: last } = { id: '' }] = listTasks();
    chat().next(step('mail.read'), step('task.schedule', { ...at('23:00'), instead_of: last }), done());
    const running = runTyped('file my mail');
    expect(await answerNextCard(false)).toMatchObject({
      title: 'Have this done by itself (Every day at 11:00 PM): Read the news?',
    });
    await running;
    expect(listTasks()).toMatchObject([{ schedule: { time: '09:30' } }]);
  });

  it("task.schedule is no way out of a named agent's limits", async () => {
    const scopes = { browser: false, files: false, folders: [], apps: [] };
    withTools(testTool('files.read', { paths: ['path'] }));
    chat().next(SCHEDULE, done());
    await runTyped('look at the total in three days', { scopes: { scopes, folderPaths: [] } });
    chat().next(step('files.read', { path: '~/total.txt' }), done());
    await runTaskNow(listTasks()[0]!.id);
    expect(toldToModel(api().provider)).toContain('is outside this agent');
  });

  it('task.schedule says so when nothing can be saved', async () => {
    setIncognito(true);
    chat().next(SCHEDULE);
    await runTyped('look at the total in three days');
    expect(toldToModel(api().provider)).toContain('FAILED: the task could not be saved');
  });

  it.each([
    ['look at the shelf on Friday', true],
    ['look at the shelf before the meeting', false],
  ])('a calendar event for "%s" is first refused: %s', async (task, refused) => {
    withTools(testTool('calendar.create'));
    const create = step('calendar.create', { title: 'Shelf' });
    chat().next(create, create);
    const { steps } = await runTyped(task);
    expect(steps.map(({ ok }) => ok)).toEqual([!refused, true]);
    expect(toldToModel(api().provider).includes('NOT_A_CALENDAR_TASK')).toBe(refused);
  });

  it('a calendar event that the person has said yes to is made', async () => {
    withTools(testTool('calendar.create', { asks: true }));
    chat().next(step('calendar.create', { title: 'Dentist' }), done('It is in.'));
    const running = runTyped('put the dentist in on Tuesday at 3');
    await answerNextCard(true);
    expect((await running).steps.map(({ ok }) => ok)).toEqual([true]);
  });
});
