// What each action that reads asks its service, through the real relay.
import type { components, paths } from '@octokit/openapi-types';
import { expect, test, vi } from 'vitest';
import { callTool, useServices, withoutTheirKey } from '../../../../test/support/connections/all-services.ts';
import { answerAsLinear } from '../../../../test/support/connections/linear-stand-in.ts';
import { playServices } from '../../../../test/support/connections/play-services.ts';
import {
  type RecordedRequest,
  startRecorder,
} from '../../../../test/support/connections/service-recorder.ts';
import type { Some } from '../../../../test/support/connections/some.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { asRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { DAY_MS } from '../../../shared/basics/time.ts';

useLocalApi();
useServices();

const PAGE = 'a1b2c3d4-e5f6-7890-abcd-ef1234567890';
const JIRA = 'acme.atlassian.net/rest/api/3';
const SHOP = 'POST acme.myshopify.com/admin/api/2025-07/graphql.json';
const ASANA_FIELDS = 'opt_fields=name,notes,due_on,completed,assignee.name,projects.name,permalink_url';
const JIRA_FIELDS = 'fields=summary,status,assignee,priority,issuetype,updated';
const CONTACT = 'firstname,lastname,email,company,phone,lifecyclestage';
const dayBefore = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString().slice(0, 10);

const READS: readonly [tool: string, args: UnknownRecord, ...requests: string[]][] = [
  [
    'notion.pages',
    { action: 'search', query: 'Plan' },
    'POST api.notion.com/v1/search {"query":"Plan","page_size":20}',
  ],
  [
    'notion.pages',
    { action: 'read', page: `https://notion.so/Plan-${PAGE.replaceAll('-', '')}?pvs=4` },
    `GET api.notion.com/v1/pages/${PAGE}`,
    `GET api.notion.com/v1/blocks/${PAGE}/children?page_size=100`,
  ],
  ['slack.messages', { action: 'people' }, 'GET slack.com/api/users.list?limit=500'],
  [
    'slack.messages',
    { action: 'channels' },
    'GET slack.com/api/users.list?limit=500',
    'GET slack.com/api/conversations.list?exclude_archived=true&limit=500&types=public_channel,private_channel,mpim,im',
  ],
  [
    'slack.messages',
    { action: 'search', query: 'plan & café' },
    'GET slack.com/api/search.messages?count=20&query=plan & café&sort=timestamp',
  ],
  [
    'slack.messages',
    { action: 'history', channel: 'C1234567', thread: '1727261234.000100' },
    'GET slack.com/api/users.list?limit=500',
    'GET slack.com/api/conversations.replies?channel=C1234567&limit=20&ts=1727261234.000100',
  ],
  [
    'discord.messages',
    { action: 'read', channel: '123456789012345678' },
    'GET discord.com/api/v10/channels/123456789012345678/messages?limit=20',
  ],
  [
    'trello.cards',
    { action: 'boards' },
    'GET api.trello.com/1/members/me/boards?fields=name,url&filter=open',
  ],
  [
    'trello.cards',
    { action: 'lists', board: 'https://trello.com/b/AbCd1234/home' },
    'GET api.trello.com/1/boards/AbCd1234/lists?fields=name&filter=open',
  ],
  [
    'trello.cards',
    { action: 'cards', board: 'AbCd1234', list: 'list12345' },
    'GET api.trello.com/1/lists/list12345/cards?fields=name,due,shortUrl,idList',
  ],
  [
    'trello.cards',
    { action: 'read', card: 'card12345' },
    'GET api.trello.com/1/cards/card12345?fields=name,desc,due,shortUrl,idList,closed',
  ],
  ['asana.tasks', { action: 'workspaces' }, 'GET app.asana.com/api/1.0/workspaces'],
  [
    'asana.tasks',
    { action: 'projects', workspace: '55555' },
    'GET app.asana.com/api/1.0/projects?archived=false&opt_fields=name&workspace=55555',
  ],
  [
    'asana.tasks',
    { action: 'list', project: '66666' },
    `GET app.asana.com/api/1.0/tasks?completed_since=now&${ASANA_FIELDS}&project=66666`,
  ],
  [
    'asana.tasks',
    { action: 'read', task: '12345678' },
    `GET app.asana.com/api/1.0/tasks/12345678?${ASANA_FIELDS}`,
    'GET app.asana.com/api/1.0/tasks/12345678/stories?opt_fields=text,created_by.name,type,created_at',
  ],
  ['zoom.meetings', { action: 'list' }, 'GET api.zoom.us/v2/users/me/meetings?page_size=30&type=upcoming'],
  [
    'zoom.meetings',
    { action: 'recordings', days: 7 },
    `GET api.zoom.us/v2/users/me/recordings?from=${dayBefore(7)}&page_size=30&to=${dayBefore(0)}`,
  ],
  ['stripe.data', { what: 'balance' }, 'GET api.stripe.com/v1/balance'],
  ['stripe.data', { what: 'payments', limit: 3 }, 'GET api.stripe.com/v1/payment_intents?limit=3'],
  [
    'stripe.data',
    { what: 'customers', query: "o'hara@x.test" },
    "GET api.stripe.com/v1/customers/search?limit=20&query=email:'ohara@x.test'",
  ],
  ['stripe.data', { what: 'invoices' }, 'GET api.stripe.com/v1/invoices?limit=20'],
  ['stripe.data', { what: 'payouts' }, 'GET api.stripe.com/v1/payouts?limit=20'],
  ['stripe.data', { what: 'subscriptions' }, 'GET api.stripe.com/v1/subscriptions?limit=20&status=all'],
  ['shopify.store', { what: 'shop' }, `${SHOP} {}`],
  [
    'shopify.store',
    { what: 'orders', query: 'financial_status:paid' },
    `${SHOP} {"first":20,"query":"financial_status:paid"}`,
  ],
  ['shopify.store', { what: 'products' }, `${SHOP} {"first":20,"query":null}`],
  ['shopify.store', { what: 'customers' }, `${SHOP} {"first":20,"query":null}`],
  [
    'x.posts',
    { action: 'mine', limit: 3 },
    'GET api.x.com/2/users/me',
    'GET api.x.com/2/users/5/tweets?max_results=5&tweet.fields=created_at,public_metrics',
  ],
  [
    'dropbox.files',
    { action: 'list', path: 'Documents/' },
    'POST api.dropboxapi.com/2/files/list_folder {"path":"/Documents","limit":200}',
  ],
  [
    'dropbox.files',
    { action: 'search', query: 'plan' },
    'POST api.dropboxapi.com/2/files/search_v2 {"query":"plan","options":{"max_results":25}}',
  ],
  [
    'dropbox.files',
    { action: 'read', path: '/A.txt' },
    'POST api.dropboxapi.com/2/files/get_metadata {"path":"/A.txt"}',
    'POST content.dropboxapi.com/2/files/download {"path":"/a.txt"}',
  ],
  ['todoist.tasks', { action: 'projects' }, 'GET api.todoist.com/api/v1/projects?limit=200'],
  [
    'todoist.tasks',
    { action: 'list', project: '5' },
    'GET api.todoist.com/api/v1/tasks?limit=50&project_id=5',
  ],
  [
    'todoist.tasks',
    { action: 'list', project: '5', filter: 'today' },
    'GET api.todoist.com/api/v1/tasks/filter?limit=50&query=today',
  ],
  ['clickup.tasks', { action: 'workspaces' }, 'GET api.clickup.com/api/v2/team'],
  [
    'clickup.tasks',
    { action: 'lists', workspace: '9' },
    'GET api.clickup.com/api/v2/team/9/space?archived=false',
  ],
  [
    'clickup.tasks',
    { action: 'list', list: '4' },
    'GET api.clickup.com/api/v2/list/4/task?include_closed=false&subtasks=true',
  ],
  [
    'clickup.tasks',
    { action: 'read', task: '#x1' },
    'GET api.clickup.com/api/v2/task/x1?include_markdown_description=true',
    'GET api.clickup.com/api/v2/task/x1/comment',
  ],
  ['airtable.records', { action: 'bases' }, 'GET api.airtable.com/v0/meta/bases'],
  [
    'airtable.records',
    { action: 'tables', base: 'appAbCdEfGhIjK' },
    'GET api.airtable.com/v0/meta/bases/appAbCdEfGhIjK/tables',
  ],
  [
    'airtable.records',
    { action: 'list', base: 'appAbCdEfGhIjK', table: 'Sales Q1', formula: "{Status}='New'" },
    "GET api.airtable.com/v0/appAbCdEfGhIjK/Sales Q1?filterByFormula={Status}='New'&maxRecords=25&pageSize=25",
  ],
  [
    'airtable.records',
    { action: 'read', base: 'appAbCdEfGhIjK', table: 'Sales Q1', record: 'recAbCdEfGhIjK' },
    'GET api.airtable.com/v0/appAbCdEfGhIjK/Sales Q1/recAbCdEfGhIjK',
  ],
  [
    'hubspot.crm',
    { action: 'contacts', query: 'Sara' },
    `POST api.hubapi.com/crm/v3/objects/contacts/search ${JSON.stringify({ query: 'Sara', limit: 20, properties: CONTACT.split(',') })}`,
  ],
  [
    'hubspot.crm',
    { action: 'deals' },
    'GET api.hubapi.com/crm/v3/objects/deals?limit=20&properties=dealname,amount,dealstage,closedate,pipeline',
  ],
  [
    'hubspot.crm',
    { action: 'read', contact: '12' },
    `GET api.hubapi.com/crm/v3/objects/contacts/12?properties=${CONTACT}`,
  ],
  ['jira.issues', { action: 'projects' }, `GET ${JIRA}/project/search?maxResults=50`],
  [
    'jira.issues',
    { action: 'search', project: 'eng', mine: true, query: '"broken"' },
    `GET ${JIRA}/search/jql?${JIRA_FIELDS}&jql=statusCategory != Done AND project = "ENG" AND assignee = currentUser() AND text ~ "broken" ORDER BY updated DESC&maxResults=25`,
  ],
  [
    'jira.issues',
    { action: 'read', issue: 'https://acme.atlassian.net/browse/eng-12' },
    `GET ${JIRA}/issue/ENG-12?${JIRA_FIELDS},description,project,comment`,
  ],
  [
    'figma.files',
    { action: 'read', file: 'https://www.figma.com/design/AbCdEfGhIj12/Home' },
    'GET api.figma.com/v1/files/AbCdEfGhIj12?depth=2',
  ],
  [
    'figma.files',
    { action: 'comments', file: 'AbCdEfGhIj12' },
    'GET api.figma.com/v1/files/AbCdEfGhIj12/comments',
  ],
];

/** The whole request on a line, its parameters in order of name. */
function lineOf({ method, url, body, headers }: RecordedRequest): string {
  const { pathname, searchParams } = new URL(url, 'http://any.test');
  const query = [...searchParams].map(([name, value]) => `${name}=${value}`).sort();
  const { variables } = asRecord(body);
  const sent = asRecord(body).query && 'variables' in asRecord(body) ? variables : body;
  const arg = headers['dropbox-api-arg'] ?? (sent ? JSON.stringify(sent) : '');
  const address = decodeURIComponent(pathname.slice(1)) + (query.length > 0 ? `?${query.join('&')}` : '');
  return [method, address, ...(arg ? [arg] : [])].join(' ');
}

test('each look reaches its host with its key, and asks for no more than it needs', async () => {
  // Parts of several services' answers, for what is asked next.
  const body = {
    ok: true,
    access_token: 'short-lived',
    expires_in: 14_400,
    data: { id: '5' },
    name: 'a.txt',
    path_lower: '/a.txt',
  };
  const recorder = await startRecorder([], () => ({ body }));
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', recorder.origin);
  for (const [tool, args, ...requests] of READS) {
    const result = await callTool(tool, args);
    const asked = recorder.requests.splice(0).filter(({ url }) => !url.endsWith('/token'));
    const name = `${tool} ${JSON.stringify(args)}`;
    expect.soft(result, name).toMatchObject({ ok: true });
    expect.soft(asked.map(lineOf).sort(), name).toEqual([...requests].sort());
    expect.soft(withoutTheirKey(asked), name).toEqual([]);
  }
});

test('Linear knows every field and argument that its queries name', async () => {
  const recorder = await playServices({ 'POST api.linear.app/graphql': answerAsLinear });
  const ask = async (args: UnknownRecord) => (await callTool('linear.issues', args)).text;
  expect(await ask({ action: 'teams' })).toBe('Teams:\n- ENG Engineering — team t1');
  const line = 'ENG-1 "Fix it" — In Progress — Sara — https://l.test/1';
  expect(await ask({ action: 'list', team: 'eng', mine: true, query: 'fix' })).toBe(
    `1 open issue(s):\n- ${line}`,
  );
  expect(asRecord(recorder.requests.at(-1)?.body).variables).toEqual({
    first: 25,
    filter: {
      state: { type: { nin: ['completed', 'canceled'] } },
      assignee: { isMe: { eq: true } },
      team: { key: { eq: 'ENG' } },
      title: { containsIgnoreCase: 'fix' },
    },
  });
  expect(await ask({ action: 'read', issue: 'ENG-1' })).toBe(
    `${line}\n\nIt is broken.\n\nComments:\n  Omar: Soon`,
  );
});

type Schemas = components['schemas'];

/** An answer of GitHub's, at one of its own paths. */
function github(path: keyof paths, answer: object): Record<string, object> {
  const values: Record<string, string> = { owner: 'a', repo: 'b', path: 'src/main.ts' };
  return {
    [`GET api.github.com${path.replaceAll(/\{(\w+)\}/g, (_, name: string) => values[name] ?? '7')}`]: answer,
  };
}

test("GitHub's answers are read as its own description has them", async () => {
  const pull: Some<Schemas['pull-request']> = {
    number: 7,
    title: 'Faster',
    state: 'open',
    draft: true,
    user: { login: 'sara' },
    head: { ref: 'fast' },
    base: { ref: 'main' },
    additions: 3,
    deletions: 1,
    changed_files: 1,
    html_url: 'https://g.test/7',
  };
  const run: Some<Schemas['workflow-run']> = {
    id: 7,
    name: 'CI',
    head_branch: 'main',
    status: 'completed',
    conclusion: 'failure',
    created_at: '2026-10-02T15:00:00Z',
    html_url: 'https://g.test/r',
  };
  const job: Some<Schemas['job']> = {
    name: 'test',
    status: 'completed',
    conclusion: 'failure',
    steps: [
      { name: 'Lint', conclusion: 'success' },
      { name: 'Unit', conclusion: 'failure' },
    ],
  };
  const file: Some<Schemas['content-file']> = {
    encoding: 'base64',
    content: btoa('let a;'),
    html_url: 'https://g.test/f',
  };
  const repositories: Some<Schemas['repository'][]> = [
    { full_name: 'a/b', private: true, open_issues_count: 2 },
  ];
  const issues: Some<Schemas['issue'][]> = [
    { number: 3, title: 'Slow', state: 'open', user: { login: 'omar' }, html_url: 'https://g.test/3' },
    { number: 7, title: 'Faster', pull_request: {} },
  ];
  const files: Some<Schemas['diff-entry'][]> = [{ status: 'modified', filename: 'a.ts' }];
  const recorder = await playServices({
    ...github('/user/repos', repositories),
    ...github('/repos/{owner}/{repo}/issues', issues),
    ...github('/repos/{owner}/{repo}/pulls', [pull]),
    ...github('/repos/{owner}/{repo}/pulls/{pull_number}', pull),
    ...github('/repos/{owner}/{repo}/pulls/{pull_number}/files', files),
    ...github('/repos/{owner}/{repo}/contents/{path}', file),
    ...github('/repos/{owner}/{repo}/actions/runs', { workflow_runs: [run] }),
    ...github('/repos/{owner}/{repo}/actions/runs/{run_id}', run),
    ...github('/repos/{owner}/{repo}/actions/runs/{run_id}/jobs', { jobs: [job] }),
  });
  const repo = 'https://github.com/a/b.git';
  for (const [tool, args, text] of [
    ['github.repos', { query: 'B' }, '- a/b (private) — 2 open issues/PRs'],
    ['github.issues', { action: 'list', repo }, '- #3 Slow — open, by @omar — https://g.test/3'],
    ['github.prs', { action: 'list', repo }, '- #7 Faster — open, by @sara — https://g.test/7'],
    [
      'github.prs',
      { action: 'read', repo, number: '#7' },
      '#7 Faster — open (draft), by @sara\nfast → main; +3 −1 in 1 files\nhttps://g.test/7\n\nFiles:\n  modified a.ts',
    ],
    [
      'github.code',
      { action: 'file', repo, path: 'src/main.ts' },
      'src/main.ts — https://g.test/f\n\nlet a;',
    ],
    [
      'github.code',
      { action: 'runs', repo },
      'Latest workflow runs:\n- CI on main — completed/failure — 2026-10-02 15:00 — run 7 — https://g.test/r',
    ],
    [
      'github.code',
      { action: 'run', repo, id: 7 },
      'CI on main: completed/failure — https://g.test/r\n- test: completed/failure — failed at: Unit',
    ],
  ] as const)
    expect(await callTool(tool, args)).toMatchObject({ ok: true, text });
  expect(withoutTheirKey(recorder.requests)).toEqual([]);
});
