// What one run teaches the next, with the real loop and the real local API.
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { done, step } from '../../../../test/support/agent/replies.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { PATIENCE, runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { contextOutsideRun } from '../../agent/tools/tool.ts';
import { apiOrigin } from '../../core/net/addresses.ts';
import { authHeader, collectingNow } from '../../core/account/api-call.ts';
import { configureEvents } from '../../core/telemetry/outbox/connection.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { writeRecipes } from '../../agent/store/facts.ts';
import { learned } from './learning/learned-file.ts';
import { userSkills } from './own/user-skills.ts';
import { recallRecipes } from './recipes/book.ts';
import { registerSkills } from './register.ts';
import { skillToolSpecs } from './tools.ts';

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
    async run(_args, { runId }) {
      const isFirst = !seen.has(runId);
      seen.add(runId);
      return isFirst
        ? { ok: false, text: 'FAILED [NOT_FOUND]: the export button is hidden from view' }
        : { ok: true, text: 'Clicked.' };
    },
  });
}

function runOnce() {
  const { chat } = api().provider;
  for (let turn = 1; turn <= 4; turn++) chat.next(step('page.click', { text: `button ${turn}` }));
  chat.next(done('The sheet is exported.'));
  return runTyped(TASK);
}

it('remembers how a proved run went, and keeps nothing in incognito', async () => {
  withTools(clickTool());
  setIncognito(true);
  await runOnce();
  expect(recallRecipes(TASK)).toEqual([]);
  setIncognito(false);

  const first = await runOnce();
  expect(first.outcome).toBe('done');
  await vi.waitUntil(() => learned().made.length === 1, PATIENCE);
  const [skill] = await userSkills.list();
  expect(skill).toMatchObject({ source: 'learned', origin: `run ${first.id.slice(0, 8)}` });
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
  expect(told).toContain("The user's own procedures that fit this task");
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
