// A coding job in the built program: in a terminal on the real desktop, over the end of the program, and on the card.
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
} from '../../support/agent/replies.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { gitProject } from '../../support/processes/git-project.ts';
import { processAlive } from '../../support/processes/process-alive.ts';

const BRIEF = 'أضف صفحة\n  it\'s "new" $(touch hacked)';
/** Says its version, and otherwise writes the brief down and works on until it is stopped, or told that it may end. */
const AGENT = `#!/bin/sh
case "$1" in --version) echo 2.0; exit;; update) exit;; esac
cat > brief.txt; echo working
if [ -f short ]; then until [ -f end ]; do sleep 0.1; done; echo 'All done.'; exit; fi
sleep 300 & echo $! > child.txt; wait
`;

test('jobs outlive the program: one is found again and stopped, one that ended meanwhile is judged once', async ({
  launch,
  provider,
  desktop,
  openEditor,
}) => {
  writeFileSync(join(desktop.folder, 'bin/codex'), AGENT, { mode: 0o755 });
  const { folder } = gitProject(join(desktop.home, "My app's code"), { 'a.txt': 'one' });
  answerSideCalls(provider);
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentShowTerminal: true, agentCodingTool: 'codex' },
  });
  provider.chat.next(step('code.start', { brief: BRIEF, cwd: folder }), done('Codex is working on it.'));
  const page = await app.page();
  await runTask(page, 'add a page to my project');
  const card = await app.page('notch');
  const show = card.getByRole('button', { name: 'Show terminal' });
  expect(toldToModel(provider)).toContain('in a terminal window the user can watch');
  expect(readFileSync(join(folder, 'brief.txt'), 'utf8')).toBe(BRIEF);
  expect(existsSync(join(folder, 'hacked'))).toBe(false);

  await openEditor();
  await card.getByRole('button', { name: 'Show the details' }).dispatchEvent('click');
  await expect(show).toBeVisible();
  await show.dispatchEvent('click');
  const inFront = () => desktop.xdotool('getactivewindow', 'getwindowname').catch(() => '');
  await until('the terminal in front', async () => (await inFront()) === 'Dorvane - Codex - My app s code');

  const short = gitProject(join(desktop.home, 'site'), { short: '' }).folder;
  provider.chat.next(
    step('code.start', { brief: 'look at it', cwd: short }),
    done('Codex is working on it.'),
  );
  await runTask(page, 'look at my site');
  expect(toldToModel(provider)).toContain('STARTED: job t2');

  const child = Number(readFileSync(join(folder, 'child.txt'), 'utf8'));
  await app.quit('SIGKILL');
  expect(processAlive(child)).toBe(true);
  writeFileSync(join(short, 'end'), '');
  const again = await launch();
  const restarted = await again.page();
  expect(await restarted.evaluate(`dorvane.agent.showTerminal('t1')`)).toBe(true);
  await showRoute(restarted, 'jobs');
  const running = restarted.getByRole('listitem').filter({ has: restarted.getByText('t1', { exact: true }) });
  await expect(running.getByText('Picked up again after a restart')).toBeVisible();
  expect(await restarted.evaluate(`dorvane.agent.stopTerminal('t1')`)).toBe(true);
  await until('the end of the job', () => !processAlive(child));
  await expect.poll(() => again.log().match(/t2 Codex ended .*/g)).toHaveLength(1);
});
