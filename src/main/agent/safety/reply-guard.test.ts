import { beforeEach, expect, test } from 'vitest';
import { messageTools } from '../../../../test/support/agent/message-tools.ts';
import { withTools } from '../../../../test/support/agent/tools.ts';
import { blindReply } from './reply-guard.ts';

beforeEach(() => withTools(...messageTools));

test('a reply to a mail waits for a successful read', () => {
  const reply = [{ tool: 'gmail.messages', args: { action: ' Reply', body: 'Yes' } }];
  const read = (ok: boolean) => [{ tool: 'gmail.messages', action: 'read', ok }];
  expect(blindReply(reply, read(true))).toBeNull();
  expect(blindReply(reply, read(false))).toMatch(
    /reply-read@1>>\n\nNOT SENT — .* gmail\.messages "read" with its id\./,
  );
});

test('a chat may be read by the batch that answers it, and a new message needs no reading', () => {
  const typed = [
    { tool: 'text.type', args: { text: 'On my way' } },
    { tool: 'keys.press', args: { combo: 'enter' } },
  ];
  expect(blindReply(typed, [], { words: ['WhatsApp'] })).toContain('open the chat and read it first');
  expect(
    blindReply([{ tool: 'page.chat', args: { action: 'open' } }, ...typed], [], { words: ['WhatsApp'] }),
  ).toBeNull();

  const slack = (thread: string) => [
    { tool: 'slack.messages', args: { action: 'send', text: 'Hi', thread } },
  ];
  expect(blindReply(slack(''), [])).toBeNull();
  expect(blindReply(slack('17'), [])).toContain('read the thread first');
});
