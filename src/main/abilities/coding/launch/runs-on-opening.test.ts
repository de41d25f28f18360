import { expect, test } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { mayRunOnOpening } from './runs-on-opening.ts';

useFakeHost();

test('an editor may run what came with a folder from the downloads, and tasks that wait for its opening', () => {
  const task = (when: string) => JSON.stringify({ tasks: [{ command: 'x', runOptions: { runOn: when } }] });
  putFile('shop/.vscode/tasks.json', task('default'));
  putFile('shop/kit.code-workspace', task('folderOpen'));
  putFile('kit/.vscode/tasks.json', task('folderOpen'));
  const asks = (folder: string, file?: string) => mayRunOnOpening(inHome(folder), file);
  expect([asks('shop'), asks('shop', 'a.ts'), asks('blog')]).toEqual([false, false, false]);
  expect([asks('Downloads/kit'), asks('kit'), asks('shop', 'kit.code-workspace')]).toEqual([
    true,
    true,
    true,
  ]);
});
