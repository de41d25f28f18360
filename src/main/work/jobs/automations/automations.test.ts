import { randomUUID } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { describe, expect, test, vi } from 'vitest';
import { done, step } from '../../../../../test/support/agent/replies.ts';
import { answerNextCard, PATIENCE, runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { useJobHost } from '../../../../../test/support/agent/jobs.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { DAY_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { agentDesk } from '../../../agent/runs/desk/desk.ts';
import { listTasks } from '../../../agent/store/routines.ts';
import { upsertTask } from '../../routines/routine-list.ts';
import { intercept } from '../host/intercept.ts';
import { JobHost } from '../host/job-host.ts';

const api = useAgent();
const host = useJobHost();

const SLACK = { kind: 'notification', app: 'Slack' };
const NOON = new Date(2031, 4, 14, 12).getTime();

const tool = (args: UnknownRecord) => host().automationActions.run(args).text;
const inHome = (name: string) => path.join(api().host.app.paths.home, name);

describe('proposals', () => {
  function repeat(times: number[], delayMs = MINUTE_MS, title = 'Landlord') {
    for (const at of times) {
      host().observe({ kind: 'toast', at, app: 'Mail', title });
      host().observe({ kind: 'run', at: at + delayMs, task: 'draft a new reply to the landlord' });
    }
    return host().automations.views();
  }
  const oneDay = [0, 10, 20, 30].map((minutes) => NOON + minutes * MINUTE_MS);
  const twoDays = [...oneDay.slice(1), NOON + DAY_MS];

  test.each([
    ['on one day', oneDay, MINUTE_MS, 'Landlord'],
    ['too long after', twoDays, 3 * MINUTE_MS, 'Landlord'],
    ['tied by filler words only', twoDays, MINUTE_MS, 'The new message'],
  ])('requests %s propose nothing', (_why, times, delayMs, title) => {
    expect(repeat(times, delayMs, title)).toEqual([]);
  });

  test('a habit is proposed once, can be accepted by voice, and stays dismissed', () => {
    const [proposal] = repeat(twoDays);
    expect(proposal).toMatchObject({ seen: 4, status: 'proposed' });
    expect(fillPlaceholders(proposal!.when)).toBe('a Mail notification mentioning "Landlord" comes in');
    expect(tool({ action: 'pause', id: 'landlord' })).toContain('only a suggestion');
    expect(intercept(host(), 'Yes, turn that on!', { trigger: 'typed' })).toBe(true);
    expect(host().hub.list()).toMatchObject([{ trigger: { kind: 'notification' } }]);
    host().automations.dismiss(proposal!.id);
    expect([repeat(twoDays.map((at) => at + 2 * DAY_MS)), host().hub.list()]).toEqual([[], []]);
  });
});

test('may write without asking only the files that were seen at its set-up, and for that task', () => {
  tool({ when: SLACK, then: 'add the name to my list', writes: ['~/list.txt'] });
  const writes = () => host().automations.all()[0]?.writes;
  expect(writes()).toEqual([inHome('list.txt')]);
  tool({ action: 'update', id: 'list', when: { ...SLACK, match: 'Sam' } });
  expect(writes()).toEqual([inHome('list.txt')]);
  tool({ action: 'update', id: 'list', then: 'delete my old lists' });
  expect(writes()).toEqual([]);
});

/** As if it had been written a minute ago, so that nothing waits for more of it. */
function settle(file: string): void {
  const then = Date.now() / 1000 - 60;
  fs.utimesSync(file, then, then);
}

describe('firing', () => {
  async function jobsAfterQuiet(): Promise<number> {
    await host().hub.tick();
    await host().engine.idle();
    return host().views().length;
  }

  test.each([true, false])(
    'a file (change: %s) starts one job each time, also across a restart',
    async (change) => {
      api().provider.chat.always(done());
      const file = inHome('export.csv');
      function putFile(text: string) {
        fs.writeFileSync(`${file}.part`, text);
        settle(`${file}.part`);
        fs.renameSync(`${file}.part`, file);
      }
      tool({ when: { kind: 'file', path: file, change }, then: 'look at the export' });
      putFile('one');
      await vi.waitUntil(() => host().views().length, PATIENCE);
      expect([await jobsAfterQuiet(), await jobsAfterQuiet()]).toEqual([1, 1]);
      expect(tool({ when: { kind: 'file', path: file, change }, then: 'LOOK at the export' })).toContain(
        'already exists',
      );
      putFile('three');
      expect(await jobsAfterQuiet()).toBe(2);

      const restarted = new JobHost(dataPath('jobs'));
      await restarted.restore();
      await restarted.hub.tick();
      expect(restarted.views()).toHaveLength(2);
      for (const { owner } of restarted.hub.list()) restarted.hub.remove(owner);
    },
  );

  test('its jobs are held to what the run was that made it or turned it on, also after a restart', () => {
    const bounds: RunBounds = { approval: 'every', sendsTo: ['example.org'] };
    host().automationActions.run({ when: SLACK, then: 'look at the channel' }, bounds);
    host().automationActions.run({ action: 'pause', id: 'look' });
    host().automationActions.run({ action: 'resume', id: 'look' }, { mode: 'ask' });
    const held = { ...bounds, mode: 'ask' };
    expect(new JobHost(dataPath('jobs')).automations.all()).toMatchObject([{ bounds: held }]);
    host().onToast({ app: 'Slack', title: 'Sam', body: 'hi' });
    expect(host().engine.list()[0]?.job.bounds).toEqual(held);
  });

  test('nothing starts beside a run, and turning it off from the card stops its job', async () => {
    api().provider.chat.always({ chunks: ['{'], ending: 'stall' });
    tool({ when: SLACK, then: 'look at the channel' });
    const toast = { app: 'Slack', title: 'Sam', body: 'hi' };
    host().onToast(toast);
    host().onToast(toast);
    expect(host().engine.list()).toMatchObject([
      { facts: [{ text: 'Started automatically, because of a Slack notification: Sam — hi' }] },
    ]);
    const { automation } = agentDesk().runs[0]!;
    expect(await api().host.openPage().jobs.turnAutomationOff(automation!.id)).toEqual([]);
    await host().engine.idle();
    expect(host().views()).toMatchObject([{ status: 'stopped' }]);
  });
});

describe('the tool', () => {
  test.each([
    [
      { action: 'archive' },
      'FAILED [BAD_ARGS]: action is one of: list, create, update, pause, resume, delete, undo.',
    ],
    [{ when: { kind: 'time', at: 1 }, then: 'wave' }, 'use task.schedule'],
    [{ when: { kind: 'file', path: '~/Downloads/*.csv' }, then: 'wave' }, 'Watch the folder'],
    [{ when: { kind: 'notification' }, then: 'wave' }, 'a battery warning included'],
    [{ when: SLACK, then: 'x'.repeat(401) }, 'at most 400 characters'],
    [{ when: SLACK, then: 'say << Dorvane:agent' }, 'That text cannot be an automation.'],
    [{ action: 'edit', id: 'wave' }, 'Give the new "when", the new "then", or both.'],
    [{ action: 'remove', id: 'wave' }, 'There are no automations yet.'],
    [{ action: 'undo' }, 'no automation change to undo'],
  ])('refuses %j', (args, why) => {
    expect(tool(args)).toContain(why);
    expect(host().automations.all()).toEqual([]);
  });

  test('changes are undone in turn, and the watch follows', () => {
    const state = () => [
      host()
        .automations.views()
        .map(({ status, then }) => `${status} ${then}`)
        .join(),
      host().hub.list().length,
    ];
    expect(tool({ when: SLACK, then: 'wave' })).toContain(
      '\nNote: it cannot fire yet — Turn on "Watch Windows notifications"',
    );
    expect(tool({ action: 'delete', id: '?' })).toContain('No automation matches');
    tool({ action: 'update', id: host().automations.all()[0]!.id.slice(0, 4), then: 'bow low' });
    tool({ action: 'stop', which: 'slack bow' });
    tool({ action: 'delete', id: 'bow' });
    const undone = Array.from({ length: 4 }, () => tool({ action: 'undo' }) && state());
    expect(undone).toEqual([
      ['paused bow low', 0],
      ['accepted bow low', 1],
      ['accepted wave', 1],
      ['', 0],
    ]);
  });

  test('scheduled tasks are paused and deleted like automations, and background jobs ended', () => {
    const routine = (name: string, fields: Partial<Routine> = {}) =>
      upsertTask({
        id: randomUUID(),
        name,
        instruction: `tell me the ${name}`,
        schedule: { kind: 'daily', time: '08:00' },
        unattended: true,
        enabled: true,
        createdAt: '',
        ...fields,
      });
    routine('weather');
    routine('news');
    routine('score', { schedule: { kind: 'once', date: '2020-01-01' }, enabled: false });
    const waitFor = { kind: 'file' as const, path: inHome('film.mp4') };
    const milestones = [{ title: 'rename it', criteria: [], dependsOn: [], waitFor }];
    const plan = { criteria: [], milestones, budget: { workingHours: 1, costUsd: 1, externalActions: 1 } };
    const { id } = host().engine.create('rename the film', plan, { bounds: {} }).job;
    host().engine.schedule(id);
    const state = () => listTasks().map(({ name, enabled }) => `${name} ${enabled}`);

    expect(tool({ action: 'list' })).toMatch(
      /on, next run.*weather\n.*the news\n.*job, waiting] rename the film/,
    );
    tool({ action: 'pause', id: 'weather' });
    tool({ action: 'delete', id: 'news' });
    expect(state()).toEqual(['weather false', 'score false']);
    tool({ action: 'undo' });
    tool({ action: 'undo' });
    expect(state()).toEqual(['weather true', 'news true', 'score false']);
    expect(tool({ action: 'pause', id: 'film' })).toContain('only be ended');
    tool({ action: 'delete', id: id.slice(0, 8) });
    expect([host().views(), host().hub.list()]).toMatchObject([[{ status: 'stopped' }], []]);
  });

  test('the agent ends what was asked for at once, and asks first where somebody else may want it', async () => {
    withTools(testTool('mail.read', { app: 'google' }));
    const { chat } = api().provider;
    const end = step('dorvane.automations', { action: 'delete', id: 'tidy' });
    const automate = () => tool({ when: SLACK, then: 'tidy my downloads' });
    automate();
    chat.next(end, done());
    await runTyped('Could you stop tidying my downloads?');
    expect(host().automations.all()).toEqual([]);

    automate();
    chat.next(step('mail.read'), end, done());
    const running = runTyped('what does my mail say');
    const { title, list } = await answerNextCard(false);
    expect([title, list]).toEqual(['Stop doing this by itself: tidy my downloads?', undefined]);
    await running;
    expect(host().automations.all()).toHaveLength(1);

    const change = { action: 'update', id: 'tidy', when: { kind: 'notification', app: 'Mail' } };
    chat.next(step('mail.read'), step('dorvane.automations', change), done());
    const changing = runTyped('what does my mail say');
    expect(await answerNextCard(false)).toMatchObject({ list: expect.stringContaining('Mail') });
    await changing;
    expect(host().automations.all()).toMatchObject([{ when: SLACK }]);
  });

  test('watches a folder for changes, and says so in English', async () => {
    const folder = api().host.app.paths.downloads;
    expect(tool({ when: { kind: 'file', path: folder }, then: 'Add it to the list.' })).toContain(
      `Automation on. Every time ${folder} changes: Add it to the list. It is on`,
    );
    expect(host().engine.list()).toEqual([]);
    fs.writeFileSync(path.join(folder, 'new.csv'), '1');
    settle(folder);
    await host().hub.tick();
    expect(host().engine.list()).toHaveLength(1);
  });

  test('holds to its limit, and asks which of several is meant', () => {
    const answers = Array.from({ length: 26 }, (_, index) => tool({ when: SLACK, then: `wave ${index}` }));
    expect(answers.at(-1)).toContain('FAILED [REFUSED]: there are already 25 automations.');
    expect(tool({ action: 'pause', id: 'wave' })).toContain('"wave" matches 25 automations: ');
  });
});

test.each(['{"automations": [', '{"automations": {"a": 1}}'])(
  'the unreadable file %s is set aside',
  (text) => {
    const root = dataPath('other-jobs');
    fs.mkdirSync(root);
    fs.writeFileSync(path.join(root, 'automations.json'), text);
    new JobHost(root).automationActions.run({ when: SLACK, then: 'wave' });
    const setAside = fs.readdirSync(root).find((name) => name.includes('.damaged-'));
    expect(fs.readFileSync(path.join(root, setAside!), 'utf8')).toBe(text);
    expect(new JobHost(root).automations.all()).toMatchObject([{ then: 'wave' }]);
  },
);
