// Jobs through the real run loop, with a scripted model.
import fs from 'node:fs';
import path from 'node:path';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { putFile } from '../../../../../test/support/agent/files.ts';
import { ask, done, step, toldToModel, turnCalls } from '../../../../../test/support/agent/replies.ts';
import {
  answerNextCard,
  nextCard,
  PATIENCE,
  runOnDesk,
  runTyped,
  useAgent,
} from '../../../../../test/support/agent/use-agent.ts';
import { planOf, useJobHost } from '../../../../../test/support/agent/jobs.ts';
import { playServices } from '../../../../../test/support/connections/play-services.ts';
import { agreeAtGoogle, installGoogle } from '../../../../../test/support/connections/use-google.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { testTool, toolContext, withTools } from '../../../../../test/support/agent/tools.ts';
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { cleanScopes } from '../../../../shared/agent/safety/scopes.ts';
import type { JobStatus } from '../../../../shared/jobs/views.ts';
import { HANDOFF_LINE } from '../../../../shared/jobs/wait-estimate.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { browserEvents } from '../../../abilities/browser/bridge/helpers-present.ts';
import { reportActivity } from '../../../abilities/coding/tools/terminal.ts';
import { integrationStatus } from '../../../abilities/connections/status/status.ts';
import { runLearning } from '../../../agent/loop/links.ts';
import { answerConfirm, cancelRun } from '../../../agent/runs/desk/confirmations.ts';
import { agentDesk } from '../../../agent/runs/desk/desk.ts';
import { messageRun } from '../../../agent/runs/desk/messages.ts';
import { answerQuestion } from '../../../agent/runs/routing/conversation.ts';
import { handleSpoken } from '../../../agent/runs/routing/handle-spoken.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { findTool } from '../../../agent/tools/registry.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { applySettingsChange } from '../../../core/store/settings-effects.ts';
import { registerRoutines } from '../../routines/register.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import type { JobPlan } from '../planning/plan.ts';
import type { JobRecord } from '../record/model.ts';
import { alreadyDone } from '../record/actions.ts';
import { type PhoneNotice, phoneNotices } from '../slots.ts';
import { intercept } from './intercept.ts';
import { JobHost } from './job-host.ts';
import { answerToAll, jobAskedFor } from './phrases.ts';
import { jobFolders } from './stores.ts';

const api = useAgent();
const host = useJobHost();

const chat = () => api().provider.chat;
const jobIs = (status: JobStatus) =>
  vi.waitUntil(
    () =>
      host()
        .views()
        .find((job) => job.status === status),
    PATIENCE,
  );

function begin(plan: JobPlan) {
  const record = host().engine.create('Sort it out', plan, { bounds: {} });
  host().engine.schedule(record.job.id);
  return record;
}

const TYPED = { trigger: 'typed' } as const;
const say = (words: string) => handleSpoken(words, TYPED);

function withMail(name = 'mail.send'): unknown[] {
  const sent: unknown[] = [];
  withTools(
    testTool(name, {
      actionClass: 'outward',
      asks: true,
      run: async ({ to }) => ({ ok: true, text: `${sent.push(to)}` }),
    }),
  );
  return sent;
}

const mailTo = (to: string, tool = 'mail.send') =>
  step(tool, { action: 'send', to, text: 'The figures for May.' });

test('a spoken job is planned, pauses on its budget, and goes on at "keep going"', async () => {
  const phoned: PhoneNotice[] = [];
  onTestFinished(phoneNotices.fill((notice) => phoned.push(notice)));
  const sent = withMail();
  chat().when(({ system }) => system.startsWith('You plan a long job'), {
    json: planOf([{ title: 'Tell Sam' }], { externalActions: 0 }),
  });
  chat().next(mailTo('sam'), ask('May I go on?'), mailTo('sam'), done());

  expect(await say('Please start a job to sort it out')).toBeUndefined();
  const paused = await jobIs('paused');
  expect([paused.sentence, fillPlaceholders(paused.statusLine)]).toEqual([
    'sort it out',
    expect.stringContaining('used its 0 sends'),
  ]);
  expect(toldToModel(api().provider)).toContain('This job has used its allowance');
  await answerQuestion((await runOnDesk(({ question }) => question)).id, 'Yes, go on');

  expect(await say('Okay, keep going.')).toBeUndefined();
  await nextCard();
  await say('Yes, send them!');
  await jobIs('proved');
  expect(sent).toEqual(['sam']);
  expect(toldToModel(api().provider)).toContain('They said: Yes, go on');
  expect(listRuns().map(({ outcomeLabel }) => outcomeLabel)).toEqual(['Done', 'Answered']);
  expect(phoned.map(({ kind, voiceNote }) => `${kind} ${voiceNote}`)).toEqual([
    'attention false',
    'attention false',
    'finished true',
  ]);
  expect(api().host.notifications.shown.map(({ body }) => body)).toContainEqual(
    expect.stringMatching(/\? — review$/),
  );
});

test('takes no night for working time', async () => {
  withMail();
  chat().next(mailTo('sam'), done());
  const { job } = begin(planOf([{ title: 'Tell Sam' }]));
  const card = await nextCard();
  const clock = Date.now;
  const aNightLater = vi.spyOn(Date, 'now').mockImplementation(() => clock() + 8 * HOUR_MS);
  onTestFinished(() => aNightLater.mockRestore());
  answerConfirm(card.id, true);
  await jobIs('proved');
  expect(job.spent.workingMs).toBeLessThan(MINUTE_MS);
});

test('without a plan the sentence is one milestone, and a wait that cannot fire says why', async () => {
  const { jobs } = api().host.openPage();
  chat().next('no idea', done());
  expect(await jobs.create('  ')).toBeNull();
  expect((await jobs.create('Look around'))?.milestones).toMatchObject([{ title: 'Look around' }]);
  const { job } = begin(planOf([{ waitFor: { kind: 'email-reply', thread: 'Rent' } }]));
  expect(fillPlaceholders((await jobs.get(job.id))!.statusLine)).toMatch(
    /^Waiting on a reply on "Rent"\. No mail integration/,
  );
});

test('the notification watch follows its setting at once', async () => {
  const { jobs } = api().host.openPage();
  for (const watchNotifications of [true, false]) {
    applySettingsChange({ watchNotifications });
    expect(await jobs.watchState()).toMatchObject({ enabled: watchNotifications });
  }
});

test('an answer by mail wakes the job that waits for it, and an automatic one does not', async () => {
  await installGoogle(api());
  await agreeAtGoogle('scope=gmail');
  await integrationStatus();
  const mail = 'gmail.googleapis.com/gmail/v1/users/me/messages';
  const from = (address: string, more: object[]) => ({
    payload: { headers: [{ name: 'From', value: `Sara <${address}>` }, ...more] },
  });
  const answers = { name: 'In-Reply-To', value: '<1@home.test>' };
  const found = ['new', 'away'];
  const gmail = await playServices({
    [`GET ${mail}`]: () => ({ messages: found.map((id) => ({ id })) }),
    [`GET ${mail}/new`]: from('shop@x.test', []),
    [`GET ${mail}/away`]: from('sara@x.test', [answers, { name: 'Auto-Submitted', value: 'auto-replied' }]),
    [`GET ${mail}/answer`]: from('sara@x.test', [answers]),
  });
  chat().next(done('Sara agreed.'));
  const wait = { kind: 'email-reply', thread: 'Re: "Rent"', from: 'Sara <sara@x.test>' } as const;
  const { job } = begin(planOf([{ waitFor: wait }]));
  await host().hub.tick();
  const { searchParams } = new URL(gmail.requests[0]!.url, gmail.origin);
  expect(searchParams.get('q')).toMatch(/^subject:"Rent" from:"sara@x.test" -from:me after:\d{10}$/);
  expect(host().views()[0]).toMatchObject({
    status: 'waiting',
    statusLine: expect.not.stringContaining('No mail'),
  });

  // After a restart it still looks back to when the wait began.
  const [watch] = host().hub.list();
  const restarted = new JobHost(dataPath('jobs'));
  await restarted.restore();
  expect(restarted.hub.list().map(({ trigger }) => trigger)).toEqual([
    { ...wait, baseline: expect.any(String) },
  ]);
  restarted.hub.remove(watch!.owner);

  found.push('answer');
  watch!.checkedAt = 0;
  await host().hub.tick();
  await jobIs('proved');
  expect(toldToModel(api().provider)).toContain('sara@x.test answered');
  expect(
    host()
      .views()
      .map(({ id }) => id),
  ).toEqual([job.id]);
});

// Only the second tool's card has a preview of the message; the first one's reads the same for every step.
test.each(['mail.send', 'outlook.mail'])(
  '%s cannot repeat a send, but may send the same to someone else',
  async (tool) => {
    const sent = withMail(tool);
    chat().next(mailTo('sam', tool), done(), mailTo('sam', tool), mailTo('ann', tool), done());
    const { questions } = begin(planOf([{}, { dependsOn: [1] }]));
    await answerNextCard(true);
    await vi.waitUntil(() => questions.length === 2, PATIENCE);
    messageRun((await runOnDesk(({ confirm }) => confirm)).id, 'Go ahead.');
    await jobIs('proved');
    expect(sent).toEqual(['sam', 'ann']);
    expect(toldToModel(api().provider)).toContain('It must not be done twice.');
  },
);

test("a job's sentence is offered for learning once, and what its runs found is told once", async () => {
  const offered: boolean[] = [];
  onTestFinished(runLearning.fill(({ tells }) => offered.push(tells)));
  withTools(testTool('shelf.read'));
  const told = { learn: true };
  chat().next(step('shelf.read'), done('It is tidy.', told), step('shelf.read'), done('Tidy.', told));
  begin(planOf([{}, { dependsOn: [1] }]));
  await jobIs('proved');
  expect(offered).toEqual([false, true]);
  expect(toldToModel(api().provider).match(/It is tidy/g)).toHaveLength(1);
});

test('a milestone is proved once all that can be proved of it is', async () => {
  const file = { name: 'report.pdf', path: putFile('report.pdf'), bytes: 7 };
  withTools(testTool('shelf.put', { run: async () => ({ ok: true, text: 'ok', file }) }));
  chat().next(step('shelf.put'), done('The report is saved.'));
  begin(planOf([{ criteria: ['the report is saved as a file', 'the figures are easy to read'] }]));
  await jobIs('proved');
});

test("the card's Stop during a question about a lost approval confirms nothing", async () => {
  withMail();
  const confirm = { title: 'Tell Sam', detail: 'The figures.' };
  const { job, log } = host().engine.create('Sort it out', planOf([{}]), { bounds: {} });
  log.push({
    kind: 'external',
    at: 1,
    milestoneId: 'm1',
    key: 'old',
    state: 'approved',
    title: 'Tell Sam the figures',
    ref: '',
  });
  chat().next(step('mail.send', {}, { confirm }));
  host().engine.schedule(job.id);
  expect((await jobIs('needs-you')).questions[0]?.text).toContain('Earlier I was about to');
  cancelRun();
  expect((await jobIs('paused')).questions).toEqual([]);
  expect(alreadyDone(log)).toMatchObject([{ state: 'approved' }]);
});

test('a job begun in incognito stays private when it goes on later', async () => {
  setIncognito(true);
  const { job } = host().engine.create('Sort it out', planOf([{}]), { bounds: {} });
  setIncognito(false);
  chat().next(done());
  host().engine.schedule(job.id);
  await jobIs('proved');
  expect([listRuns(), fs.existsSync(host().engine.folder(job.id))]).toEqual([[], false]);
});

describe('a hand-off', () => {
  const then = `${'Look at it closely. '.repeat(20)}A false alarm is nothing to tell.`;
  const handOff = (wait: object) => step('job.handoff', { what: 'the render', wait, then });

  test('wakes on a real write, and the next one shows how long that took', async () => {
    vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
    const file = path.join(api().host.app.paths.home, 'final.mp4');
    fs.writeFileSync(file, 'old');
    const wait = { kind: 'file', path: file, change: true };
    chat().next(handOff(wait), done(), handOff(wait));
    expect(await runTyped('render the film')).toMatchObject({ outcome: 'handed-off', result: HANDOFF_LINE });
    await host().hub.tick();
    expect(host().views()).toMatchObject([{ status: 'waiting', budget: { externalActions: 3 } }]);
    const { text } = await reportActivity({}, toolContext());
    expect(text).toMatch(/^RUNNING NOW, STARTED BY DORVANE \(1\)\n- "render the film": Waiting on /);

    vi.setSystemTime(Date.now() + 10 * MINUTE_MS);
    fs.appendFileSync(file, ' and new');
    await jobIs('proved');
    expect(toldToModel(api().provider)).toContain(`WOKE BECAUSE: ${file} was written`);
    expect(toldToModel(api().provider)).toContain('A false alarm is nothing to tell.');

    const follows = { task: 'render the film', result: HANDOFF_LINE };
    const { id } = await runTyped('in blue, please', { follows });
    expect(host().views()[0]?.sentence).toBe('render the film\nin blue, please');
    const { eta } = agentDesk().runs.find((run) => run.id === id)!.handoff!.wait;
    expect([Math.round(eta!.highMs / MINUTE_MS), host().views()[0]?.wait?.eta]).toEqual([10, eta]);
  });

  test('wakes on a change of a page, which is fetched every five minutes', async () => {
    vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
    const page = { text: 'Building', fetches: 0 };
    const server = await serveOnLoopback((_request, response) =>
      response.end(`<script>${++page.fetches}</script><p>${page.text}</p>`),
    );
    onTestFinished(() => server.close());
    async function after(minutes: number) {
      vi.setSystemTime(Date.now() + minutes * MINUTE_MS);
      await host().hub.tick();
      return [page.fetches, host().views()[0]?.status];
    }
    chat().next(handOff({ kind: 'page', url: server.origin }), done());
    await runTyped('build the site');
    await vi.waitUntil(() => 'baseline' in host().hub.list()[0]!.trigger, PATIENCE);
    expect(await after(5)).toEqual([2, 'waiting']);
    page.text = 'Built';
    expect([await after(4), turnCalls(api().provider).length]).toEqual([[2, 'waiting'], 1]);
    expect(await after(1)).toEqual([3, 'working']);
    await jobIs('proved');

    chat().next(done());
    begin(planOf([{ waitFor: { kind: 'page', url: server.origin, match: 'live' } }]));
    browserEvents.emit('page-changed', { url: `${server.origin}/status`, title: 'Live now' });
    expect(host().hub.list()).toEqual([]);
  });

  test("keeps the run's limits, also on disk, but not its approval of everything", async () => {
    onTestFinished(registerRoutines());
    setSettings({ agentAskFirst: true });
    withTools(testTool('slack.post', { app: 'slack' }));
    const sent = withMail();
    const bounds = {
      sendsTo: ['example.org'],
      scopes: { scopes: cleanScopes({ files: true }), folderPaths: [] },
    };
    chat().next(handOff({ kind: 'file', path: path.join(api().host.app.paths.home, 'final.mp4') }));
    await runTyped('render the film', { ...bounds, approval: 'all', userWords: 'render the film' });
    const [{ job }] = host().engine.list() as [JobRecord];
    expect(jobFolders(host().root).load(job.id)?.job.bounds).toEqual(bounds);

    chat().next(mailTo('eve@example.com'), mailTo('sam@example.org'), step('slack.post', {}), done());
    host().engine.wake(host().hub.list()[0]!.owner, 'it was written');
    await answerNextCard(true);
    await answerNextCard(true);
    await vi.waitUntil(() => turnCalls(api().provider).length >= 5, PATIENCE);
    expect(sent).toEqual(['sam@example.org']);
    expect(toldToModel(api().provider)).toMatch(/NOT_APPROVED_RECIPIENT[^]*may not use slack/);
  });

  test("is refused in a milestone's own run", async () => {
    chat().next(handOff({ kind: 'time', at: 1 }), ask('What now?'));
    begin(planOf([{}]));
    await jobIs('needs-you');
    expect(toldToModel(api().provider)).toContain('this run is already part of a background job');
  });

  test.each([
    [{ kind: 'answer', questionId: 'q1' }, 'a run cannot hand off on an "answer" wait'],
    [{ kind: 'notification', app: 'Blender' }, 'not handed off — Turn on "Watch Windows notifications"'],
    [{ kind: 'file', path: '~/.ssh/id_rsa' }, 'is a key or credential store'],
    ['soon', 'is not one Dorvane can watch'],
    [{ kind: 'time', at: 'tomorrow 9' }, 'is not one Dorvane can watch'],
    [{ kind: 'time', at: 'Friday 5' }, 'is not one Dorvane can watch'],
  ])('is refused for %j', async (wait, why) => {
    const { text } = await findTool('job.handoff')!.run({ what: 'it', then: 'Look', wait }, toolContext());
    expect([text, host().views()]).toEqual([expect.stringContaining(why), []]);
  });
});

test('words that could mean several jobs, or came with the screen, are left to the agent', () => {
  const paused = () =>
    (host().engine.create('Sort it out', planOf([{}]), { bounds: {} }).job.status = 'paused');
  paused();
  expect(intercept(host(), 'keep going', { ...TYPED, screen: { summary: 'a window' } })).toBe(false);
  paused();
  expect(intercept(host(), 'keep going', TYPED)).toBe(false);
  expect(
    ['make a long job: research\nflights', 'start a job', 'start a job tomorrow'].map(jobAskedFor),
  ).toEqual(['research\nflights', '', '']);
  expect(jobAskedFor('ابدأ مهمة لمتابعة المنافسين')).toBe('لمتابعة المنافسين');
  const said = [
    "No, don't send them.",
    "Don't send it",
    'ما تبعتهاش',
    'ابعتهم كلهم',
    'send it',
    'send them to Sam',
  ];
  expect(said.map((words) => answerToAll(words, 2))).toEqual(['no', 'no', 'no', 'yes', null, null]);
  expect(answerToAll('send it', 1)).toBe('yes');
});
