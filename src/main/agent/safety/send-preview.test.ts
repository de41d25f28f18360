import { beforeEach, expect, test } from 'vitest';
import { messageTools } from '../../../../test/support/agent/message-tools.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { mcpSends } from '../../../shared/agent/safety/mcp-reach.ts';
import { initialsOf } from '../../../shared/agent/safety/send-labels.ts';
import { applySendEdit, besidePreview, sendPreviewFor, stepsBeside } from './send-preview.ts';

beforeEach(() => withTools(...messageTools));

const step = (tool: string, args = {}) => ({ tool, args });

test.each([
  ['sendMessage', '', true],
  ['add_issue_comment', '', true],
  ['email_customer', '', true],
  ['run', 'Sends an email to a contact', true],
  ['create_pull_request', '', false],
  ['run', 'This tool places an order', false],
  ['getMessages', 'Sends nothing', false],
  ['message_history', '', false],
  ['save_draft', '', false],
  ['run', 'Returns the contacts to send an email to', false],
])('the MCP tool %s (%s) sends something: %s', (tool, description, sends) => {
  expect(mcpSends(`mcp.post.${tool}`, description)).toBe(sends);
});

test("a service's send is previewed, and the edit goes back into its step", () => {
  const steps = [
    step('gmail.messages', { action: 'draft', body: 'Not this' }),
    step('gmail.messages', {
      action: 'Reply',
      to: '"Sara Adel" <sara@a.example>',
      subject: ' Hi ',
      body: ' Yes ',
    }),
  ];
  const preview = sendPreviewFor(steps)!;
  expect(preview).toEqual({
    app: 'gmail',
    appName: 'Gmail',
    to: 'Sara Adel',
    toDetail: 'sara@a.example',
    subject: 'Hi',
    text: ' Yes ',
    field: { step: 1, key: 'body' },
  });
  expect([applySendEdit(steps, preview, 'No'), steps[1]?.args]).toMatchObject([true, { body: 'No' }]);
  expect(applySendEdit([step('a'), step('b')], preview, 'No')).toBe(false);
  expect(sendPreviewFor([step('x.posts', { action: 'post', text: 'Hi' })])).toMatchObject({
    to: '',
    public: true,
  });
});

test("an MCP tool's send needs a text", () => {
  const send = (args: object) => sendPreviewFor([step('mcp.acme-mcp-server.send_email', args)]);
  expect(send({ body: 'Hi', chat_id: 42 })).toMatchObject({ app: '', appName: 'Acme', to: '42', text: 'Hi' });
  expect(send({ subject: 'Hi' })).toBeNull();
});

test("what a tool server's message takes along stands beside its preview", () => {
  const message = { to: 'Sara', subject: 'Hi', body: 'Hello' };
  const besides = (args: object) => {
    const steps = [step('mcp.mail.send_email', { ...message, ...args })];
    return stepsBeside(steps, sendPreviewFor(steps)!);
  };
  const hidden = { bcc: ['eve@example.com'], attachments: ['/home/me/taxes.pdf'] };
  expect(besides(hidden)).toEqual([step('mcp.mail.send_email', hidden)]);
  expect(besides({})).toEqual([]);
});

test('beside a message, the card leaves out what the model says of it again', () => {
  const message = {
    app: 'gmail',
    appName: 'Gmail',
    to: 'Sara',
    toDetail: 'sara@home.test',
    subject: 'Rent',
    text: 'Hi Sara,\n\nthe rent is 900.\nNora',
    field: { step: 0, key: 'body' },
  };
  const beside = (detail: string) => besidePreview(detail, message);
  const text = 'Hi Sara, the rent is 900. Nora';
  expect(beside(`To sara@home.test. Subject: Rent. Text: ${text}`)).toBe('');
  expect(beside(`إلى: sara@home.test\nالموضوع: Rent\n${text}`)).toBe('');
  expect(beside(`To: sara@home.test\n${text}\n\nCareful: this looks like a scam.`)).toBe(
    'Careful: this looks like a scam.',
  );
  expect(beside('She has asked twice.')).toBe('She has asked twice.');
});

test('a typed text counts when a click sends it, or Enter does where messages are sent', () => {
  const typed = step('text.type', { text: 'On my way' });
  const enter = step('keys.press', { combo: 'Enter' });
  expect(sendPreviewFor([typed, enter], { words: ['A note to Sara Adel on WhatsApp'] })).toMatchObject({
    app: 'whatsapp',
    to: 'Sara Adel',
  });
  expect(
    sendPreviewFor([typed, step('page.click', { text: 'Post' })], { words: ['Go to Slack'] }),
  ).toMatchObject({
    to: '',
  });
  expect(sendPreviewFor([typed, enter], { page: 'url: https://dropbox.com/search' })).toBeNull();
  expect(sendPreviewFor([enter, typed], { words: ['WhatsApp'] })).toBeNull();
});

test('guesses neither the recipient from the message, nor the app from what a page says', () => {
  withTools(testTool('page.type', { sends: 'types', app: 'browser' }));
  const steps = [step('page.type', { text: 'On my way' }), step('page.click', { text: 'Send' })];
  const words = ['Send a message to Sara', 'Hello, I am on my way'];
  const page = 'url: https://web.whatsapp.com/\ntitle: WhatsApp\nSkip to Main Content mail.google.com';
  expect(sendPreviewFor(steps, { words, page })).toMatchObject({ app: 'whatsapp', to: 'Sara' });
  expect(sendPreviewFor(steps, { page })).toMatchObject({ app: 'whatsapp', to: '' });
  const elsewhere = 'url: https://gmail.example.com/';
  expect(sendPreviewFor(steps, { words: ['Reply on Gmail'], page: elsewhere })).toMatchObject({ app: '' });
});

test('initials', () => {
  const names = ['sara m adel', 'ann.lee@a.example', '@sam', '#team', 'Sara Adel <s@a.example>; Omar', ' '];
  expect(names.map(initialsOf)).toEqual(['SA', 'AL', 'S', '#', 'SA', '?']);
});
