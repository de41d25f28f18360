// How soon the card opens after somebody has said the wake word into the microphone of the built program.
import { readFileSync } from 'node:fs';
import { SECOND_MS, sleep } from '../../src/shared/basics/time.ts';
import { pairScriptedHelper } from '../../test/support/e2e/browser-bridge.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { decode, RATE } from '../../test/support/e2e/sound.ts';
import { type Benchmark, median, percentile } from '../measure.ts';

const RUNS = 7;
const RECORDING = new URL('../../test/support/speech/wake/phrase-then-request.flac', import.meta.url);
/** Where the phrase lies in it, in seconds. */
const PHRASE = { start: 3.5, end: 4.9 };
const START_UP_MS = 20 * SECOND_MS;
/** The wake word then listens again. */
const BETWEEN_MS = 4 * SECOND_MS;

export default (() =>
  withSignedInWindow(
    { wakeWord: true },
    async (_page, app, desktop, sound) => {
      const phrase = decode(readFileSync(RECORDING)).slice(PHRASE.start * RATE, PHRASE.end * RATE);
      await pairScriptedHelper(app);
      await app.forgetPages();
      await sleep(START_UP_MS);
      const delays: number[] = [];
      for (let run = 0; run < RUNS; run++) {
        const opened = until('the card to open', () => desktop.isShown('notch')).then(() =>
          performance.now(),
        );
        await sound?.play(phrase, 'voice');
        const saidAt = performance.now();
        delays.push((await opened) - saidAt);
        await until('the card to close', async () => !(await desktop.isShown('notch')));
        await sleep(BETWEEN_MS);
      }
      return [
        { name: 'from the phrase to the card, median', value: median(delays), unit: 'ms', goal: 300 },
        { name: 'the same, slowest', value: percentile(delays, 100), unit: 'ms' },
      ];
    },
    { realSound: true },
  )) satisfies Benchmark;
