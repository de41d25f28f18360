// Every write of the services' tools, through the real relay to small stand-ins: it counts as done only when it can be
// read back. A new action that writes gets a row here.
import type { calendar_v3 } from '@googleapis/calendar';
import type { docs_v1 } from '@googleapis/docs';
import type { drive_v3 } from '@googleapis/drive';
import type { gmail_v1 } from '@googleapis/gmail';
import type { sheets_v4 } from '@googleapis/sheets';
import { expect, test } from 'vitest';
import { withTools } from '../../../../test/support/agent/tools.ts';
import { callTool, useServices, withoutTheirKey } from '../../../../test/support/connections/all-services.ts';
import { answerAsLinear, isLinearWrite } from '../../../../test/support/connections/linear-stand-in.ts';
import {
  type Answer,
  type Answers,
  playServices,
  requestName,
} from '../../../../test/support/connections/play-services.ts';
import type { RecordedRequest } from '../../../../test/support/connections/service-recorder.ts';
import { agreeAtGoogle, installGoogle } from '../../../../test/support/connections/use-google.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { asRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { cardWords } from '../../agent/loop/reply/card-list.ts';
import { risky } from '../../agent/tools/guards.ts';
import { calendarTools } from './google/calendar.ts';

const api = useLocalApi();
useServices();

const PAGE = 'a1b2c3d4-e5f6-7890-abcd-ef1234567890';
const TITLE = {
  properties: { title: { type: 'title', title: [{ plain_text: 'Plan' }] } },
  url: 'https://n.test/p',
};
const LINES = {
  results: [{ id: 'b', type: 'paragraph', paragraph: { rich_text: [{ plain_text: 'First words' }] } }],
};
const LINEAR = 'POST api.linear.app/graphql';
const CARD = { id: 'card12345', name: 'Milk', shortUrl: 'https://t.test/c', idList: 'list12345' };
const TASK = { gid: '12345678', name: 'Call', completed: true, permalink_url: 'https://a.test/1' };

const FILE = '1AbCdEfGhIjKlMnOpQrStUv';
const MAIL = 'gmail.googleapis.com/gmail/v1/users/me';
const EVENTS = 'www.googleapis.com/calendar/v3/calendars/primary/events';
const DOCS = 'docs.googleapis.com/v1/documents';
const SHEETS = 'sheets.googleapis.com/v4/spreadsheets';
const SHARING = `www.googleapis.com/drive/v3/files/${FILE}/permissions`;
const DOC_LINK = `https://docs.google.com/document/d/${FILE}/edit`;
const SHEET_LINK = `https://docs.google.com/spreadsheets/d/${FILE}/edit`;

const EVENT: calendar_v3.Schema$Event = {
  id: 'e1',
  summary: 'Dinner',
  start: { dateTime: '2026-10-02T19:00:00Z' },
  end: { dateTime: '2026-10-02T21:00:00Z' },
  attendees: [{ email: 'Sara@x.test' }],
  htmlLink: 'https://c.test/e1',
};
const MESSAGE: gmail_v1.Schema$Message = {
  id: 'm9',
  labelIds: ['SENT'],
  payload: {
    mimeType: 'text/plain',
    headers: [{ name: 'To', value: 'Sara <sara@x.test>' }],
    body: { data: btoa('See you there') },
  },
};
const DOCUMENT: docs_v1.Schema$Document = {
  documentId: FILE,
  title: 'Plan',
  body: { content: [{ endIndex: 7, paragraph: { elements: [{ textRun: { content: 'Hello\n' } }] } }] },
};
const SHEET: sheets_v4.Schema$Spreadsheet = {
  spreadsheetId: FILE,
  properties: { title: 'Budget' },
  sheets: [{ properties: { title: "Nora's" } }],
};
const CELLS: sheets_v4.Schema$ValueRange = { values: [['a', '=1+1']] };
const SHARED: drive_v3.Schema$PermissionList = {
  permissions: [{ emailAddress: 'Sara@x.test', role: 'reader' }],
};

interface Write {
  args: UnknownRecord;
  /** The request that changes something. */
  write: string;
  answers: Answers;
  /** Of the proof. */
  detail: string;
  /** It reached other people. */
  sent?: true;
}

const JIRA = 'acme.atlassian.net/rest/api/3';
const WRITES: readonly (readonly [tool: string, write: Write])[] = [
  [
    'calendar.create',
    {
      args: { summary: 'Dinner', start: '2026-10-02T19:00:00Z', attendees: 'sara@x.test' },
      write: `POST ${EVENTS}`,
      answers: { [`POST ${EVENTS}`]: EVENT, [`GET ${EVENTS}/e1`]: EVENT },
      detail: 'event e1 — https://c.test/e1',
      sent: true,
    },
  ],
  [
    'calendar.update',
    {
      args: { eventId: 'e1', summary: 'Dinner' },
      write: `PATCH ${EVENTS}/e1`,
      answers: { [`PATCH ${EVENTS}/e1`]: EVENT, [`GET ${EVENTS}/e1`]: EVENT },
      detail: 'event e1 — https://c.test/e1',
    },
  ],
  [
    'gmail.messages',
    {
      args: { action: 'draft', to: 'sara@x.test', body: 'See you there' },
      write: `POST ${MAIL}/drafts`,
      answers: { [`POST ${MAIL}/drafts`]: { id: 'd1' }, [`GET ${MAIL}/drafts/d1`]: { message: MESSAGE } },
      detail: 'draft d1',
    },
  ],
  [
    'gmail.messages',
    {
      args: { action: 'send', to: ['sara@x.test'], subject: 'Dinner', body: 'See you there' },
      write: `POST ${MAIL}/messages/send`,
      answers: { [`POST ${MAIL}/messages/send`]: { id: 'm9' }, [`GET ${MAIL}/messages/m9`]: MESSAGE },
      detail: 'message m9',
      sent: true,
    },
  ],
  [
    'google.docs',
    {
      args: { action: 'create', title: 'Plan', text: 'Hello' },
      write: `POST ${DOCS}/${FILE}:batchUpdate`,
      answers: {
        [`POST ${DOCS}`]: DOCUMENT,
        [`POST ${DOCS}/${FILE}:batchUpdate`]: {},
        [`GET ${DOCS}/${FILE}`]: DOCUMENT,
      },
      detail: DOC_LINK,
    },
  ],
  [
    'google.docs',
    {
      args: { action: 'append', document: DOC_LINK, text: 'Hello' },
      write: `POST ${DOCS}/${FILE}:batchUpdate`,
      answers: { [`POST ${DOCS}/${FILE}:batchUpdate`]: {}, [`GET ${DOCS}/${FILE}`]: DOCUMENT },
      detail: DOC_LINK,
    },
  ],
  [
    'google.sheets',
    {
      args: { action: 'create', title: 'Budget', rows: [['a', '=1+1']] },
      write: `PUT ${SHEETS}/${FILE}/values/'Nora''s'!A1`,
      answers: {
        [`POST ${SHEETS}`]: SHEET,
        [`PUT ${SHEETS}/${FILE}/values/'Nora''s'!A1`]: {},
        [`GET ${SHEETS}/${FILE}/values/'Nora''s'`]: CELLS,
      },
      detail: SHEET_LINK,
    },
  ],
  [
    'google.sheets',
    {
      args: { action: 'append', spreadsheet: SHEET_LINK, values: [['a', '=1+1']] },
      write: `POST ${SHEETS}/${FILE}/values/'Nora''s':append`,
      answers: {
        [`GET ${SHEETS}/${FILE}`]: SHEET,
        [`POST ${SHEETS}/${FILE}/values/'Nora''s':append`]: { updates: { updatedRange: "'Nora''s'!A2:B2" } },
        [`GET ${SHEETS}/${FILE}/values/'Nora''s'!A2:B2`]: CELLS,
      },
      detail: SHEET_LINK,
    },
  ],
  [
    'google.sheets',
    {
      args: { action: 'update', spreadsheet: FILE, range: 'A2:B2', rows: [['a', '=1+1']] },
      write: `PUT ${SHEETS}/${FILE}/values/A2:B2`,
      answers: {
        [`GET ${SHEETS}/${FILE}`]: SHEET,
        [`PUT ${SHEETS}/${FILE}/values/A2:B2`]: {},
        [`GET ${SHEETS}/${FILE}/values/A2:B2`]: CELLS,
      },
      detail: SHEET_LINK,
    },
  ],
  [
    'google.drive',
    {
      args: { action: 'share', file: FILE, email: 'sara@x.test' },
      write: `POST ${SHARING}`,
      answers: { [`POST ${SHARING}`]: {}, [`GET ${SHARING}`]: SHARED },
      detail: `file ${FILE}`,
      sent: true,
    },
  ],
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
      detail: 'https://t.test/c',
    },
  ],
  [
    'trello.cards',
    {
      args: { action: 'move', card: 'card12345', list: 'list12345' },
      write: 'PUT api.trello.com/1/cards/card12345',
      answers: { 'PUT api.trello.com/1/cards/card12345': CARD, 'GET api.trello.com/1/cards/card12345': CARD },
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
      detail: 'task 12345678',
    },
  ],
  [
    'asana.tasks',
    {
      args: {
        action: 'comment',
        task: 'https://app.asana.com/1/11111/project/22222/task/12345678/comment/33333?focus=true',
        text: 'Hello',
      },
      write: 'POST app.asana.com/api/1.0/tasks/12345678/stories',
      answers: {
        'POST app.asana.com/api/1.0/tasks/12345678/stories': { data: { gid: '9' } },
        'GET app.asana.com/api/1.0/stories/9': { data: { text: 'Hello' } },
      },
      detail: 'story 9',
      sent: true,
    },
  ],
  [
    'linear.issues',
    {
      args: { action: 'create', title: 'Fix it' },
      write: LINEAR,
      answers: { [LINEAR]: answerAsLinear },
      detail: 'https://l.test/1',
      sent: true,
    },
  ],
  [
    'linear.issues',
    {
      args: { action: 'update', issue: 'https://linear.app/x/issue/ENG-1/fix-it', state: 'in progress' },
      write: LINEAR,
      answers: { [LINEAR]: answerAsLinear },
      detail: 'https://l.test/1',
    },
  ],
  [
    'linear.issues',
    {
      args: { action: 'comment', issue: 'ENG-1', text: 'Hello there' },
      write: LINEAR,
      answers: { [LINEAR]: answerAsLinear },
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
      detail: 'https://g.test/3',
      sent: true,
    },
  ],
];

async function connectGoogle(): Promise<void> {
  await installGoogle(api());
  await agreeAtGoogle('scope=calendar,gmail,docs,sheets,drive');
}

test('a write is proved by reading it back', async () => {
  await connectGoogle();
  for (const [tool, { args, write, answers, detail, sent }] of WRITES) {
    const recorder = await playServices(answers);
    const result = await callTool(tool, args);
    const name = `${tool} ${JSON.stringify(args)}: ${result.text}`;
    expect.soft(result, name).toMatchObject({ ok: true, readBack: { detail, proves: sent ? 'sent' : null } });
    expect.soft(result.text, name).not.toContain('NOT CONFIRMED');
    expect.soft(recorder.requests.map(requestName), name).toContain(write);
    expect.soft(withoutTheirKey(recorder.requests), name).toEqual([]);
  }
});

test('a write that its service drops is neither proved nor repeated', async () => {
  await connectGoogle();
  for (const [tool, row] of WRITES) {
    let writes = 0;
    const isWrite = (request: RecordedRequest) =>
      requestName(request) === row.write && (row.write !== LINEAR || isLinearWrite(request));
    const answers = Object.entries(row.answers).map(([name, answer]): [string, Answer] => [
      name,
      (request: RecordedRequest) => {
        if (isWrite(request)) writes++;
        else if (writes > 0) return {};
        return typeof answer === 'function' ? answer(request) : answer;
      },
    ]);
    await playServices(Object.fromEntries(answers));
    const result = await callTool(tool, row.args);
    const name = `${tool} ${JSON.stringify(row.args)}`;
    const text = expect.stringContaining('\nNOT CONFIRMED: ');
    expect.soft(result, name).toMatchObject({ ok: true, unconfirmed: true, text });
    expect.soft(result.readBack, name).toBeUndefined();
    expect.soft(writes, name).toBe(1);
  }
});

test('a refused argument sends no write', async () => {
  const answers = Object.assign({}, ...WRITES.map(([, row]) => row.answers)) as Answers;
  const recorder = await playServices(answers);
  // The calendar's tools leave out what they do not know, and say so.
  const strict = WRITES.filter(([tool]) => !tool.startsWith('calendar.'));
  for (const [tool, { args }] of strict)
    expect(await callTool(tool, { ...args, force: 'yes' })).toMatchObject({
      ok: false,
      error: { code: 'BAD_ARGS' },
    });
  const writes = WRITES.map(([, { write }]) => write).filter((name) => name !== LINEAR);
  expect(recorder.requests.map(requestName).filter((name) => writes.includes(name))).toEqual([]);
  expect(recorder.requests.filter(isLinearWrite)).toEqual([]);
});

test('an event counts as deleted once it is gone, and as no more than asked for while it is there', async () => {
  let isKept = false;
  await connectGoogle();
  await playServices({
    [`DELETE ${EVENTS}/e1`]: {},
    [`GET ${EVENTS}/e1`]: () => ({ ...EVENT, status: isKept ? 'confirmed' : 'cancelled' }),
  });
  const remove = async () => (await callTool('calendar.delete', { eventId: 'e1' })).text;
  expect(await remove()).toBe('Deleted event e1 — reading it back by id shows it cancelled.');
  isKept = true;
  expect(await remove()).toContain('NOT CONFIRMED: reading it back by id still finds "Dinner"');
});

test('a task that comes again is completed once its day has moved on', async () => {
  const due = { string: 'every day', is_recurring: true };
  let date = '2026-10-02';
  const task = 'api.todoist.com/api/v1/tasks/5';
  await playServices({
    [`GET ${task}`]: () => ({ content: 'Water the plants', checked: false, due: { ...due, date } }),
    [`POST ${task}/close`]: () => ({ closed: (date = '2026-10-03') }),
  });
  const complete = async () => (await callTool('todoist.tasks', { action: 'complete', task: '5' })).text;
  expect(await complete()).toContain('for this time; it comes again on 2026-10-03');
  expect(await complete()).toContain('NOT CONFIRMED');
});

test('an event that is given another start keeps its length', async () => {
  await connectGoogle();
  const patched: unknown[] = [];
  let event: calendar_v3.Schema$Event = EVENT;
  await playServices({
    [`GET ${EVENTS}/e1`]: () => event,
    [`PATCH ${EVENTS}/e1`]: ({ body }) => patched.push(asRecord(body).end) && event,
  });
  const move = (start: string) => callTool('calendar.update', { eventId: 'e1', start });
  await move('2026-10-03T22:30');
  await move('2026-10-03T22:30:00+02:00');
  event = { ...EVENT, start: { date: '2026-10-02' }, end: { date: '2026-10-04' } };
  await move('2026-10-31');
  expect(patched).toMatchObject([
    { dateTime: '2026-10-04T00:30:00' },
    { dateTime: '2026-10-03T22:30:00.000Z' },
    { date: '2026-11-02' },
  ]);
});

test('only an event without guests is changed without asking, once it was read', async () => {
  const own = { ...EVENT, id: 'own', summary: 'Dentist', attendees: undefined };
  await connectGoogle();
  await playServices({ [`GET ${EVENTS}`]: { items: [EVENT, own] } });
  withTools(...calendarTools);
  const asks = (args: UnknownRecord) => risky('calendar.update', args);
  expect(asks({ eventId: 'own' })).toBe(true);
  await callTool('calendar.list', { timeMin: '2026-10-02' });
  expect(asks({ eventId: 'own' })).toBe(false);
  expect(asks({ eventId: 'own', attendees: ['sara@x.test'] })).toBe(true);
  expect(asks({ eventId: 'e1' })).toBe(true);
  expect(
    cardWords([{ tool: 'calendar.update', args: { eventId: 'e1', start: '2026-10-03T19:00' } }]).list,
  ).toContain('event: Dinner, 2026-10-02T19:00');
  const toldOf = (eventId: string, ...attendees: string[]) =>
    cardWords([{ tool: 'calendar.update', args: { eventId, attendees } }]).list;
  expect(toldOf('e1', 'omar@x.test')).toContain('no longer invited: Sara@x.test');
  expect(toldOf('e1')).toContain('no longer invited: Sara@x.test');
  expect(toldOf('e1', 'sara@x.test', 'omar@x.test')).not.toContain('no longer');
  expect(toldOf('unread', 'omar@x.test')).toContain('nobody else stays invited');
});
