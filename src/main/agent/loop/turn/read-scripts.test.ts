import { expect, it, vi } from 'vitest';
import { done, step } from '../../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../../test/support/agent/tools.ts';
import { answerNextCard, runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { decodeHelperArg, GARBLED } from '../../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { keptReplies } from '../../../../../test/support/powershell/use-powershell.ts';
import { shellTools } from '../../tools/core/shell-tools.ts';

const api = useAgent({ os: 'win32' });
const peer = useHelperPeer();

it('has PowerShell read the scripts of a turn, and the scripts in them, before anybody asks what they do', async () => {
  const replies = keptReplies();
  peer().always('script', ({ argument }) => replies.get(decodeHelperArg(argument)) ?? { ok: false });
  const ran = vi.fn(async () => ({ ok: true, text: 'Sunday' }));
  withTools(...shellTools.map((tool) => ({ ...tool, refuses: undefined, run: ran })));
  const run = (command: string) => step('shell.run', { command, powershell: true });
  api().provider.chat.next(run('Get-Date'), run('powershell -c "rm a.txt"'), done('Sunday.'));
  const running = runTyped('Which day is it?', { approval: 'sends' });
  expect((await answerNextCard(false)).title).toMatch(/^Delete .*a\.txt for good\?$/);
  await running;
  expect(ran).toHaveBeenCalledOnce();

  peer().always('script', GARBLED);
  api().provider.chat.next(run('Get-Culture'), done('I could not look.'));
  const unread = runTyped('Which language is it?', { approval: 'sends' });
  expect((await answerNextCard(false)).title).toBe('Run a program without knowing what it does?');
  await unread;
});
