// What holds for all tools of connected services: failures, refusals, and what they may do.
import { expect, test, vi } from 'vitest';
import { toolContext, withTools } from '../../../../test/support/agent/tools.ts';
import { callTool, useServices } from '../../../../test/support/connections/all-services.ts';
import { playServices } from '../../../../test/support/connections/play-services.ts';
import {
  type RecordedRequest,
  startRecorder,
} from '../../../../test/support/connections/service-recorder.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { scopeRefusal } from '../../agent/safety/scope-check.ts';
import { findTool } from '../../agent/tools/registry.ts';
import { serviceCall } from '../connections/calls/service-call.ts';
import { keepGithubConnection } from '../connections/github/stored-connection.ts';
import { serviceTools } from './tools.ts';

useLocalApi();
useServices();

const PAGE = 'a1b2c3d4-e5f6-7890-abcd-ef1234567890';
const LINES = {
  results: [{ id: 'b', type: 'paragraph', paragraph: { rich_text: [{ plain_text: 'First words' }] } }],
};

test.each([
  [404, {}, 'FAILED: listing boards: Trello says there is no such thing, or this account cannot see it'],
  [403, {}, 'FAILED: listing boards: Trello refused it'],
  [429, {}, 'FAILED: listing boards: Trello is rate-limiting Dorvane right now; try again in a minute'],
  [500, {}, 'FAILED: listing boards: Trello answered 500'],
  [502, '<html><title>Bad Gateway</title></html>', 'FAILED: listing boards: Trello answered 502'],
  [500, { message: 'Broken.' }, 'FAILED: listing boards: Broken.'],
])('a %i answer with %j', async (status, body, text) => {
  const recorder = await startRecorder([], () => ({ status, body }));
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', recorder.origin);
  expect(await callTool('trello.cards', { action: 'boards' })).toEqual({ ok: false, text });
});

test('a service without a connection is worked in by hand', async () => {
  const result = await callTool('telegram.me', { action: 'inbox' });
  expect(result).toMatchObject({ ok: false, text: expect.stringContaining('NOT CONNECTED: Telegram') });
  keepGithubConnection(null);
  expect((await callTool('github.code', {})).text).toContain('NOT CONNECTED: GitHub');
});

test('Stripe and the query services do no more than their tools ask', async () => {
  const recorder = await playServices({});
  const calls = [
    serviceCall('stripe', { method: 'POST', path: '/refunds' }),
    serviceCall('linear', { method: 'POST', path: '/graphql', body: { query: '{ viewer { id } }' } }),
    serviceCall('shopify', { operation: 'deleteEverything' }),
  ];
  for (const answer of await Promise.all(calls)) expect(answer.ok).toBe(false);
  expect(recorder.requests).toEqual([]);
});

test('a list that was cut at its limit does not pass for the whole', async () => {
  const results = [
    { id: '1', content: 'Tea' },
    { id: '2', content: 'Milk' },
  ];
  await playServices({ 'GET api.todoist.com/api/v1/tasks': { results, next_cursor: 'more' } });
  const told = async (limit: number) => (await callTool('todoist.tasks', { action: 'list', limit })).text;
  expect(await told(2)).toMatch(/^2 open task\(s\):[^]*there may be more/);
  expect(await told(3)).not.toMatch(/there may be more/);
});

test('text that does not fit into Notion is never called done', async () => {
  await playServices({
    [`PATCH api.notion.com/v1/blocks/${PAGE}/children`]: {},
    [`GET api.notion.com/v1/blocks/${PAGE}/children`]: LINES,
  });
  const result = await callTool('notion.pages', {
    action: 'append',
    page: PAGE,
    text: `${'x'.repeat(2100)}\n\nFirst words`,
  });
  expect(result.readBack).toBeUndefined();
  expect(result.text).toContain(
    'NOT CONFIRMED: the text was too long for Notion in one go: 1 of its paragraphs',
  );
});

test('GitHub is read on until what is asked for is found', async () => {
  const repos = Array.from({ length: 130 }, (_, at) => ({
    full_name: at === 120 ? 'nora/Café-site' : `nora/r${at}`,
  }));
  const issues = Array.from({ length: 900 }, (_, at) => ({
    number: at,
    ...(at !== 40 && { pull_request: {} }),
  }));
  const paged = (all: readonly object[]) => (request: RecordedRequest) => {
    const { searchParams } = new URL(request.url, 'http://any.test');
    const [size, page] = ['per_page', 'page'].map((name) => Number(searchParams.get(name)));
    return all.slice((page! - 1) * size!, page! * size!);
  };
  await playServices({
    'GET api.github.com/user/repos': paged(repos),
    'GET api.github.com/repos/nora/site/issues': paged(issues),
  });
  expect((await callTool('github.repos', { query: 'cafe' })).text).toBe('- nora/Café-site');
  expect((await callTool('github.repos', { limit: 2 })).text).toMatch(
    /^- nora\/r0\n- nora\/r1\n\(There may be more/,
  );
  expect((await callTool('github.issues', { action: 'list', repo: 'nora/site' })).text).toMatch(
    /^- #40 [^\n]+\n\(There may be more/,
  );
});

test('Slack is written to only under an exact name', async () => {
  const recorder = await playServices({
    'GET slack.com/api/conversations.list': { ok: true, channels: [{ id: 'C1234567', name: 'general' }] },
    'GET slack.com/api/users.list': { ok: true, members: [{ id: 'U1234567', real_name: 'Sara Adel' }] },
    'GET slack.com/api/conversations.history': {
      ok: true,
      messages: [{ ts: '1727261234.1', user: 'U1234567', text: '<https://a.test|this> for <@U1234567>' }],
    },
  });
  expect((await callTool('slack.messages', { action: 'send', channel: '#gen', text: 'x' })).text).toBe(
    'FAILED: there is no channel called exactly "#gen"; the ones like it are #general',
  );
  const { text } = await callTool('slack.messages', { action: 'history', channel: '#gen' });
  expect(text).toMatch(/^Oldest first:\n\[.+\] Sara Adel: this \(https:\/\/a\.test\) for @Sara Adel$/);
  expect(recorder.requests.every(({ method }) => method === 'GET')).toBe(true);
});

test('a named agent without leave for a service cannot use its tools', () => {
  withTools(...serviceTools);
  const scopes = { files: true, browser: true, apps: [], folders: [] };
  for (const { name, app } of serviceTools)
    expect(scopeRefusal(scopes, [], name), name).toContain(`use ${app}`);
});

test('a file that holds secrets does not leave by Telegram', async () => {
  withTools(...serviceTools);
  const result = await findTool('telegram.me')?.run({ action: 'send', file: '~/.ssh/id_rsa' }, toolContext());
  expect(result).toMatchObject({
    ok: false,
    text: expect.stringMatching(/^FAILED: .*key or credential store/),
  });
});
