// Every tool through the real relay, against small stand-ins. A write counts as done only when it can be read back.
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import {
  type Answer,
  type Answers,
  playServices,
  requestName,
} from '../../../../test/support/connections/play-services.ts';
import {
  type RecordedRequest,
  startRecorder,
} from '../../../../test/support/connections/service-recorder.ts';
import { setServerVariables } from '../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { toolContext, withTools } from '../../../../test/support/agent/tools.ts';
import { asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import type { ToolResult } from '../../agent/tools/tool.ts';
import { keepGithubConnection } from '../connections/github/stored-connection.ts';
import { scopeRefusal } from '../../agent/safety/scope-check.ts';
import { findTool } from '../../agent/tools/registry.ts';
import { onlyLooks } from './reads.ts';
import { serviceTools } from './tools.ts';

const api = useLocalApi();

const CREDENTIALS = {
  DORVANE_AIRTABLE_KEY: 'airtable-key',
  DORVANE_ASANA_KEY: 'asana-key',
  DORVANE_CLICKUP_KEY: 'clickup-key',
  DORVANE_DISCORD_KEY: 'discord-key',
  DORVANE_DROPBOX_APP_KEY: 'app',
  DORVANE_DROPBOX_APP_SECRET: 'secret',
  DORVANE_DROPBOX_REFRESH_TOKEN: 'lasting',
  DORVANE_FIGMA_KEY: 'figma-key',
  DORVANE_HUBSPOT_KEY: 'hubspot-key',
  DORVANE_JIRA_SITE: 'https://acme.atlassian.net/',
  DORVANE_JIRA_EMAIL: 'nora@home.test',
  DORVANE_JIRA_KEY: 'jira-key',
  DORVANE_LINEAR_KEY: 'linear-key',
  DORVANE_LINKEDIN_KEY: 'linkedin-key',
  DORVANE_NOTION_KEY: 'notion-key',
  DORVANE_SHOPIFY_SHOP: 'acme',
  DORVANE_SHOPIFY_KEY: 'shopify-key',
  DORVANE_SLACK_KEY: 'slack-key',
  DORVANE_STRIPE_KEY: 'stripe-key',
  DORVANE_TODOIST_KEY: 'todoist-key',
  DORVANE_TRELLO_API_KEY: 'trello-app',
  DORVANE_TRELLO_KEY: 'trello-key',
  DORVANE_X_API_KEY: 'x-app',
  DORVANE_X_API_SECRET: 'x-secret',
  DORVANE_X_ACCESS_TOKEN: 'x-token',
  DORVANE_X_ACCESS_SECRET: 'x-token-secret',
  DORVANE_ZOOM_ACCOUNT_ID: 'account',
  DORVANE_ZOOM_CLIENT_ID: 'client',
  DORVANE_ZOOM_CLIENT_SECRET: 'secret',
};

function call(name: string, args: UnknownRecord): Promise<ToolResult> {
  const tool = serviceTools.find((item) => item.name === name);
  if (!tool) throw new Error(`There is no ${name}.`);
  return tool.run(args, toolContext());
}

beforeEach(async () => {
  setServerVariables(api().host.app.paths.userData, CREDENTIALS);
  keepGithubConnection({ token: 'github-token', scopes: [], login: 'nora', connectedAt: '' });
  onTestFinished(() => keepGithubConnection(null));
});

const PAGE = 'a1b2c3d4-e5f6-7890-abcd-ef1234567890';
const TITLE = {
  properties: { title: { type: 'title', title: [{ plain_text: 'Plan' }] } },
  url: 'https://n.test/p',
};
const LINES = {
  results: [{ id: 'b', type: 'paragraph', paragraph: { rich_text: [{ plain_text: 'First words' }] } }],
};
const LINEAR = 'POST api.linear.app/graphql';
const ISSUE = {
  id: 'i1',
  identifier: 'ENG-1',
  title: 'Fix it',
  url: 'https://l.test/1',
  state: { name: 'Todo' },
};
const CARD = { id: 'card12345', name: 'Milk', shortUrl: 'https://t.test/c', idList: 'list12345' };
const TASK = { gid: '12345678', name: 'Call', completed: true, permalink_url: 'https://a.test/1' };

/** Linear answers by what the query asks for. */
function linear({ body }: RecordedRequest): unknown {
  const query = asString(asRecord(body).query);
  const isWrite = query.startsWith('mutation');
  return {
    data: {
      ...(query.includes('teams(') && { teams: { nodes: [{ id: 't1', key: 'ENG', name: 'Engineering' }] } }),
      ...(query.includes('issue(') && { issue: ISSUE }),
      ...(query.includes('issueCreate') && { issueCreate: { issue: ISSUE } }),
      ...(query.includes('commentCreate') && { commentCreate: { comment: { id: 'c1' } } }),
      ...(!isWrite &&
        query.includes('comment(') && {
          comment: { id: 'c1', body: 'Hello there', url: 'https://l.test/c' },
        }),
    },
  };
}

interface Write {
  args: UnknownRecord;
  /** The request that changes something. */
  write: string;
  answers: Answers;
  authorization: string;
  /** Of the proof. */
  detail: string;
  /** It reached other people. */
  sent?: true;
}

const JIRA = 'acme.atlassian.net/rest/api/3';
const WRITES: readonly (readonly [tool: string, write: Write])[] = [
  [
    'notion.pages',
    {
      args: { action: 'create', parent: PAGE, title: 'Plan', text: 'First words' },
      write: 'POST api.notion.com/v1/pages',
      answers: {
        'POST api.notion.com/v1/pages': { id: 'new', ...TITLE },
        'GET api.notion.com/v1/pages/new': TITLE,
        'GET api.notion.com/v1/blocks/new/children': LINES,
      },
      authorization: 'Bearer notion-key',
      detail: 'https://n.test/p',
    },
  ],
  [
    'notion.pages',
    {
      args: { action: 'append', page: PAGE, text: 'Hello\n- First words' },
      write: `PATCH api.notion.com/v1/blocks/${PAGE}/children`,
      answers: {
        [`PATCH api.notion.com/v1/blocks/${PAGE}/children`]: {},
        [`GET api.notion.com/v1/blocks/${PAGE}/children`]: LINES,
      },
      authorization: 'Bearer notion-key',
      detail: `page ${PAGE}`,
    },
  ],
  [
    'slack.messages',
    {
      args: { action: 'send', channel: '#general', text: 'a < b' },
      write: 'POST slack.com/api/chat.postMessage',
      answers: {
        'GET slack.com/api/conversations.list': { ok: true, channels: [{ id: 'C1234567', name: 'general' }] },
        'POST slack.com/api/chat.postMessage': { ok: true, ts: '1727261234.000100' },
        'GET slack.com/api/conversations.history': {
          ok: true,
          messages: [{ ts: '1727261234.000100', text: 'a &lt; b' }],
        },
      },
      authorization: 'Bearer slack-key',
      detail: 'C1234567 1727261234.000100',
      sent: true,
    },
  ],
  [
    'discord.messages',
    {
      args: { action: 'post', channel: '#General', text: 'Hello' },
      write: 'POST discord.com/api/v10/channels/7/messages',
      answers: {
        'GET discord.com/api/v10/users/@me/guilds': [{ id: '99' }],
        'GET discord.com/api/v10/guilds/99/channels': [{ id: '7', name: 'general', type: 0 }],
        'POST discord.com/api/v10/channels/7/messages': { id: '8' },
        'GET discord.com/api/v10/channels/7/messages/8': { content: 'Hello' },
      },
      authorization: 'Bot discord-key',
      detail: 'message 8',
      sent: true,
    },
  ],
  [
    'trello.cards',
    {
      args: { action: 'create', list: 'list12345', name: 'Milk' },
      write: 'POST api.trello.com/1/cards',
      answers: { 'POST api.trello.com/1/cards': CARD, 'GET api.trello.com/1/cards/card12345': CARD },
      authorization: 'OAuth oauth_consumer_key="trello-app", oauth_token="trello-key"',
      detail: 'https://t.test/c',
    },
  ],
  [
    'trello.cards',
    {
      args: { action: 'move', card: 'card12345', list: 'list12345' },
      write: 'PUT api.trello.com/1/cards/card12345',
      answers: { 'PUT api.trello.com/1/cards/card12345': CARD, 'GET api.trello.com/1/cards/card12345': CARD },
      authorization: 'OAuth oauth_consumer_key="trello-app", oauth_token="trello-key"',
      detail: 'card card12345',
    },
  ],
  [
    'trello.cards',
    {
      args: { action: 'comment', card: 'card12345', text: 'Hello' },
      write: 'POST api.trello.com/1/cards/card12345/actions/comments',
      answers: {
        'POST api.trello.com/1/cards/card12345/actions/comments': { id: 'a1' },
        'GET api.trello.com/1/actions/a1': { data: { text: 'Hello' } },
      },
      authorization: 'OAuth oauth_consumer_key="trello-app", oauth_token="trello-key"',
      detail: 'action a1',
      sent: true,
    },
  ],
  [
    'asana.tasks',
    {
      args: { action: 'create', name: 'Call' },
      write: 'POST app.asana.com/api/1.0/tasks',
      answers: {
        'GET app.asana.com/api/1.0/workspaces': { data: [{ gid: '55555' }] },
        'POST app.asana.com/api/1.0/tasks': { data: TASK },
        'GET app.asana.com/api/1.0/tasks/12345678': { data: TASK },
      },
      authorization: 'Bearer asana-key',
      detail: 'https://a.test/1',
    },
  ],
  [
    'asana.tasks',
    {
      args: { action: 'update', task: 'https://app.asana.com/0/1/12345678/f', completed: true },
      write: 'PUT app.asana.com/api/1.0/tasks/12345678',
      answers: {
        'PUT app.asana.com/api/1.0/tasks/12345678': { data: TASK },
        'GET app.asana.com/api/1.0/tasks/12345678': { data: TASK },
      },
      authorization: 'Bearer asana-key',
      detail: 'task 12345678',
    },
  ],
  [
    'asana.tasks',
    {
      args: { action: 'comment', task: '12345678', text: 'Hello' },
      write: 'POST app.asana.com/api/1.0/tasks/12345678/stories',
      answers: {
        'POST app.asana.com/api/1.0/tasks/12345678/stories': { data: { gid: '9' } },
        'GET app.asana.com/api/1.0/stories/9': { data: { text: 'Hello' } },
      },
      authorization: 'Bearer asana-key',
      detail: 'story 9',
      sent: true,
    },
  ],
  [
    'linear.issues',
    {
      args: { action: 'create', title: 'Fix it' },
      write: LINEAR,
      answers: { [LINEAR]: linear },
      authorization: 'linear-key',
      detail: 'https://l.test/1',
      sent: true,
    },
  ],
  [
    'linear.issues',
    {
      args: { action: 'comment', issue: 'ENG-1', text: 'Hello there' },
      write: LINEAR,
      answers: { [LINEAR]: linear },
      authorization: 'linear-key',
      detail: 'https://l.test/c',
      sent: true,
    },
  ],
  [
    'zoom.meetings',
    {
      args: { action: 'create', topic: 'Sync', start: '2026-10-02T15:00+02:00' },
      write: 'POST api.zoom.us/v2/users/me/meetings',
      answers: {
        'POST api.zoom.us/v2/users/me/meetings': { id: 123456789, join_url: 'https://z.test/1' },
        'GET api.zoom.us/v2/meetings/123456789': { topic: 'Sync' },
      },
      authorization: 'Bearer short-lived',
      detail: 'https://z.test/1',
    },
  ],
  [
    'x.posts',
    {
      args: { action: 'post', text: 'Hello', replyTo: 'https://x.com/a/status/12345678?s=1' },
      write: 'POST api.x.com/2/tweets',
      answers: {
        'POST api.x.com/2/tweets': { data: { id: '5' } },
        'GET api.x.com/2/tweets/5': { data: { text: 'Hello' } },
      },
      authorization: 'OAuth oauth_consumer_key="x-app", ',
      detail: 'https://x.com/i/web/status/5',
      sent: true,
    },
  ],
  [
    'linkedin.posts',
    {
      args: { action: 'post', text: 'Hello (all)' },
      write: 'POST api.linkedin.com/rest/posts',
      answers: {
        'GET api.linkedin.com/v2/userinfo': { sub: 'abc' },
        'POST api.linkedin.com/rest/posts': { $headers: { 'x-restli-id': 'urn:li:share:77' } },
        'GET api.linkedin.com/rest/posts/urn:li:share:77': { commentary: String.raw`Hello \(all\)` },
      },
      authorization: 'Bearer linkedin-key',
      detail: 'https://www.linkedin.com/feed/update/urn:li:share:77/',
      sent: true,
    },
  ],
  [
    'dropbox.files',
    {
      args: { action: 'upload', path: 'خطة.txt', text: 'سلام' },
      write: 'POST content.dropboxapi.com/2/files/upload',
      answers: {
        'POST content.dropboxapi.com/2/files/upload': { id: 'id:1', path_display: '/خطة.txt' },
        'POST api.dropboxapi.com/2/files/get_metadata': { size: 8 },
      },
      authorization: 'Bearer short-lived',
      detail: '/خطة.txt',
    },
  ],
  [
    'todoist.tasks',
    {
      args: { action: 'create', content: 'Milk', due: 'tomorrow' },
      write: 'POST api.todoist.com/api/v1/tasks',
      answers: {
        'POST api.todoist.com/api/v1/tasks': { id: '5' },
        'GET api.todoist.com/api/v1/tasks/5': { content: 'Milk' },
      },
      authorization: 'Bearer todoist-key',
      detail: 'task 5',
    },
  ],
  [
    'clickup.tasks',
    {
      args: { action: 'create', list: '4', name: 'Milk', due: '2026-10-02' },
      write: 'POST api.clickup.com/api/v2/list/4/task',
      answers: {
        'POST api.clickup.com/api/v2/list/4/task': { id: 'x1' },
        'GET api.clickup.com/api/v2/task/x1': { name: 'Milk', url: 'https://c.test/1' },
      },
      authorization: 'clickup-key',
      detail: 'https://c.test/1',
    },
  ],
  [
    'clickup.tasks',
    {
      args: { action: 'comment', task: '#x1', text: 'Hello' },
      write: 'POST api.clickup.com/api/v2/task/x1/comment',
      answers: {
        'POST api.clickup.com/api/v2/task/x1/comment': { id: 3 },
        'GET api.clickup.com/api/v2/task/x1/comment': { comments: [{ id: '3', comment_text: 'Hello' }] },
      },
      authorization: 'clickup-key',
      detail: 'comment 3',
      sent: true,
    },
  ],
  [
    'airtable.records',
    {
      args: {
        action: 'create',
        base: 'appAbCdEfGhIjK',
        table: 'Sales Q1',
        fields: { Name: 'Sara', Tags: ['a'] },
      },
      write: 'POST api.airtable.com/v0/appAbCdEfGhIjK/Sales Q1',
      answers: {
        'POST api.airtable.com/v0/appAbCdEfGhIjK/Sales Q1': { id: 'rec1' },
        'GET api.airtable.com/v0/appAbCdEfGhIjK/Sales Q1/rec1': { fields: { Name: 'Sara' } },
      },
      authorization: 'Bearer airtable-key',
      detail: 'record rec1',
    },
  ],
  [
    'hubspot.crm',
    {
      args: { action: 'note', contact: '12', text: 'Hello' },
      write: 'POST api.hubapi.com/crm/v3/objects/notes',
      answers: {
        'POST api.hubapi.com/crm/v3/objects/notes': { id: '4' },
        'GET api.hubapi.com/crm/v3/objects/notes/4': { properties: { hs_note_body: '<p>Hello</p>' } },
      },
      authorization: 'Bearer hubspot-key',
      detail: 'note 4',
    },
  ],
  [
    'jira.issues',
    {
      args: { action: 'create', project: 'eng', summary: 'Fix it' },
      write: `POST ${JIRA}/issue`,
      answers: {
        [`GET ${JIRA}/issue/createmeta/ENG/issuetypes`]: { issueTypes: [{ id: '1', name: 'Bug' }] },
        [`POST ${JIRA}/issue`]: { key: 'ENG-1' },
        [`GET ${JIRA}/issue/ENG-1`]: { fields: { summary: 'Fix it' } },
      },
      authorization: `Basic ${btoa('nora@home.test:jira-key')}`,
      detail: 'ENG-1',
      sent: true,
    },
  ],
  [
    'figma.files',
    {
      args: { action: 'comment', file: 'AbCdEfGhIj12', text: 'Hello' },
      write: 'POST api.figma.com/v1/files/AbCdEfGhIj12/comments',
      answers: {
        'POST api.figma.com/v1/files/AbCdEfGhIj12/comments': { id: '3' },
        'GET api.figma.com/v1/files/AbCdEfGhIj12/comments': { comments: [{ id: '3', message: 'Hello' }] },
      },
      authorization: '',
      detail: 'comment 3',
      sent: true,
    },
  ],
  [
    'github.issues',
    {
      args: { action: 'create', repo: 'a/b', title: 'Fix it' },
      write: 'POST api.github.com/repos/a/b/issues',
      answers: {
        'POST api.github.com/repos/a/b/issues': { number: 3, html_url: 'https://g.test/3' },
        'GET api.github.com/repos/a/b/issues/3': { title: 'Fix it' },
      },
      authorization: 'Bearer github-token',
      detail: 'https://g.test/3',
      sent: true,
    },
  ],
];

test.each(WRITES)('%s proves its write by reading it back', async (tool, row) => {
  const recorder = await playServices(row.answers);
  const result = await call(tool, row.args);
  expect(result.text).not.toContain('NOT CONFIRMED');
  expect(result).toMatchObject({
    ok: true,
    readBack: { detail: row.detail, proves: row.sent ? 'sent' : null },
  });
  const write = recorder.requests.find((request) => requestName(request) === row.write);
  expect(write?.authorization ?? '').toContain(row.authorization);
});

test.each(WRITES)('%s neither proves nor repeats a write that its service drops', async (tool, row) => {
  let writes = 0;
  const isWrite = (request: RecordedRequest) =>
    requestName(request) === row.write && !asString(asRecord(request.body).query).startsWith('query');
  const answers = Object.entries(row.answers).map(([name, answer]): [string, Answer] => [
    name,
    (request: RecordedRequest) => {
      if (isWrite(request)) writes++;
      else if (writes > 0) return {};
      return typeof answer === 'function' ? answer(request) : answer;
    },
  ]);
  await playServices(Object.fromEntries(answers));
  const result = await call(tool, row.args);
  expect(result).toMatchObject({ ok: true, text: expect.stringContaining('\nNOT CONFIRMED: ') });
  expect(result.readBack).toBeUndefined();
  expect(writes).toBe(1);
});

test('a refused argument sends no write', async () => {
  const answers = Object.assign({}, ...WRITES.map(([, row]) => row.answers)) as Answers;
  const recorder = await playServices(answers);
  for (const [tool, { args }] of WRITES)
    expect(await call(tool, { ...args, force: 'yes' })).toMatchObject({
      ok: false,
      error: { code: 'BAD_ARGS' },
    });
  const writes = WRITES.map(([, { write }]) => write).filter((name) => name !== LINEAR);
  expect(recorder.requests.map(requestName).filter((name) => writes.includes(name))).toEqual([]);
  expect(JSON.stringify(recorder.requests)).not.toContain('mutation');
});

test.each([
  [404, {}, 'FAILED: listing boards: Trello says there is no such thing, or this account cannot see it'],
  [403, {}, 'FAILED: listing boards: Trello refused it'],
  [429, {}, 'FAILED: listing boards: Trello is rate-limiting Dorvane right now; try again in a minute'],
  [500, {}, 'FAILED: listing boards: Trello answered 500'],
  [500, { message: 'Broken.' }, 'FAILED: listing boards: Broken.'],
])('a %i answer with %j', async (status, body, text) => {
  const recorder = await startRecorder([], () => ({ status, body }));
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', recorder.origin);
  expect(await call('trello.cards', { action: 'boards' })).toEqual({ ok: false, text });
});

test('a service without a connection is worked in by hand', async () => {
  const result = await call('telegram.me', { action: 'inbox' });
  expect(result).toMatchObject({ ok: false, text: expect.stringContaining('NOT CONNECTED: Telegram') });
  keepGithubConnection(null);
  expect((await call('github.code', {})).text).toContain('NOT CONNECTED: GitHub');
});

test('Stripe and the query services do no more than their tools ask', async () => {
  const { serviceCall } = await import('../connections/calls/service-call.ts');
  const recorder = await playServices({});
  const calls = [
    serviceCall('stripe', { method: 'POST', path: '/refunds' }),
    serviceCall('linear', { method: 'POST', path: '/graphql', body: { query: '{ viewer { id } }' } }),
    serviceCall('shopify', { operation: 'deleteEverything' }),
  ];
  for (const answer of await Promise.all(calls)) expect(answer.ok).toBe(false);
  expect(recorder.requests).toEqual([]);
});

test('text that does not fit into Notion is never called done', async () => {
  await playServices({
    [`PATCH api.notion.com/v1/blocks/${PAGE}/children`]: {},
    [`GET api.notion.com/v1/blocks/${PAGE}/children`]: LINES,
  });
  const result = await call('notion.pages', {
    action: 'append',
    page: PAGE,
    text: `${'x'.repeat(2100)}\n\nFirst words`,
  });
  expect(result.readBack).toBeUndefined();
  expect(result.text).toContain(
    'NOT CONFIRMED: the text was too long for Notion in one go: 1 of its paragraphs',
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
  expect((await call('slack.messages', { action: 'send', channel: '#gen', text: 'x' })).text).toBe(
    'FAILED: there is no channel called exactly "#gen"; the ones like it are #general',
  );
  const { text } = await call('slack.messages', { action: 'history', channel: '#gen' });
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

test('only calls that change nothing count as reads', () => {
  withTools(...serviceTools);
  const reads = [
    onlyLooks('gmail.messages', { action: 'List' }),
    onlyLooks('gmail.messages', { action: 'draft' }),
    onlyLooks('gmail.messages', { action: 'send' }),
    onlyLooks('stripe.data', { what: 'balance' }),
    onlyLooks('github.issues', { action: 'create' }),
    onlyLooks('calendar.list', {}),
    onlyLooks('files.read', {}),
  ];
  expect(reads).toEqual([true, false, false, true, false, true, false]);
});
