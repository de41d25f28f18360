// What a hop costs the wake word, and how long the card takes to redraw a long run.
import type { Page } from '@playwright/test';
import { join } from 'node:path';
import { WakeDetector } from '../../src/main/speech/wake/detector/detector.ts';
import { loadWakeModels } from '../../src/main/speech/wake/detector/onnx-models.ts';
import { MODEL_FILES } from '../../src/main/speech/wake/model-files.ts';
import { DEFAULTS, WAKE_HOP_SAMPLES } from '../../src/shared/wake/wake.ts';
import { runOf, stepsOf } from '../../test/support/agent/sample-desks.ts';
import { scriptCard, showDesk } from '../../test/support/e2e/scripted-card.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { spoken } from '../../test/support/e2e/sound.ts';
import { type Figure, median, percentile, timeRuns } from '../measure.ts';

const HOPS = 500;
const PUSHES = 60;
const STEPS = 40;
const FRAME_MS = 16.7;

const ROOT = join(import.meta.dirname, '../..');

async function hopTimes(): Promise<number[]> {
  const { mel, emb, head, vad } = MODEL_FILES;
  const shipped = (file: string) => join(ROOT, 'resources/wake', file);
  const models = await loadWakeModels({
    mel: shipped(mel),
    emb: shipped(emb),
    head: shipped(head),
    vad: join(ROOT, 'resources/wake', vad),
  });
  const detector = new WakeDetector(models, DEFAULTS);
  const speech = spoken('we should buy three new computers for the office');
  let start = 0;
  return timeRuns(HOPS, () => {
    start = (start + WAKE_HOP_SAMPLES) % (speech.length - WAKE_HOP_SAMPLES);
    return detector.pushHop(speech.subarray(start, start + WAKE_HOP_SAMPLES));
  });
}

/** Runs in the page: from the push until the changed card has been laid out. */
const timePush = (desk: object) => `new Promise((resolve) => {
  const desk = ${JSON.stringify(desk)};
  const observer = new MutationObserver(() => {
    observer.disconnect();
    document.body.getBoundingClientRect();
    resolve(performance.now() - start);
  });
  observer.observe(document.body, { childList: true, subtree: true });
  const start = performance.now();
  pushDesk(desk);
})`;

/** The page thread's processor time so far, in milliseconds. Unlike the clock's, it holds on a busy machine. */
async function processorClock(page: Page): Promise<() => Promise<number>> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? NaN) * 1000;
  };
}

function redrawTimes(): Promise<{ times: number[]; processorMs: number }> {
  return withSignedInWindow({ showAgentAlways: true }, async (_mainWindow, app) => {
    const card = await app.page('notch');
    await card.emulateMedia({ reducedMotion: 'reduce' });
    await scriptCard(card);
    await showDesk(card, [runOf({ steps: stepsOf(STEPS) })]);
    await card.getByRole('button', { name: 'Show the details' }).dispatchEvent('click');
    await card.getByRole('button', { name: `${STEPS} steps` }).dispatchEvent('click');
    const processorTime = await processorClock(card);
    const before = await processorTime();
    const times: number[] = [];
    for (let push = 1; push <= PUSHES; push++) {
      times.push(await card.evaluate<number>(timePush({ runs: [runOf({ steps: stepsOf(STEPS + push) })] })));
    }
    return { times, processorMs: ((await processorTime()) - before) / PUSHES };
  });
}

export default async function measure(): Promise<Figure[]> {
  const hops = await hopTimes();
  const { times: redraws, processorMs } = await redrawTimes();
  return [
    { name: 'wake hop, median', value: median(hops), unit: 'ms', goal: 10 },
    { name: 'wake hop, 95th percentile', value: percentile(hops, 95), unit: 'ms', goal: 10 },
    { name: 'desk push with 40 steps, processor time', value: processorMs, unit: 'ms', goal: FRAME_MS },
    { name: 'desk push with 40 steps, median', value: median(redraws), unit: 'ms', goal: FRAME_MS },
    {
      name: 'desk push with 40 steps, 95th percentile',
      value: percentile(redraws, 95),
      unit: 'ms',
      goal: FRAME_MS,
    },
  ];
}
