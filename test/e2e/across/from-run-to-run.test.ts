// What one task of the agent leaves behind for whoever asks next: a coding job in the list and on the phone, a learned
// procedure, a routine that reports back, and a report that becomes a video.
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
} from '../../support/agent/replies.ts';
import { linkPhone, test } from '../../support/e2e/phone.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { expect } from '../../support/e2e/test.ts';
import { gitProject } from '../../support/processes/git-project.ts';
import { answerPlans, isDirectorCall } from '../../support/video/planned-answers.ts';

/** Works until it is told that it may end. */
const CODEX = `#!/bin/sh
case "$1" in --version) echo 2.0; exit;; update) exit;; esac
cat > brief.txt; echo working; until [ -f end ]; do sleep 0.1; done; echo 'All done.'
`;

test('a coding job, a procedure, a routine and a report are there for the next request', async ({
  desktop,
  launch,
  provider,
  telegram,
}) => {
  test.slow();
  writeFileSync(path.join(desktop.folder, 'bin/codex'), CODEX, { mode: 0o755 });
  const { folder } = gitProject(path.join(desktop.home, 'shop'), { 'a.txt': 'one' });
  answerSideCalls(provider);
  answerPlans(provider);
  const app = await launch({
    signedIn: true,
    env: telegram.environment,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentCodingTool: 'codex', telegramVoice: false },
  });
  const page = await app.page();
  const told = (words: RegExp) => until(`the bot to say ${words}`, () => telegram.heard(words));
  await linkPhone(telegram, app);

  await showRoute(page, 'jobs');
  const codex = done('Codex is working on it.');
  provider.chat.next(step('code.start', { brief: 'Add a page', cwd: folder }), codex);
  telegram.say('add a page to my shop project');
  await told(/I need your OK/);
  telegram.pressLabel('✅');
  const job = page.getByRole('listitem').filter({ has: page.getByText('t1', { exact: true }) });
  await expect(job).toContainText('Watching');
  await told(/carrying on in the background[^]*Codex is working on it\./);
  writeFileSync(path.join(folder, 'end'), '');
  await told(/^Codex \(t1\): done — checked/);
  await expect(job).toContainText('Done, checked');

  const inDocuments = (name: string) => path.join(desktop.home, 'Documents', name);
  const write = (name: string, text: string) => step('files.write', { path: inDocuments(name), text });
  // What is done for the second time can come again.
  for (const month of ['May', 'June']) {
    const writes = ['rent', 'tax', 'sum'].map((name) => write(`${month}/${name}.txt`, '400'));
    provider.chat.next(...writes, done());
    await runTask(page, 'write down the costs of the bakery');
  }
  await expect.poll(() => app.log()).toContain('a new skill from run');
  const report = `# The bakery\n\n${'It sold 400 loaves of rye bread in March. '.repeat(8)}`;
  provider.chat.next(write('bakery.md', report), done(`The report is ${inDocuments('bakery.md')}.`));
  await runTask(page, 'write down the costs of the bakery in a report');
  expect(toldToModel(provider)).toContain('Learned from a run that was checked and done');

  const daily = { kind: 'daily', time: '09:00' };
  provider.chat.next({ json: { name: 'Bakery', instruction: 'Tell me of the bakery', schedule: daily } });
  await showRoute(page, 'ask');
  const chat = page.getByRole('region', { name: 'Ask' });
  await chat.getByRole('textbox').fill('Send me news of the bakery every day at 9');
  await page.keyboard.press('Enter');
  await expect(chat).toContainText(/Needs your OK.*shall I save that\?/);
  await chat.getByRole('textbox').fill('Yes');
  await page.keyboard.press('Enter');
  await expect(chat).toContainText('Saved "Bakery". First run');
  await showRoute(page, 'scheduled');
  provider.chat.next(done('It sold all its loaves.'));
  await page.getByRole('button', { name: 'Run now' }).click();
  await expect(page.getByRole('main')).toContainText('It sold all its loaves.');
  await told(/“Tell me of the bakery”[^]*It sold all its loaves\./);

  provider.chat.next(step('video.make', { source: 'last', wait: false }), done('It is on its way.'));
  await page.evaluate("dorvane.agent.start('make a video of that report')");
  const plan = await until('the plan of the video', () => provider.chat.calls.find(isDirectorCall));
  expect(plan.user).toContain('It sold 400 loaves of rye bread in March.');
});
