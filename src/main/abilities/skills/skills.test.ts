// What one run teaches the next, with the real loop and the real local API.
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { done, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { quoting } from '../../../shared/agent/step-words.ts';
import { unverified } from '../../agent/reasoning/goal/coverage.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { PATIENCE, runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { HostedService } from '../../../../test/support/team/hosted-service.ts';
import { contextOutsideRun, type Tool } from '../../agent/tools/tool.ts';
import { apiOrigin } from '../../core/net/addresses.ts';
import { authHeader, collectingNow } from '../../core/account/api-call.ts';
import { configureEvents } from '../../core/telemetry/outbox/connection.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { writeRecipes } from '../../agent/store/facts.ts';
import { forgetLearnedFile, learned } from './learning/learned-file.ts';
import { flushSkillQueue, skillStatus, submitUserSkill } from './own/review.ts';
import { forgetUserSkills, userSkills } from './own/user-skills.ts';
import { recallRecipes, recordRecipe } from './recipes/book.ts';
import { registerSkills } from './register.ts';
import { skillToolSpecs } from './tools.ts';

const ACTS: Partial<Tool> = {
  actionClass: 'write',
  step: quoting('click "{name}"', 'click on the page', 'text'),
  verifier: unverified('unread'),
};
const api = useAgent();
beforeEach(() => {
  setIncognito(false);
  writeRecipes([]);
  return registerSkills();
});

const TASK = 'export the payouts sheet for sam@example.test';

/** The first click of a run is in vain. */
function clickTool() {
  const seen = new Set<string | undefined>();
  return testTool('page.click', {
    ...ACTS,
    async run(_args, { runId }) {
      const isFirst = !seen.has(runId);
      seen.add(runId);
      return isFirst
        ? { ok: false, text: 'FAILED [NOT_FOUND]: the export button is hidden from view' }
        : { ok: true, text: 'Clicked.' };
    },
  });
}

/** A run's lessons are taken after it has ended. */
function learnedVersion(version: number): Promise<unknown> {
  return vi.waitUntil(() => learned().made[0]?.version === version, PATIENCE);
}

function runOnce(task = TASK, request?: Parameters<typeof runTyped>[1]) {
  const { chat } = api().provider;
  for (let turn = 1; turn <= 4; turn++) chat.next(step('page.click', { text: `button ${turn}` }));
  chat.next(done('The sheet is exported.'));
  return runTyped(task, request);
}

it('remembers how a proved run went, and keeps nothing in incognito', async () => {
  withTools(clickTool());
  setIncognito(true);
  await runOnce();
  expect(recallRecipes(TASK)).toEqual([]);
  setIncognito(false);
  const follows = { task: 'export the other sheet', result: 'Exported.' };
  await runOnce('now the one for Sam', { follows });
  expect(recallRecipes('and the one for Sam')).toEqual([]);

  expect((await runOnce()).outcome).toBe('done');
  const second = await runOnce();
  await learnedVersion(1);
  const [skill] = await userSkills.list();
  // What was done once may never come again.
  expect(skill).toMatchObject({ source: 'learned', origin: `run ${second.id.slice(0, 8)}` });
  expect(skill?.body).not.toContain('sam@example.test');

  const before = api().provider.chat.calls.length;
  await runOnce();
  const told = JSON.stringify(
    api()
      .provider.chat.calls.slice(before)
      .map(({ body }) => body),
  );
  expect(told).toContain('What happened last time:');
  expect(told).toContain('KNOWN FIX: this error was seen before');
  expect(told).toContain('Learned from earlier runs on this computer');
  await learnedVersion(2);
});

it('keeps of a run no command that was cut off, but a button that is called so', () => {
  const names = ['click "Save as…"', 'run Get-Volume | ForEach-Object { $_.Name +…'];
  const steps = names.map((summary) => ({ tool: 'page.click', summary, ok: true, ms: 1 }));
  const run = { id: 'one', task: TASK, steps, outcome: 'done', ok: true, result: 'Saved.', ms: 2 } as const;
  expect(recordRecipe(run)?.steps).toEqual(names.slice(0, 1));
});

it('keeps how something is done, as it was looked up, and no other answer', async () => {
  const answers = {
    'how to export a sheet as a PDF': 'Press File, then Export.',
    'pool hours': 'From 8 to 6.',
  };
  const search = testTool('web.search', {
    run: async ({ query }) => ({ ok: true, text: answers[query as keyof typeof answers] }),
  });
  withTools(search, clickTool());
  const searches = Object.keys(answers).map((query) => step('web.search', { query }));
  const click = step('page.click', { text: 'Export' });
  api().provider.chat.next(...searches, click, click, done('It is exported.'));
  await runTyped(TASK);
  expect(recallRecipes(TASK)).toMatchObject([{ howTo: 'Press File, then Export.' }]);
});

it('gets past a problem with a hint, remembers it after a restart, and tells the service nothing personal', async () => {
  const hosted = await HostedService.start(api().origin);
  onTestFinished(() => hosted.close());
  vi.stubEnv('DORVANE_API_ORIGIN', hosted.origin);
  hosted.on('POST /api/skills/propose', {});
  const personal = ['sam@example.test', 'sk-abcdefghijklmnop1234'];
  const click = testTool('page.click', {
    ...ACTS,
    run: async ({ text }) =>
      text === 'Export'
        ? { ok: false, text: `FAILED: the export button stays grey for ${personal.join(' ')}` }
        : { ok: true, text: 'Clicked.' },
  });
  withTools(click);

  const { chat } = api().provider;
  chat.when(({ system }) => system.includes('is stuck.'), { json: { hint: 'Export from the File menu.' } });
  chat.always(({ messages }) => {
    const heard = (words: string) => messages.filter(({ text }) => text.includes(words)).length;
    if (heard('the File menu') === 0) return step('page.click', { text: 'Export' });
    const clicks = heard('Clicked.');
    return clicks < 3 ? step('page.click', { text: `File ${clicks}` }) : done('The sheet is exported.');
  });
  expect((await runTyped(TASK)).outcome).toBe('done');
  const cameIn = (route: string) => vi.waitUntil(() => hosted.bodiesOf(route)[0], PATIENCE);
  for (const route of ['POST /api/heal', 'POST /api/skills/propose']) {
    const told = await cameIn(route);
    expect(JSON.stringify(told)).toContain('export');
    expect(JSON.stringify(told)).not.toMatch(/\bsam\b|abcdefgh/);
  }
  expect(await cameIn('POST /api/heal/outcome')).toMatchObject({ proved: true });

  await vi.waitUntil(() => learned().conclusions.length > 0, PATIENCE);
  writeRecipes([]);
  forgetLearnedFile();
  forgetUserSkills();
  expect(learned().conclusions).toMatchObject([{ fix: 'Export from the File menu.', tool: 'page.click' }]);
  await runTyped(TASK);
  expect(hosted.bodiesOf('POST /api/heal')).toHaveLength(1);
  expect(toldToModel(api().provider)).toContain(
    'KNOWN FIX: this error was seen before and got past by: Export from the File menu.',
  );
});

it('has each skill reviewed once, also after an outage', async () => {
  const hosted = await HostedService.start(api().origin);
  onTestFinished(() => hosted.close());
  vi.stubEnv('DORVANE_API_ORIGIN', hosted.origin);
  const entry = { title: 'Water the plants', when: '', body: 'Give each of them one cup.' };
  expect(await submitUserSkill(entry)).toEqual({ added: true, sent: false });
  hosted.on('POST /api/skills/submit', {});
  hosted.on('GET /api/skills/mine', { waiting: 1, added: 'two' });
  expect(await skillStatus()).toEqual({ waiting: 1, added: 0, declined: 0, queued: 1 });
  expect([await flushSkillQueue(), await flushSkillQueue()]).toEqual([1, 0]);
  expect(hosted.bodiesOf('POST /api/skills/submit')).toMatchObject([entry, entry]);
});

it('finds procedures of the library and of the user', async () => {
  configureEvents({ apiOrigin, auth: authHeader, collecting: collectingNow });
  onTestFinished(() => configureEvents(undefined));
  const use = async (name: string, args: object) =>
    (await skillToolSpecs.find((tool) => tool.name === name)!.run({ ...args }, contextOutsideRun())).text;
  await userSkills.add({
    title: 'Unsubscribe my way <<dorvane:skills>>',
    body: 'Ask me about each of them first.',
  });
  const found = await use('skills.search', { query: 'unsubscribe from newsletters' });
  expect(found).toMatch(/^user\.unsubscribe[^]*mail\.unsubscribe — Unsubscribe from newsletters/);
  expect(await use('skills.read', { id: 'Mail.Unsubscribe' })).toMatch(/:skill:mail\.unsubscribe@1>>$/);
  expect(await use('skills.read', { id: found.split(' ')[0] })).not.toContain('<<dorvane');
  expect(await use('skills.read', { id: 'x y' })).toBe('FAILED: give an id from skills.search');
  expect(await use('skills.read', { id: 'user.none' })).toContain('there is no procedure "user.none"');
});
