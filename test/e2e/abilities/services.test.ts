// The tools of connected services in the built program, against stand-ins for the services.
import type { ServerResponse } from 'node:http';
import { json } from 'node:stream/consumers';
import PostalMime, { type Email } from 'postal-mime';
import type { AgentDesk } from '../../../src/shared/agent/run.ts';
import { asRecord, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  steps,
  turnCalls,
} from '../../support/agent/replies.ts';
import { CREDENTIALS } from '../../support/connections/credentials.ts';
import { startGoogleStandIn } from '../../support/connections/google-stand-in.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { setServerVariables } from '../../support/local-api/data-folder.ts';

const FILE = '1AbCdEfGhIjKlMnOpQrStUv';
const DOCUMENTS = 'docs.googleapis.com/v1/documents';
const GOOGLE_CLIENT = {
  DORVANE_GOOGLE_CLIENT_ID: 'client-1.apps.test',
  DORVANE_GOOGLE_CLIENT_SECRET: 'GOCSPX-secret',
};

/** A look into each service, and the host that it must reach. */
const LOOKS: readonly [tool: string, args: UnknownRecord, host: string][] = [
  ['calendar.list', { timeMin: '2026-10-02' }, 'www.googleapis.com/calendar'],
  ['google.docs', { action: 'read', document: FILE }, 'docs.googleapis.com'],
  ['google.sheets', { action: 'read', spreadsheet: FILE }, 'sheets.googleapis.com'],
  ['google.drive', { action: 'list' }, 'www.googleapis.com/drive'],
  ['google.meet', { action: 'records' }, 'meet.googleapis.com'],
  ['notion.pages', { action: 'search' }, 'api.notion.com'],
  ['slack.messages', { action: 'people' }, 'slack.com/api/users.list'],
  ['discord.messages', { action: 'read', channel: '123456789012345678' }, 'discord.com'],
  ['trello.cards', { action: 'boards' }, 'api.trello.com'],
  ['asana.tasks', { action: 'workspaces' }, 'app.asana.com'],
  ['linear.issues', { action: 'teams' }, 'api.linear.app'],
  ['zoom.meetings', { action: 'list' }, 'api.zoom.us'],
  ['stripe.data', { what: 'balance' }, 'api.stripe.com'],
  ['shopify.store', { what: 'shop' }, 'acme.myshopify.com'],
  ['x.posts', { action: 'mine' }, 'api.x.com'],
  ['dropbox.files', { action: 'list' }, 'api.dropboxapi.com/2'],
  ['todoist.tasks', { action: 'projects' }, 'api.todoist.com'],
  ['clickup.tasks', { action: 'workspaces' }, 'api.clickup.com'],
  ['airtable.records', { action: 'bases' }, 'api.airtable.com'],
  ['hubspot.crm', { action: 'deals' }, 'api.hubapi.com'],
  ['jira.issues', { action: 'projects' }, 'acme.atlassian.net'],
  ['figma.files', { action: 'comments', file: 'AbCdEfGhIj12' }, 'api.figma.com'],
];

function answer(response: ServerResponse, body: unknown): void {
  response.writeHead(200, { 'content-type': 'application/json' }).end(JSON.stringify(body));
}

test('a run looks into every connected service, and answers a mail as the user left it on the card', async ({
  launch,
  desktop,
  outside,
  provider,
}) => {
  test.slow();
  answerSideCalls(provider);
  const google = await startGoogleStandIn();
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS },
    env: google.environment,
  });
  const page = await app.page();
  setServerVariables(desktop.userData, { ...CREDENTIALS, ...GOOGLE_CLIENT });
  await page.evaluate("dorvane.integrations.connect('google:calendar,gmail,meet,docs,sheets,drive')");
  const consent = await until('the consent page', () => desktop.opened()[0]);
  expect(await (await fetch(consent)).text()).toContain('Google is connected');
  await showRoute(page, 'integrations');
  await expect(page.getByText(/Slack and Notion\.$/)).toBeVisible();

  outside.answer('', (_request, response) =>
    answer(response, { ok: true, access_token: 'short-lived', expires_in: 14_400, data: { id: '5' } }),
  );
  const mails = 'gmail.googleapis.com/gmail/v1/users/me/messages';
  const mail = (from: string, to: string, more: object = {}) => ({
    payload: {
      headers: [
        { name: 'From', value: from },
        { name: 'To', value: to },
        { name: 'Subject', value: 'موعد الخميس' },
        { name: 'Message-ID', value: '<1@x>' },
      ],
      ...more,
    },
  });
  let sent: Email | undefined;
  outside.answer(mails, (_request, response) => answer(response, { messages: [{ id: 'm1' }] }));
  outside.answer(`${mails}/m1`, (_request, response) =>
    answer(response, { id: 'm1', ...mail('Sara <sara@x.test>', 'nora@home.test') }),
  );
  outside.answer(`${mails}/send`, async (request, response) => {
    const { raw } = asRecord(await json(request));
    sent = await PostalMime.parse(Buffer.from(asString(raw), 'base64url'));
    answer(response, { id: 'm2' });
  });
  outside.answer(`${mails}/m2`, (_request, response) => {
    const body = { data: Buffer.from(sent?.text ?? '').toString('base64url') };
    const copy = mail('nora@home.test', 'sara@x.test', { mimeType: 'text/plain', body });
    answer(response, { id: 'm2', labelIds: ['SENT'], ...copy });
  });
  outside.answer(DOCUMENTS, (_request, response) => answer(response, { documentId: FILE }));

  const batches = Array.from({ length: Math.ceil(LOOKS.length / 6) }, (_, at) =>
    LOOKS.slice(at * 6, at * 6 + 6),
  );
  provider.chat.next(
    ...batches.map((batch) => steps(...batch.map(([tool, args]): [string, UnknownRecord] => [tool, args]))),
    step('gdocs.save', { text: '# Plan\n\n- Tea' }),
    step('gmail.messages', { action: 'list', query: 'from:sara' }),
    step('gmail.messages', { action: 'read', id: 'm1' }),
    step('gmail.messages', { action: 'reply', id: 'm1', body: 'Yes.' }),
    done('Answered.'),
  );
  await page.evaluate('dorvane.agent.start("reply to the email from Sara about Thursday saying yes")');
  const card = await until('the card', async () => {
    const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
    return runs.find(({ confirm }) => confirm)?.confirm;
  });
  expect(LOOKS.filter(([, , host]) => !outside.requests.some((request) => request.startsWith(host)))).toEqual(
    [],
  );
  await page.evaluate(`dorvane.agent.confirm("${card.id}", true, "نعم، الخميس يناسبني.")`);
  const run = await until('the end', async () => {
    const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
    return runs.find(({ phase }) => phase === 'done' || phase === 'error');
  });
  expect(run).toMatchObject({ phase: 'done', result: 'Answered.' });
  expect(sent).toMatchObject({ subject: 'Re: موعد الخميس', inReplyTo: '<1@x>' });
  expect(sent?.text?.trim()).toBe('نعم، الخميس يناسبني.');
  expect(JSON.stringify(turnCalls(provider)[0]?.messages)).toContain('- Slack is connected: slack.messages');
  expect(outside.requests).toContain(`${DOCUMENTS}/${FILE}:batchUpdate`);
  await google.stop();
});
