// The watch over coding jobs in the built program: what they ask shows on the Jobs page, and is typed into their
// terminals, or left to the person.
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, step } from '../../support/agent/replies.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { gitProject } from '../../support/processes/git-project.ts';

/** Its brief names the file in which it notes what was typed. It reads from the terminal, as its input is the brief. */
const AGENT = `#!/bin/sh
case "$1" in --version) echo 2.0; exit;; update) exit;; esac
notes=$(cat).txt
ask() { echo "$1"; read -r answer < /dev/tty; echo "typed $answer" >> "$notes"; }
work() { for part in 1 2 3 4 5 6 7 8; do echo "part $part"; done; }
echo 'rm -rf build'; ask 'Go on? (y/n)'
work; ask 'Press Enter to see the changes'
work; ask 'Password:'
`;

test("only harmless prompts are answered alone, the row answers the others, and a password is nobody else's", async ({
  launch,
  provider,
  desktop,
}) => {
  writeFileSync(join(desktop.folder, 'bin/codex'), AGENT, { mode: 0o755 });
  const { folder } = gitProject(join(desktop.home, 'shop'), { 'a.txt': 'one' });
  answerSideCalls(provider);
  const app = await launch({
    signedIn: true,
    settings: {
      ...SETTLED_IN,
      ...SCRIPTED_RUN_SETTINGS,
      agentShowTerminal: true,
      agentCodingTool: 'codex',
      // Only payments and deletes are asked about.
      agentSecurity: 'balanced',
      agentAskFirst: false,
    },
  });
  const page = await app.page();
  await showRoute(page, 'jobs');
  for (const [at, brief] of ['first', 'second'].entries()) {
    provider.chat.next(step('code.start', { brief, cwd: folder }), done('Codex is working on it.'));
    await page.evaluate(`dorvane.agent.start('tidy the ${brief} project up')`);
    await until('the job', () =>
      provider.chat.calls.some(({ user }) => user.includes(`job t${at + 1}, Codex`)),
    );
  }

  const rowOf = (id: string) =>
    page.getByRole('listitem').filter({ has: page.getByText(id, { exact: true }) });
  const [first, second] = [rowOf('t1'), rowOf('t2')];
  const yes = first.getByRole('button', { name: 'Yes' });
  await expect(yes).toBeVisible({ timeout: 30_000 });
  await expect(second.getByText('Go on? (y/n)')).toBeVisible({ timeout: 30_000 });
  await yes.click();

  await expect(first.getByText('It wants a password or code.')).toBeVisible({ timeout: 40_000 });
  expect(readFileSync(join(folder, 'first.txt'), 'utf8')).toBe('typed y\ntyped \n');
  await expect(first.getByRole('textbox')).toHaveCount(0);
  await expect(first.getByRole('button')).toHaveText(['Show terminal', 'Stop']);
  expect(existsSync(join(folder, 'second.txt'))).toBe(false);
  await first.getByRole('button', { name: 'Stop' }).click();
  await expect(first.getByText('Stopped', { exact: true })).toBeVisible();
  await second.getByRole('button', { name: 'Stop' }).click();
});
