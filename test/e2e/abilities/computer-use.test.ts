// The agent's eyes and hands on a real display: a scripted model works another program's window.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import type { AgentDesk } from '../../../src/shared/agent/run.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import type { Point } from '../../../src/shared/geometry/rect.ts';
import {
  answerSideCalls,
  done,
  isTurnCall,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { SCREEN } from '../../support/e2e/desktop.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { expect, type LaunchOptions, test } from '../../support/e2e/test.ts';
import type { ScriptedProvider } from '../../support/local-api/scripted-provider.ts';
import type { ScriptedReply } from '../../support/local-api/scripted-reply.ts';

const PICTURE_SCALE = 1280 / SCREEN.width;

/** Its upper half answers every press and release with another colour. Its lower half ignores them. */
const PAD = `
  document.body.innerHTML = '<div style="position:fixed;inset:0 0 50% 0;background:#246"></div>';
  window.seen = [];
  let presses = 0;
  for (const type of ['mousedown', 'mouseup', 'wheel']) {
    addEventListener(type, ({ screenX, screenY, clientY }) => {
      seen.push({ type, x: screenX, y: screenY });
      if (clientY < innerHeight / 2) document.body.firstChild.style.background = ['#db4', '#fcc', '#246'][presses++ % 3];
    });
  }`;

/** A run whose model says, turn by turn, what the test tells it to. */
async function startRun(launch: (options: LaunchOptions) => Promise<RunningApp>, provider: ScriptedProvider) {
  const turns: { told: string; reply: (reply: ScriptedReply) => void }[] = [];
  answerSideCalls(provider);
  // A turn whose reply is slow in coming is asked again, and is still the same turn.
  const replies = new Map<number, Promise<ScriptedReply>>();
  provider.chat.when(isTurnCall, ({ messages }) => {
    const repliedAt = messages.findLastIndex(({ role }) => role === 'assistant');
    const told = messages.slice(repliedAt + 1).map(({ text }) => text);
    const reply =
      replies.get(repliedAt) ??
      new Promise<ScriptedReply>((resolve) => void turns.push({ told: told.join('\n'), reply: resolve }));
    replies.set(repliedAt, reply);
    return reply;
  });
  const app = await launch({
    signedIn: true,
    settings: {
      ...SETTLED_IN,
      ...SCRIPTED_RUN_SETTINGS,
      agentScreenPermission: 'always',
      agentBackground: false,
    },
  });
  const page = await app.page();
  await page.locator('main[data-route]').waitFor();
  await page.evaluate('dorvane.agent.start("work the pad in the other window", "all")');

  const nextTurn = () =>
    until("the model's next turn", async () => {
      const { confirm } = (await page.evaluate<AgentDesk>('dorvane.agent.desk()')).runs[0] ?? {};
      if (confirm) await page.evaluate(`dorvane.agent.confirm("${confirm.id}", true)`);
      return turns.shift();
    });
  let turn = await nextTurn();
  return {
    app,
    page,
    /** Gives what the model is told of the step. */
    async use(tool: string, args: UnknownRecord = {}, say?: string): Promise<string> {
      turn.reply(step(tool, args, { say }));
      turn = await nextTurn();
      return turn.told;
    },
    finish() {
      provider.chat.when(isTurnCall, done());
      turn.reply(done());
    },
  };
}

const inPicture = ({ x, y }: Point) => ({ x: x * PICTURE_SCALE, y: y * PICTURE_SCALE });
const seenBy = (pad: Page) => pad.evaluate<(Point & { type: string })[]>('seen.splice(0)');

test('clicks, drags and scrolls land where the picture says, and a stop lets go', async ({
  launch,
  provider,
  openEditor,
}) => {
  test.slow();
  const run = await startRun(launch, provider);
  const { page: pad } = await openEditor();
  await pad.evaluate(PAD);
  const [live, alsoLive, dead] = [
    { x: 270, y: 180 },
    { x: 630, y: 225 },
    { x: 450, y: 513 },
  ] as const;

  expect(await run.use('cursor.click', inPicture(live))).toContain('take a screen.capture first');
  expect(await run.use('screen.capture')).toContain('screenshot of the desktop, 1280x800');
  expect(await run.use('cursor.click', inPicture(dead))).toContain(
    'FAILED [NOTHING_HAPPENED]: the left click was delivered at 400,456',
  );
  await seenBy(pad);

  expect(await run.use('cursor.click', { ...inPicture(live), button: 'left' })).toContain(
    'left click delivered at 240,160 and the screen changed',
  );
  expect(await seenBy(pad)).toEqual([
    { type: 'mousedown', ...live },
    { type: 'mouseup', ...live },
  ]);
  expect(await run.use('cursor.click', inPicture(alsoLive))).toContain('the screenshot is out of date');
  expect(await seenBy(pad)).toEqual([]);

  await run.use('screen.capture');
  const [from, to] = [inPicture(live), inPicture(alsoLive)];
  expect(await run.use('cursor.drag', { fromX: from.x, fromY: from.y, toX: to.x, toY: to.y })).toContain(
    'drag delivered at 560,200 and the screen changed',
  );
  expect(await seenBy(pad)).toEqual([
    { type: 'mousedown', ...live },
    { type: 'mouseup', ...alsoLive },
  ]);
  expect(await run.use('cursor.scroll', { notches: 1 })).toContain(
    'scrolled down 1 notches and the view moved',
  );
  expect(await seenBy(pad)).toEqual([{ type: 'wheel', ...alsoLive }]);

  await run.use('screen.capture');
  expect(await run.use('cursor.hold', inPicture(live))).toContain('The button is STILL DOWN');
  expect(await seenBy(pad)).toEqual([{ type: 'mousedown', ...live }]);
  await run.page.evaluate('dorvane.agent.cancel()');
  await expect.poll(() => seenBy(pad)).toEqual([{ type: 'mouseup', ...live }]);
});

test('the overlay follows a run to its end', async ({ launch, provider, desktop, openEditor }, info) => {
  test.slow();
  const run = await startRun(launch, provider);
  await openEditor();
  await run.use('screen.capture');
  // The windows are made anew at some changes of phase, and an earlier one may still be on its way out.
  const overlay = await until('the overlay to draw', async () => {
    const page = await run.app.page('overlay').catch(() => undefined);
    const edges = await page
      ?.locator('[data-part="edge"]')
      .count()
      .catch(() => 0);
    return edges ? page : undefined;
  });
  const part = (name: string) => overlay.locator(`[data-part="${name}"]`);
  for (const x of [500, 700, 1200]) {
    await run.use('cursor.move', { x, y: x / 2 }, 'Pointing at the far corner of the screen');
  }
  await expect(overlay.locator('[data-phase="working"]')).toBeAttached();
  await expect(part('trail')).toHaveAttribute('d', /^M563\.0 281\.0 .*L1350\.0 675\.0$/);
  await expect(part('pen')).toHaveCSS('translate', '1350px 675px');
  expect(await desktop.windowBounds('overlay')).toEqual({ x: 0, y: 0, ...SCREEN });
  await overlay.screenshot({ path: info.outputPath('overlay.png') });
  await desktop.screenshot(info.outputPath('desktop.png'));

  const rippleAt = overlay.evaluate(`new Promise((resolve) => new MutationObserver(() => {
    const ripple = document.querySelector('[data-part="ripple"]');
    if (ripple) resolve(ripple.style.cssText);
  }).observe(document.body, { childList: true, subtree: true }))`);
  await run.use('cursor.click', inPicture({ x: 720, y: 540 }));
  expect(await rippleAt).toBe('left: 720px; top: 540px;');

  run.finish();
  await until('the run to end', async () => {
    const { runs } = await run.page.evaluate<AgentDesk>('dorvane.agent.desk()');
    return runs[0]?.phase === 'done';
  });
  await until('the overlay to go', async () => !(await desktop.isShown('overlay')));
});

test("a recording is as long as its last frame's time, and its pill stops the next", async ({
  launch,
  provider,
  desktop,
}, info) => {
  test.slow();
  const run = await startRun(launch, provider);
  const told = await run.use('screen.record', { seconds: 3, path: join(desktop.home, 'clip.mp4') });
  const clip = join(desktop.home, 'clip.webm');
  expect(told).toContain(`saved ${clip}`);
  expect(told).toContain('(3s were up)');
  expect(told).toContain('saved as clip.webm rather than clip.mp4');

  const probe = (entries: string) =>
    desktop.run('ffprobe', '-v', 'error', '-show_entries', entries, '-of', 'csv=p=0', clip);
  expect((await probe('format=duration')).trim()).toBe('N/A');
  const lastFrameMs =
    Math.max(...(await probe('packet=pts_time')).trim().split('\n').map(Number.parseFloat)) * 1000;
  const reportedMs = Number(/(\d+) ms of video/.exec(run.app.output)?.[1]);
  expect(reportedMs).toBe(Math.round(lastFrameMs));
  expect(told).toContain(`0:${String(Math.round(reportedMs / 1000)).padStart(2, '0')} of the whole screen`);

  expect(await run.use('screen.record')).toContain('It keeps recording after this reply');
  const pill = await until('the pill', () => desktop.windowBounds('recording-indicator'));
  await expect((await run.app.page('recording-indicator')).locator('#elapsed')).not.toHaveText(/0:0[01]/);
  await desktop.screenshot(info.outputPath('recording.png'));
  await desktop.xdotool('mousemove', pill.x + pill.width / 2, pill.y + pill.height / 2, 'click', 1);
  await until('the stop', () => run.app.output.includes('(stopped from the recording indicator)'));
  expect(readdirSync(join(desktop.home, 'Desktop'))).toEqual([
    expect.stringMatching(/^Dorvane recording .*\.webm$/),
  ]);
});
