// The offline recogniser in the built program, with the real speech runtime in its worker.
import { TINY_MODEL } from '../../../src/shared/transcription/local-models.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { installToyWhisper } from '../../support/speech/toy-whisper.ts';

test('a first run without a speech provider goes for the fast offline model', async ({ launch, outside }) => {
  const page = await (await launch({ firstRun: true })).page('main-window');
  expect(await page.evaluate('dorvane.settings.get()')).toMatchObject({ transcription: 'local' });
  await expect.poll(() => outside.requests.join()).toContain('huggingface.co/Xenova/whisper-base/resolve/');
});

test('a model on disk is loaded at launch', async ({ launch, desktop }) => {
  installToyWhisper(desktop.userData, TINY_MODEL);
  const app = await launch({ settings: { transcription: 'local', localModel: TINY_MODEL } });
  const page = await app.page('main-window');
  await expect
    .poll(() => page.evaluate('dorvane.local.status()'))
    .toMatchObject({ ready: true, model: TINY_MODEL });
});
