// The Google and Notion tools, held against the requests that the services' own clients make.
import { readFileSync, rmSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { docs } from '@googleapis/docs';
import { drive } from '@googleapis/drive';
import { gmail, type gmail_v1 } from '@googleapis/gmail';
import { meet } from '@googleapis/meet';
import { sheets } from '@googleapis/sheets';
import { Client } from '@notionhq/client';
import PostalMime from 'postal-mime';
import { expect, test } from 'vitest';
import { callTool } from '../../../../../test/support/connections/all-services.ts';
import { type Answers, playServices } from '../../../../../test/support/connections/play-services.ts';
import type { RecordedRequest } from '../../../../../test/support/connections/service-recorder.ts';
import { agreeAtGoogle, installGoogle } from '../../../../../test/support/connections/use-google.ts';
import { setServerVariables } from '../../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { DOC_READ_FIELDS } from '../formats/google-files.ts';
import { buildMime } from '../formats/mail.ts';

const api = useLocalApi();

const FILE = '1AbCdEfGhIjKlMnOpQrStUv';
const PAGE = 'a1b2c3d4-e5f6-7890-abcd-ef1234567890';
const MAIL = 'gmail.googleapis.com/gmail/v1/users/me';
const DOCS = 'docs.googleapis.com/v1/documents';
const SHEETS = 'sheets.googleapis.com/v4/spreadsheets';
const DRIVE = 'www.googleapis.com/drive/v3/files';
const MEET = 'meet.googleapis.com/v2/conferenceRecords';

async function connected(answers: Answers) {
  await installGoogle(api());
  await agreeAtGoogle('scope=gmail,docs,sheets,drive,meet');
  setServerVariables(api().host.app.paths.userData, { DORVANE_NOTION_KEY: 'notion-key' });
  return playServices(answers);
}

function essence({ method, url, body }: RecordedRequest) {
  const { pathname, searchParams } = new URL(url, 'http://any.test');
  const query = [...searchParams].map(([name, value]) => `${name}=${value}`).sort();
  return {
    method,
    path: decodeURIComponent(pathname).replace(/^\/[\w-]+(?:\.[\w-]+)+(?=\/)/, ''),
    query,
    body,
  };
}

type Essence = ReturnType<typeof essence>;

/** Some requests go out together. */
function byAddress(one: Essence, other: Essence): number {
  return `${one.method} ${one.path}`.localeCompare(`${other.method} ${other.path}`);
}

/** A mail as Gmail gives it back once it was sent or saved. */
async function kept(raw: unknown, labelIds: string[]): Promise<gmail_v1.Schema$Message> {
  const { to = [], cc = [], text = '' } = await PostalMime.parse(Buffer.from(asString(raw), 'base64url'));
  const addresses = (list: typeof to) => list.map(({ address }) => address).join(', ');
  const headers = [
    { name: 'To', value: addresses(to) },
    { name: 'Cc', value: addresses(cc) },
  ];
  const body = { data: Buffer.from(text).toString('base64url') };
  return { id: 'm9', labelIds, payload: { mimeType: 'text/plain', headers, body } };
}

const DOCUMENT = {
  title: 'Plan',
  documentId: FILE,
  body: { content: [{ endIndex: 7, paragraph: { elements: [{ textRun: { content: 'Hello\n' } }] } }] },
};
const SHEET = {
  spreadsheetId: FILE,
  properties: { title: 'Budget' },
  sheets: [{ properties: { title: 'My Sheet' } }],
};

test('each action asks what the official client would ask', async () => {
  const recorder = await connected({
    [`GET ${MAIL}/messages`]: { messages: [{ id: 'm1' }] },
    [`GET ${MAIL}/messages/m1`]: {
      id: 'm1',
      payload: { parts: [{ filename: 'a.txt', body: { attachmentId: 'a1' } }] },
    },
    [`GET ${MAIL}/messages/m1/attachments/a1`]: { data: btoa('Hello') },
    [`POST ${MAIL}/messages/send`]: { id: 'm9' },
    [`POST ${MAIL}/drafts`]: { id: 'd1' },
    [`POST ${DOCS}`]: DOCUMENT,
    [`GET ${DOCS}/${FILE}`]: DOCUMENT,
    [`POST ${DOCS}/${FILE}:batchUpdate`]: {},
    [`POST ${SHEETS}`]: SHEET,
    [`GET ${SHEETS}/${FILE}`]: SHEET,
    [`GET ${SHEETS}/${FILE}/values/'My Sheet'!1:200`]: {},
    [`PUT ${SHEETS}/${FILE}/values/'My Sheet'!A1`]: {},
    [`PUT ${SHEETS}/${FILE}/values/A2:B2`]: {},
    [`POST ${SHEETS}/${FILE}/values/'My Sheet':append`]: { updates: { updatedRange: "'My Sheet'!A2:B2" } },
    [`GET ${SHEETS}/${FILE}/values/'My Sheet'!A2:B2`]: { values: [['a', '1']] },
    [`GET ${DRIVE}`]: { files: [] },
    [`POST ${DRIVE}/${FILE}/permissions`]: {},
    [`GET ${DRIVE}/${FILE}/permissions`]: { permissions: [{ emailAddress: 'Sara@x.test', role: 'writer' }] },
    'POST meet.googleapis.com/v2/spaces': { meetingUri: 'https://meet.test/a', meetingCode: 'a' },
    [`GET ${MEET}`]: {},
    [`GET ${MEET}/abc/transcripts`]: { transcripts: [{ name: 'conferenceRecords/abc/transcripts/t1' }] },
    [`GET ${MEET}/abc/transcripts/t1/entries`]: {},
    'POST api.notion.com/v1/search': { results: [] },
    'POST api.notion.com/v1/pages': { id: PAGE },
    [`GET api.notion.com/v1/pages/${PAGE}`]: {},
    [`PATCH api.notion.com/v1/blocks/${PAGE}/children`]: {},
    [`GET api.notion.com/v1/blocks/${PAGE}/children`]: { results: [] },
  });
  const at = { rootUrl: `${recorder.origin}/` };
  const { messages: mails, drafts } = gmail({ version: 'v1', ...at }).users;
  const documents = docs({ version: 'v1', ...at }).documents;
  const { spreadsheets } = sheets({ version: 'v4', ...at });
  const files = drive({ version: 'v3', ...at });
  const notion = new Client({ auth: 'notion-key', baseUrl: `${recorder.origin}/api.notion.com` });
  const meetings = meet({ version: 'v2', ...at });
  const readDoc = () => documents.get({ documentId: FILE, fields: DOC_READ_FIELDS });
  const readMail = (id: string) => () => mails.get({ userId: 'me', id, format: 'full' });
  const mail = { to: ['sara@x.test'], subject: 'الخميس', body: 'نعم' };
  const raw = buildMime(mail);
  const toNobody = { subject: mail.subject, body: mail.body };
  const children = [
    {
      object: 'block' as const,
      type: 'bulleted_list_item' as const,
      bulleted_list_item: { rich_text: [{ type: 'text' as const, text: { content: 'milk' } }] },
    },
  ];
  const readBlocks = () => notion.blocks.children.list({ block_id: PAGE, page_size: 100 });

  const cases: [tool: string, args: UnknownRecord, official: (() => Promise<unknown>)[]][] = [
    [
      'gmail.messages',
      { action: 'list', query: 'from:sara & café', limit: 5 },
      [
        () => mails.list({ userId: 'me', q: 'from:sara & café', maxResults: 5 }),
        () =>
          mails.get({
            userId: 'me',
            id: 'm1',
            format: 'metadata',
            metadataHeaders: ['From', 'Reply-To', 'To', 'Cc', 'Delivered-To', 'Subject', 'Date'],
          }),
      ],
    ],
    ['gmail.messages', { action: 'read', id: 'm1' }, [readMail('m1')]],
    [
      'gmail.messages',
      { action: 'attachment', id: 'm1' },
      [readMail('m1'), () => mails.attachments.get({ userId: 'me', messageId: 'm1', id: 'a1' })],
    ],
    [
      'gmail.messages',
      { action: 'draft', ...mail },
      [
        () => drafts.create({ userId: 'me', requestBody: { message: { raw } } }),
        () => drafts.get({ userId: 'me', id: 'd1', format: 'full' }),
      ],
    ],
    [
      'gmail.messages',
      { action: 'draft', ...toNobody },
      [
        () =>
          drafts.create({
            userId: 'me',
            requestBody: { message: { raw: buildMime({ ...toNobody, to: [] }) } },
          }),
        () => drafts.get({ userId: 'me', id: 'd1', format: 'full' }),
      ],
    ],
    [
      'gmail.messages',
      { action: 'send', ...mail },
      [() => mails.send({ userId: 'me', requestBody: { raw } }), readMail('m9')],
    ],
    ['google.docs', { action: 'read', document: FILE }, [readDoc]],
    [
      'google.docs',
      { action: 'create', title: 'Plan', text: 'Hello' },
      [
        () => documents.create({ requestBody: { title: 'Plan' } }),
        () =>
          documents.batchUpdate({
            documentId: FILE,
            requestBody: { requests: [{ insertText: { location: { index: 1 }, text: 'Hello' } }] },
          }),
        readDoc,
      ],
    ],
    [
      'google.docs',
      { action: 'append', document: FILE, text: 'More' },
      [
        readDoc,
        () =>
          documents.batchUpdate({
            documentId: FILE,
            requestBody: { requests: [{ insertText: { location: { index: 6 }, text: '\nMore' } }] },
          }),
        readDoc,
      ],
    ],
    [
      'google.sheets',
      { action: 'append', spreadsheet: FILE, rows: [['a', 1]] },
      [
        () => spreadsheets.get({ spreadsheetId: FILE, fields: 'properties.title,sheets.properties.title' }),
        () =>
          spreadsheets.values.append({
            spreadsheetId: FILE,
            range: "'My Sheet'",
            valueInputOption: 'USER_ENTERED',
            insertDataOption: 'INSERT_ROWS',
            requestBody: { values: [['a', '1']] },
          }),
        () =>
          spreadsheets.values.get({
            spreadsheetId: FILE,
            range: "'My Sheet'!A2:B2",
            valueRenderOption: 'FORMULA',
          }),
      ],
    ],
    [
      'google.sheets',
      { action: 'read', spreadsheet: FILE },
      [
        () =>
          spreadsheets.get({
            spreadsheetId: FILE,
            fields: 'properties.title,sheets.properties(title,gridProperties(rowCount,columnCount))',
          }),
        () => spreadsheets.values.get({ spreadsheetId: FILE, range: "'My Sheet'!1:200" }),
      ],
    ],
    [
      'google.sheets',
      { action: 'create', title: 'Budget', rows: [['a']] },
      [
        () => spreadsheets.create({ requestBody: { properties: { title: 'Budget' } } }),
        () =>
          spreadsheets.values.update({
            spreadsheetId: FILE,
            range: "'My Sheet'!A1",
            valueInputOption: 'USER_ENTERED',
            requestBody: { values: [['a']] },
          }),
        () =>
          spreadsheets.values.get({
            spreadsheetId: FILE,
            range: "'My Sheet'",
            valueRenderOption: 'FORMULA',
          }),
      ],
    ],
    [
      'google.sheets',
      { action: 'update', spreadsheet: FILE, range: 'A2:B2', rows: [['a']] },
      [
        () => spreadsheets.get({ spreadsheetId: FILE, fields: 'properties.title,sheets.properties.title' }),
        () =>
          spreadsheets.values.update({
            spreadsheetId: FILE,
            range: 'A2:B2',
            valueInputOption: 'USER_ENTERED',
            requestBody: { values: [['a']] },
          }),
        () => spreadsheets.values.get({ spreadsheetId: FILE, range: 'A2:B2', valueRenderOption: 'FORMULA' }),
      ],
    ],
    [
      'google.drive',
      { action: 'search', query: "Budget's" },
      // Nothing is called so, and it may be spelt otherwise.
      [
        { q: String.raw`trashed = false and name contains 'Budget\'s'`, pageSize: 30 },
        { q: 'trashed = false', pageSize: 1000 },
      ].map((query) => () => {
        const fields = 'files(id,name,mimeType,webViewLink,modifiedTime)';
        return files.files.list({ ...query, orderBy: 'modifiedTime desc', fields });
      }),
    ],
    [
      'google.drive',
      { action: 'share', file: FILE, email: 'Sara@x.test', role: 'writer' },
      [
        () =>
          files.permissions.create({
            fileId: FILE,
            sendNotificationEmail: true,
            fields: 'id,emailAddress,role',
            requestBody: { type: 'user', role: 'writer', emailAddress: 'sara@x.test' },
          }),
        () => files.permissions.list({ fileId: FILE, fields: 'permissions(id,emailAddress,role)' }),
      ],
    ],
    ['google.meet', { action: 'create' }, [() => meetings.spaces.create({ requestBody: {} })]],
    ['google.meet', { action: 'records' }, [() => meetings.conferenceRecords.list({ pageSize: 10 })]],
    [
      'google.meet',
      { action: 'transcript', record: 'conferenceRecords/abc' },
      [
        () => meetings.conferenceRecords.transcripts.list({ parent: 'conferenceRecords/abc' }),
        () =>
          meetings.conferenceRecords.transcripts.entries.list({
            parent: 'conferenceRecords/abc/transcripts/t1',
            pageSize: 100,
          }),
        () =>
          meetings.conferenceRecords.participants.list({ parent: 'conferenceRecords/abc', pageSize: 100 }),
      ],
    ],
    [
      'notion.pages',
      { action: 'search', query: 'Plan' },
      [() => notion.search({ query: 'Plan', page_size: 20 })],
    ],
    [
      'notion.pages',
      { action: 'append', page: PAGE, text: '- milk' },
      [() => notion.blocks.children.append({ block_id: PAGE, children }), readBlocks],
    ],
    [
      'notion.pages',
      { action: 'read', page: PAGE },
      [() => notion.pages.retrieve({ page_id: PAGE }), readBlocks],
    ],
    [
      'notion.pages',
      { action: 'create', parent: PAGE, title: 'Plan', text: '- milk' },
      [
        () =>
          notion.pages.create({
            parent: { page_id: PAGE },
            properties: { title: { title: [{ type: 'text', text: { content: 'Plan' } }] } },
            children,
          }),
        () => notion.pages.retrieve({ page_id: PAGE }),
        readBlocks,
      ],
    ],
  ];
  for (const [tool, args, official] of cases) {
    recorder.requests.length = 0;
    const result = await callTool(tool, args);
    const ours = recorder.requests.splice(0).map(essence).sort(byAddress);
    // Only what they ask counts: the official clients know no path below a host.
    for (const ask of official) await ask().catch(() => {});
    expect(ours, `${tool} ${JSON.stringify(args)}: ${result.text}`).toEqual(
      recorder.requests.map(essence).sort(byAddress),
    );
  }
});

test('a mail is answered in its thread, and counts as sent once it is in Sent', async () => {
  let sent: UnknownRecord = {};
  let isKept = true;
  const headers = [
    { name: 'From', value: 'Sara Adel <Sara@x.test>' },
    { name: 'To', value: 'nora@home.test, Omar <omar@x.test>' },
    { name: 'Subject', value: 'الفاتورة' },
    { name: 'Message-ID', value: '<1@x>' },
    { name: 'References', value: '<0@x>' },
  ];
  await connected({
    [`GET ${MAIL}/settings/sendAs`]: { sendAs: [{ sendAsEmail: 'Nora@home.test' }] },
    [`GET ${MAIL}/messages/m1`]: { id: 'm1', threadId: 't1', payload: { headers } },
    [`GET ${MAIL}/messages/m2`]: {
      id: 'm2',
      labelIds: ['SENT'],
      payload: {
        headers: [
          { name: 'From', value: 'nora@home.test' },
          { name: 'To', value: '"Adel, Sara" <sara@x.test>' },
          { name: 'Cc', value: 'omar@x.test, nora+copy@home.test' },
        ],
      },
    },
    [`POST ${MAIL}/messages/send`]: ({ body }: RecordedRequest) => {
      sent = asRecord(body);
      return { id: 'm9' };
    },
    [`GET ${MAIL}/messages/m9`]: () => (isKept ? sentCopy : {}),
  });
  const answer = { to: ['sara@x.test'], cc: ['omar@x.test'], subject: '', body: 'شكرًا' };
  const sentCopy = await kept(buildMime(answer), ['SENT']);
  const reply = { action: 'reply', id: 'm1', body: 'شكرًا', all: true };
  expect(await callTool('gmail.messages', reply)).toMatchObject({
    readBack: { detail: 'message m9', proves: 'sent' },
    text: expect.stringContaining('Replied to sara@x.test, omar@x.test: "Re: الفاتورة"'),
  });
  expect(sent.threadId).toBe('t1');
  const mail = await PostalMime.parse(Buffer.from(asString(sent.raw), 'base64url'));
  expect(mail).toMatchObject({ subject: 'Re: الفاتورة', inReplyTo: '<1@x>', references: '<0@x> <1@x>' });
  expect(mail.text?.trim()).toBe('شكرًا');

  // Following up on a mail of the user's own.
  expect(await callTool('gmail.messages', { ...reply, id: 'm2' })).toMatchObject({
    readBack: { proves: 'sent' },
    text: expect.stringContaining('Replied to sara@x.test, omar@x.test:'),
  });

  isKept = false;
  const dropped = await callTool('gmail.messages', reply);
  expect(dropped).toMatchObject({ ok: true, text: expect.stringContaining('NOT CONFIRMED') });
  expect(dropped.readBack).toBeUndefined();
});

test('free time is promised only as far as the events were read', async () => {
  await installGoogle(api());
  await agreeAtGoogle('scope=calendar');
  const event = (day: string) => ({
    id: day,
    summary: 'Busy',
    start: { dateTime: new Date(`${day}T10:00:00`).toISOString() },
    end: { dateTime: new Date(`${day}T11:00:00`).toISOString() },
  });
  await playServices({
    'GET www.googleapis.com/calendar/v3/calendars/primary/events': {
      items: [event('2026-10-05'), event('2026-10-06')],
    },
  });
  const week = { timeMin: '2026-10-05', timeMax: '2026-10-09', free: true };
  const { text } = await callTool('calendar.list', { ...week, maxResults: 2 });
  expect(text).toContain('- Tue 2026-10-06 09:00–10:00 (1h)');
  expect(text).not.toContain('2026-10-07');
  expect(text).toContain('this covers the time until 2026-10-06 10:00 only');
  expect((await callTool('calendar.list', week)).text).toContain('2026-10-08 09:00–18:00');
});

test('a list of mails takes two round trips, however long it is', async () => {
  const ids = Array.from({ length: 25 }, (_, at) => `m${at}`);
  const { promise: allAsked, resolve } = Promise.withResolvers<void>();
  let asked = 0;
  const answerTogether = (id: string) => async () => {
    if (++asked === ids.length) resolve();
    await allAsked;
    return { id };
  };
  await connected({
    [`GET ${MAIL}/messages`]: { messages: ids.map((id) => ({ id })) },
    ...Object.fromEntries(ids.map((id) => [`GET ${MAIL}/messages/${id}`, answerTogether(id)])),
  });
  const { text } = await callTool('gmail.messages', { action: 'list', limit: 25 });
  expect(text).toMatch(/^25 message\(s\) for "in:inbox"/);
});

test("an attachment is nobody else's to read, and follows no link that another user left", async () => {
  await connected({
    [`GET ${MAIL}/messages/m1`]: {
      payload: { parts: [{ filename: 'a.txt', body: { attachmentId: 'a1' } }] },
    },
    [`GET ${MAIL}/messages/m1/attachments/a1`]: { data: btoa('Hello') },
  });
  const { temp, home } = api().host.app.paths;
  const [saved, own] = [join(temp, 'Dorvane mail', 'm1-a.txt'), join(home, 'own.txt')];
  const save = () => callTool('gmail.messages', { action: 'attachment', id: 'm1' });
  await save();
  if (process.platform !== 'win32')
    expect([dirname(saved), saved].map((path) => statSync(path).mode & 0o77)).toEqual([0, 0]);

  writeFileSync(own, 'mine');
  rmSync(saved);
  symlinkSync(own, saved);
  await save();
  expect([own, saved].map((path) => readFileSync(path, 'utf8'))).toEqual(['mine', 'Hello']);
});
