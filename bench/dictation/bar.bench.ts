// How soon the bar records after the start signal, and what the auto-gain and the wave cost.
import { AutoGain } from '../../src/shared/audio/auto-gain.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { ScriptedBar } from '../../test/support/e2e/bar.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { type Figure, median, percentile } from '../measure.ts';

const STARTS = 15;
const BETWEEN_STARTS_MS = 700;
const BLOCKS = 200_000;
const WATCH_MS = 2000;

/** React tells its developer tools of every commit. */
const COUNT_COMMITS = `
  window.commits = 0;
  window.__REACT_DEVTOOLS_GLOBAL_HOOK__ = { supportsFiber: true, inject: () => 1, onCommitFiberRoot: () => commits++ };`;

function autoGainFigures(): Figure[] {
  const autoGain = new AutoGain();
  const input = new Float32Array(128).map((_, frame) => 0.01 * Math.sin(frame / 9));
  const output = new Float32Array(128);
  const run = (blocks: number) => {
    for (let block = 0; block < blocks; block++) autoGain.process(input, output);
  };
  const startedAt = performance.now();
  run(BLOCKS);
  const microseconds = ((performance.now() - startedAt) * 1000) / BLOCKS;
  // Short rounds and their median, so that a collection in one of them hides nothing.
  const growths = Array.from({ length: 21 }, () => {
    const before = process.memoryUsage().heapUsed;
    run(BLOCKS / 40);
    return (process.memoryUsage().heapUsed - before) / (BLOCKS / 40);
  });
  return [
    { name: 'auto-gain, one block of 2.7 ms', value: microseconds, unit: 'µs' },
    { name: 'auto-gain, heap growth per block', value: Math.floor(median(growths)), unit: 'bytes', goal: 0 },
  ];
}

async function barFigures(bar: ScriptedBar): Promise<Figure[]> {
  const commitsWhileWatched = async () => {
    await bar.page.evaluate('commits = 0');
    await sleep(WATCH_MS);
    return bar.page.evaluate<number>('commits');
  };
  const delays: number[] = [];
  for (let start = 0; start < STARTS; start++) {
    await bar.page.evaluate(`window.signalledAt = performance.now(), tellBar('onPushStart')`);
    await bar.hear(0.1);
    delays.push(await bar.page.evaluate<number>('recordingSince - signalledAt - openingMs'));
    await bar.tell('onCancel');
    await sleep(BETWEEN_STARTS_MS);
  }
  const atRest = await commitsWhileWatched();
  await bar.startRecording();
  return [
    {
      name: 'start signal to recording, beyond getUserMedia, median',
      value: median(delays),
      unit: 'ms',
      goal: 100,
    },
    { name: 'the same, 95th percentile', value: percentile(delays, 95), unit: 'ms' },
    { name: 'renders in 2 s at rest', value: atRest, unit: 'renders', goal: 0 },
    {
      name: "renders in 2 s of listening (the clock's)",
      value: await commitsWhileWatched(),
      unit: 'renders',
      goal: 5,
    },
  ];
}

export default async function benchmark(): Promise<Figure[]> {
  const inTheProgram = await withSignedInWindow({}, async (_page, app) => {
    await (await app.page('pill')).addInitScript(COUNT_COMMITS);
    return barFigures(await ScriptedBar.of(app));
  });
  return [...inTheProgram, ...autoGainFigures()];
}
