// Dictating without a speech provider: the real recogniser on this computer, and real sound.
import { symlinkSync, mkdirSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import path from 'node:path';
import { editDistance } from '../../../src/shared/text/edit-distance.ts';
import { splitWords } from '../../../src/shared/text/strings.ts';
import { BASE_MODEL } from '../../../src/shared/transcription/local-models.ts';
import { Loudspeakers } from '../../support/e2e/loudspeakers.ts';
import { endProcess } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { spoken } from '../../support/e2e/sound.ts';
import { HOTKEY, Speaker } from '../../support/e2e/speaker.ts';
import { expect, test } from '../../support/e2e/test.ts';

const models = process.env.DORVANE_TEST_MODELS ?? '';

/** Of 2, 8 and 40 s. */
const DICTATIONS = [
  'Please call me back after lunch.',
  'We have to open three new positions in Berlin before the end of March, and the budget is not ready yet.',
  'The second paragraph repeats what we already said in the introduction, so take it out. Tell the supplier that the blue cables arrived, but the adapters are still missing. If nobody objects by noon, I will publish the release notes and write to the customers. My train was late again, so start without me and I will catch up on the way. Our new website loads faster, yet the search page still needs some attention. Write down the address, the name of the street, and the code for the front gate. He promised to repair the roof, but the weather has been far too wet this week.',
];
/** A computer's voice is heard a little worse than a person. */
const WRONG_WORDS = 0.15;

const wordsOf = (text: string) => splitWords(text.toLowerCase().replace(/[^\p{L}\p{N}\s]/gu, ''));

test('three dictations in a row arrive whole and in order, also on a busy computer', async ({
  launch,
  desktop,
  openEditor,
}) => {
  test.skip(!models, 'needs DORVANE_TEST_MODELS');
  test.slow();
  const installed = path.join(desktop.userData, 'local-models', BASE_MODEL);
  mkdirSync(path.dirname(installed), { recursive: true });
  symlinkSync(path.join(models, BASE_MODEL), installed);
  const sound = await Loudspeakers.start(desktop);
  const app = await launch({
    signedIn: true,
    realSound: true,
    providers: { speech: false, language: false },
    settings: { ...SETTLED_IN, transcription: 'local', localModel: BASE_MODEL },
  });
  const speaker = await Speaker.at(app, desktop);
  await expect.poll(() => app.output).toContain('loaded and warm');
  const editor = await openEditor();

  // Nice, because other tests run beside this one.
  for (const [index, said] of DICTATIONS.entries()) {
    const others =
      index === 1
        ? Array.from({ length: availableParallelism() }, () => desktop.spawn('nice', 'md5sum', '/dev/zero'))
        : [];
    await desktop.xdotool('key', HOTKEY);
    await speaker.speakFor(0);
    await sound.play(spoken(said.replaceAll("'", '')), 'voice');
    await desktop.xdotool('key', HOTKEY);
    await speaker.finished();
    for (const other of others) await endProcess(other);
  }
  const heard = (await speaker.history()).map(({ correctedText }) => wordsOf(correctedText)).toReversed();
  expect(heard).toHaveLength(DICTATIONS.length);
  for (const [index, said] of DICTATIONS.map(wordsOf).entries()) {
    expect(editDistance(heard[index]!, said) / said.length, heard[index]!.join(' ')).toBeLessThan(
      WRONG_WORDS,
    );
  }
  expect(wordsOf(await editor.text())).toEqual(heard.flat());
});
