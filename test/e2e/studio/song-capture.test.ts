// The hidden page that listens for songs, on a real microphone and decoder.
import { pcmToWav } from '../../../src/shared/audio/wav.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { scriptBridge } from '../../support/e2e/scripted-bridge.ts';
import { silence } from '../../support/e2e/sound.ts';
import { expect, test } from '../../support/e2e/test.ts';

const STAND_IN_FOR_MAIN = `window.asked = {}; window.told = { chunk: [], heard: [], decoded: [] };
  for (const name of ['onListen', 'onCancel', 'onDecode']) dorvane.song[name] = (listener) => ((asked[name] = listener), () => {});
  for (const name in told) dorvane.song[name] = (...args) => told[name].push(args);
  navigator.mediaDevices.getDisplayMedia = async () => new MediaStream();`;

test('answers when its time is over, with nothing when cancelled, and decodes a file', async ({ launch }) => {
  const page = await (await launch({ signedIn: true, settings: SETTLED_IN })).page();
  await scriptBridge(page, STAND_IN_FOR_MAIN);
  await showRoute(page, 'song-listen');
  await expect.poll(() => page.evaluate("'onListen' in asked")).toBe(true);

  await page.evaluate(`for (const id of ['dropped', 'kept']) asked.onListen(id, 3000)`);
  await expect
    .poll(() => page.evaluate(`told.chunk.filter(([id]) => id === 'kept').length`))
    .toBeGreaterThan(1);
  await page.evaluate(`asked.onCancel('dropped')`);
  await expect
    .poll(() =>
      page.evaluate(
        'told.heard.map(([id, { loopback, microphone }]) => [id, loopback.error, microphone.track, microphone.pcm.length >= 8000])',
      ),
    )
    .toEqual([['kept', 'no audio track', 'live', true]]);

  const wav = JSON.stringify([...pcmToWav(silence(1), 32_000)]);
  await page.evaluate(
    `asked.onDecode('sound', Uint8Array.from(${wav})); asked.onDecode('junk', new Uint8Array(9))`,
  );
  await expect
    .poll(() =>
      page.evaluate(
        'Object.fromEntries(told.decoded.map(([id, samples, error]) => [id, samples?.length ?? typeof error]))',
      ),
    )
    .toEqual({ sound: 8000, junk: 'string' });
});
