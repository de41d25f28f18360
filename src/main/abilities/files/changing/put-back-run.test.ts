// "Put it back as it was", said to the agent: the version that the program kept comes back without a question.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { done, step, toldToModel } from '../../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../../test/support/agent/tools.ts';
import { answerNextCard, runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { fileTools } from '../tools/file-tools.ts';
import { backupBeforeOverwrite } from './backups.ts';

const api = useAgent();

it('puts a kept version back without a card, asks before any other file takes the place of one, and first says how', async () => {
  withTools(...fileTools);
  const to = putFile('Documents/letter.txt', 'as it was');
  const backup = await backupBeforeOverwrite(to);
  const from = backup && 'path' in backup ? backup.path : '';
  putFile('Documents/letter.txt', 'shortened');
  const other = putFile('Downloads/other.txt', 'other');
  const copy = (args: object) => step('files.copy', { to, ...args });
  api().provider.chat.next(
    copy({ from: other }),
    copy({ from, replace: true }),
    copy({ from: other, replace: true }),
    done('It is back as it was.'),
  );
  const running = runTyped('Put it back as it was', { approval: 'sends' });
  const [letter, placed] = [join('Documents', 'letter.txt'), join('Downloads', 'other.txt')];
  expect((await answerNextCard(false)).detail).toContain(`Replace what is in ${letter} with ${placed}`);
  expect(readFileSync(inHome('Documents/letter.txt'), 'utf8')).toBe('as it was');
  await running;
  expect(toldToModel(api().provider)).toContain('give "replace": true');
});
