import { beforeEach, expect, test } from 'vitest';
import { messageTools } from '../../../../test/support/agent/message-tools.ts';
import { withTools } from '../../../../test/support/agent/tools.ts';
import { blindReply } from './reply-guard.ts';

beforeEach(() => withTools(...messageTools));

test('a reply to a mail waits for a successful read', () => {
  const reply = [{ tool: 'gmail.messages', args: { action: ' Reply', id: 'm1', body: 'Yes' } }];
  const read = (ok: boolean) => [{ tool: 'gmail.messages', args: { action: 'read' }, ok }];
  expect(blindReply(reply, read(true))).toBeNull();
  expect(blindReply(reply, read(false))).toMatch(
    /^NOT SENT — .* gmail\.messages "read" with its id\. [^]*reply-read@1>>$/,
  );
  const listed = (id: string) => [
    { tool: 'gmail.messages', args: { action: 'list' }, ok: true, shows: [id] },
  ];
  expect(blindReply(reply, listed('m1'))).toBeNull();
  expect(blindReply(reply, listed('m2'))).toContain('NOT SENT');
});

test('a chat may be read by the batch that answers it, and a new message needs no reading', () => {
  const typed = [
    { tool: 'text.type', args: { text: 'On my way' } },
    { tool: 'keys.press', args: { combo: 'enter' } },
  ];
  expect(blindReply(typed, [], { words: ['WhatsApp'] })).toContain('Open the chat and read it first');
  expect(
    blindReply([{ tool: 'page.chat', args: { action: 'open' } }, ...typed], [], { words: ['WhatsApp'] }),
  ).toBeNull();

  const slack = (thread: string) => [
    { tool: 'slack.messages', args: { action: 'send', text: 'Hi', thread } },
  ];
  expect(blindReply(slack(''), [])).toBeNull();
  expect(blindReply(slack('17'), [])).toContain('Read the thread first');
});
