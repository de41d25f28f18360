// "Put it back as it was", said to the agent: the version that the program kept comes back without a question.
import { readFileSync, truncateSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { done, step, toldToModel } from '../../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../../test/support/agent/tools.ts';
import { answerNextCard, runTyped, useAgent, wordsOn } from '../../../../../test/support/agent/use-agent.ts';
import { shellFileGuard, shellTools } from '../../../agent/tools/core/shell-tools.ts';
import { MAX_KEPT_BYTES } from '../../../core/files/backup-folder.ts';
import { fileTools } from '../tools/file-tools.ts';
import { backupBeforeOverwrite } from './backups.ts';
import { confirmShellFileEffects } from './shell-effects.ts';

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
  expect(wordsOn(await answerNextCard(false))).toContain(`Replace what is in ${letter} with ${placed}`);
  expect(readFileSync(inHome('Documents/letter.txt'), 'utf8')).toBe('as it was');
  await running;
  expect(toldToModel(api().provider)).toContain('give "replace": true');
});

it('puts back what a command has changed in a file that the person named, and asks first where no copy can be kept', async () => {
  withTools(...shellTools);
  onTestFinished(shellFileGuard.override(confirmShellFileEffects));
  const list = putFile('Documents/todo.txt', 'milk');
  const run = (command: string) => step('shell.run', { command, cwd: inHome('Documents') });
  const wish = 'Put tea on todo.txt';
  api().provider.chat.next(run('echo tea > todo.txt'), done('Tea stands there now.'));
  await runTyped(wish, { approval: 'sends' });
  expect(readFileSync(list, 'utf8')).toBe('tea\n');

  const [, kept] = /was copied to (\S+) first/.exec(toldToModel(api().provider)) ?? [];
  api().provider.chat.next(run(`cp "${kept}" todo.txt`), done('It is back as it was.'));
  await runTyped('Put it back as it was', { approval: 'sends' });
  expect(readFileSync(list, 'utf8')).toBe('milk');

  truncateSync(list, MAX_KEPT_BYTES + 1);
  api().provider.chat.next(run('echo tea > todo.txt'), done('It stays as it is.'));
  const running = runTyped(wish, { approval: 'sends' });
  expect((await answerNextCard(false)).title).toMatch(/^Replace everything that is in .*todo\.txt\?$/);
  await running;
});
