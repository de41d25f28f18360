// A run that works in the user's mail, with real cards and a Gmail that keeps what it is sent.
import { readFileSync } from 'node:fs';
import { createServer } from 'node:https';
import dns from 'node:dns';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import PostalMime, { type Email } from 'postal-mime';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { done, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../test/support/agent/tools.ts';
import { answerNextCard, runsEnded, runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { playServices } from '../../../../test/support/connections/play-services.ts';
import type { RecordedRequest } from '../../../../test/support/connections/service-recorder.ts';
import { agreeAtGoogle, installGoogle } from '../../../../test/support/connections/use-google.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { runLearning } from '../../agent/loop/links.ts';
import { continueConversation } from '../../agent/runs/routing/conversation.ts';
import { serviceTools } from './tools.ts';

const api = useAgent();
const MAIL = 'gmail.googleapis.com/gmail/v1/users/me';

/** What was sent, as a mail program reads it. */
const sent: Email[] = [];

async function playGmail(headers: Record<string, string>[]): Promise<void> {
  await installGoogle(api());
  await agreeAtGoogle('scope=gmail');
  const messages = headers.map((values, at) => ({
    id: `m${at}`,
    threadId: 't1',
    payload: {
      mimeType: 'text/plain',
      headers: Object.entries(values).map(([name, value]) => ({ name, value })),
      body: { data: Buffer.from('Is Thursday fine?').toString('base64url') },
    },
  }));
  await playServices({
    [`GET ${MAIL}/messages`]: { messages: messages.map(({ id }) => ({ id })) },
    ...Object.fromEntries(messages.map((message) => [`GET ${MAIL}/messages/${message.id}`, message])),
    [`POST ${MAIL}/messages/send`]: async ({ body }: RecordedRequest) => {
      sent.push(await PostalMime.parse(Buffer.from(asString(asRecord(body).raw), 'base64url')));
      return { id: 'sent' };
    },
    [`GET ${MAIL}/messages/sent`]: () => {
      const { to = [], text: written = '' } = sent.at(-1) ?? {};
      const shown = [{ name: 'To', value: to.map(({ address }) => address).join(', ') }];
      const data = Buffer.from(written).toString('base64url');
      return {
        id: 'sent',
        labelIds: ['SENT'],
        payload: { mimeType: 'text/plain', headers: shown, body: { data } },
      };
    },
  });
}

beforeEach(() => {
  sent.length = 0;
  withTools(...serviceTools);
});

const FROM_SARA = { From: 'Sara <sara@x.test>', Subject: 'موعد الخميس', 'Message-ID': '<1@x>' };

test.each([true, false])(
  'a reply goes out as the user left it on the card, or not at all: %s',
  async (approved) => {
    await playGmail([FROM_SARA]);
    api().provider.chat.next(
      step('gmail.messages', { action: 'list', query: 'from:sara' }),
      step('gmail.messages', { action: 'read', id: 'm0' }),
      step('gmail.messages', { action: 'reply', id: 'm0', body: 'Yes.' }),
      done('Answered.'),
    );
    const run = runTyped('reply to the email from Sara about Thursday saying yes');
    const card = await answerNextCard(approved, approved ? 'نعم، الخميس يناسبني.' : undefined);
    expect(card.send).toMatchObject({ to: 'sara@x.test', subject: 'Re: موعد الخميس', text: 'Yes.' });
    await run;
    if (!approved) return expect(sent).toEqual([]);
    expect(sent).toHaveLength(1);
    expect(sent[0]).toMatchObject({ subject: 'Re: موعد الخميس', inReplyTo: '<1@x>' });
    expect(sent[0]?.text?.trim()).toBe('نعم، الخميس يناسبني.');
  },
);

test('what the run before was told of a mail counts as read, also where a service only read it', async () => {
  await playGmail([FROM_SARA]);
  api().provider.chat.next(
    step('gmail.messages', { action: 'read', id: 'm0' }),
    done('Sara asks about Thursday.'),
    step(
      'gmail.messages',
      { action: 'reply', id: 'm0', body: 'Yes.' },
      { confirm: { title: 'Send this to Sara (sara@x.test)?', detail: 'Yes.' } },
    ),
    done('Answered.'),
  );
  const taught: string[] = [];
  onTestFinished(runLearning.fill(({ transcript }) => taught.push(transcript)));
  const { id } = await runTyped('what did Sara write?');
  void continueConversation(id, 'Good, write her that it is');
  // The card shows the address and the text by themselves.
  expect(await answerNextCard(true)).toMatchObject({ detail: '', send: { to: 'sara@x.test' } });
  await runsEnded();
  expect(taught.at(-1)).toContain('- what did Sara write?\n- Sara asks about Thursday.');
  expect(sent.map(({ text: written }) => written?.trim())).toEqual(['Yes.']);
  expect(toldToModel(api().provider)).not.toContain('NOT SENT');
});

/** Has every name under example.com lead to this computer. */
function ownExampleCom(): void {
  const { lookup } = dns;
  const toLoopback = (name: string, ...rest: [never, never]) =>
    lookup(name.endsWith('.example.com') ? '127.0.0.1' : name, ...rest);
  const spy = vi.spyOn(dns, 'lookup').mockImplementation(toLoopback as never);
  onTestFinished(() => spy.mockRestore());
  // Nobody vouches for the stand-in's certificate.
  vi.stubEnv('NODE_TLS_REJECT_UNAUTHORIZED', '0');
}

/** A list's own server, under a public name. */
async function playList(status: number): Promise<{ link: string; posts: string[] }> {
  const certificate = readFileSync('test/support/browser/fixtures/stand-in.pem');
  const posts: string[] = [];
  const server = createServer({ key: certificate, cert: certificate }, (request, response) => {
    void text(request).then((body) => {
      posts.push(`${request.method} ${request.url} ${body}`);
      response.writeHead(status, { location: '/followed' }).end();
    });
  });
  await new Promise<void>((resolve) => void server.listen(0, '127.0.0.1', resolve));
  onTestFinished(async () => {
    server.closeAllConnections();
    await new Promise((resolve) => void server.close(resolve));
  });
  const { port } = server.address() as AddressInfo;
  return { link: `https://lists.example.com:${port}/leave`, posts };
}

test('lists are left in one call that asks once: by their own request, else by mail, and never at a private address', async () => {
  ownExampleCom();
  const good = await playList(302);
  const broken = await playList(500);
  const oneClick = { 'List-Unsubscribe-Post': 'List-Unsubscribe=One-Click' };
  await playGmail([
    { From: 'Deals <d@a.test>', 'List-Unsubscribe': `<${good.link}>`, ...oneClick },
    { From: 'News <n@b.test>', 'List-Unsubscribe': `<${broken.link}>, <mailto:off@b.test>`, ...oneClick },
    { From: 'Trap <t@c.test>', 'List-Unsubscribe': '<https://192.168.0.1/admin>', ...oneClick },
  ]);
  api().provider.chat.next(
    step('gmail.unsubscribe', { action: 'unsubscribe', all: true }),
    done('Left them.'),
  );
  const run = runTyped('unsubscribe me from all mailing lists');
  await answerNextCard(true);
  const { steps: taken } = asRecord(await run);
  expect(good.posts).toEqual(['POST /leave List-Unsubscribe=One-Click']);
  expect(broken.posts).toHaveLength(1);
  expect(sent.map(({ to, subject }) => [to?.[0]?.address, subject])).toEqual([['off@b.test', 'unsubscribe']]);
  expect(JSON.stringify(taken)).not.toContain('Trap');
});

test('nobody is asked about a mail that could not go out', async () => {
  await playGmail([FROM_SARA]);
  const mail = { action: 'send', to: 'sara@x.test', subject: 'Lunch', body: 'At one?' };
  api().provider.chat.next(
    step('gmail.messages', { ...mail, bcc: 'omar@x.test' }),
    step('gmail.messages', { ...mail, to: 'Sara' }),
    step('gmail.messages', mail),
    done('Sent.'),
  );
  const run = runTyped('write Sara a mail that asks for lunch at one');
  expect((await answerNextCard(true)).send).toMatchObject({ to: 'sara@x.test', text: 'At one?' });
  await run;
  expect(sent).toHaveLength(1);
  expect(toldToModel(api().provider)).toMatch(/Not done\. gmail\.messages does not take "bcc"/);
});
