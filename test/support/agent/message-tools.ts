// Tools that write to people, for tests of the rules on sending.
import type { MessageSends } from '../../../src/shared/agent/tool-facts.ts';
import type { Tool } from '../../../src/main/agent/tools/tool.ts';
import { testTool } from './tools.ts';

export const sendsMail: MessageSends = {
  app: { id: 'gmail', name: 'Gmail' },
  actions: ['send', 'reply'],
  textKey: 'body',
  toKeys: ['to'],
  answers: { to: 'message', readBy: 'read' },
};
export const sendsChat: MessageSends = {
  app: { id: 'slack', name: 'Slack' },
  actions: ['send'],
  textKey: 'text',
  toKeys: ['channel', 'user'],
  answers: { to: 'thread', readBy: 'history' },
};
const posts: MessageSends = { app: { id: 'x', name: 'X' }, actions: ['post'], textKey: 'text', toKeys: [] };

export const messageTools: readonly Tool[] = [
  testTool('gmail.messages', { actionClass: 'outward', app: 'google', sends: sendsMail }),
  testTool('slack.messages', { actionClass: 'outward', app: 'slack', sends: sendsChat }),
  testTool('x.posts', { actionClass: 'outward', app: 'x', sends: posts }),
  testTool('text.type', { actionClass: 'write', sends: 'types' }),
  testTool('keys.press', { actionClass: 'write', sends: 'presses' }),
  testTool('page.click', { actionClass: 'write', sends: 'presses' }),
  testTool('page.chat', { showsChat: ['open', 'read'] }),
];
