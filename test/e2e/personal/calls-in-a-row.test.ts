// Two calls right after each other, of which nothing is missing: the browser's helper restarts, people come and go, and
// windows are minimised.
import { symlinkSync } from 'node:fs';
import path from 'node:path';
import type { Meeting } from '../../../src/shared/meetings/records.ts';
import type { MeetView } from '../../../src/shared/meetings/view.ts';
import type { Wrap } from '../../../src/shared/meetings/wrap.ts';
import { UserBrowser } from '../../support/browser/user-browser.ts';
import { bridgeOf } from '../../support/e2e/browser-bridge.ts';
import { Loudspeakers } from '../../support/e2e/loudspeakers.ts';
import { RATE, spoken } from '../../support/e2e/sound.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { MeetPage } from '../../support/meetings/meet-page.ts';
import { recogniseSegments } from '../../support/speech/sphinx.ts';

const models = process.env.DORVANE_TEST_MODELS ?? '';

const ANA =
  'good morning everybody. we have to talk about the money for the new school building. the price of the windows went up again last week, and nobody told the people in the office about it. my brother wants to know who will pay for the garden, and for the two trees in front of the door';
const BEN =
  'the water in the river was very high this winter. that is why the workers could not finish the road to the station before christmas, and the train was late every day. now the weather is better and they can start again, but they want more money for the work on the bridge';
const CLEO =
  'thank you for that. i will send the letter to the bank on friday and ask them for another month. if they say no, then we must sell the old car and the two boats before the end of the summer, and tell the children that there is no holiday this year';

test('notes both of two calls whole, with the right names', async ({
  desktop,
  launch,
  openEditor,
  provider,
}) => {
  test.skip(!models, 'needs DORVANE_TEST_MODELS');
  test.setTimeout(15 * 60_000);
  const sound = await Loudspeakers.start(desktop);
  provider.speech.always(async ({ audio }) => {
    const segments = await recogniseSegments(audio);
    return { text: segments.map(({ text }) => text).join(' '), fields: { segments } };
  });
  const app = await launch({
    signedIn: true,
    realSound: true,
    settings: { meet: { autoDetect: 'on' } },
    seed: () => symlinkSync(path.resolve(models), path.join(desktop.userData, 'local-models')),
  });
  const page = await app.page('pill');
  const view = () => page.evaluate<MeetView>('dorvane.meet.view()');
  const recorded = async () => {
    const { phase, meetingId } = await view();
    return phase === 'recording' ? meetingId : null;
  };
  const minimise = (title: string) => desktop.xdotool('search', '--name', title, 'windowminimize', '%@');

  const browser = await UserBrowser.onDesktop(desktop);
  const { port, code } = await bridgeOf(app);
  await browser.pairByCode(port, code);
  const call = await MeetPage.open(browser, 'call');
  const say = async (name: string, words: string, voice: string) => {
    const speech = spoken(words, voice);
    await Promise.all([sound.play(speech, 'speakers'), call.say(name, words, (1000 * speech.length) / RATE)]);
  };
  await expect.poll(recorded, { timeout: 120_000 }).not.toBeNull();
  const first = await recorded();

  await say('Ana Ruiz', ANA, 'slt');
  await browser.dropHelper();
  await say('Ben Ito', BEN, 'rms');
  await expect.poll(() => app.output.split('Chrome extension paired').length, { timeout: 120_000 }).toBe(3);
  await minimise('^Meet');
  await call.setOthers('Ana Ruiz', 'Cleo Park');
  await say('Cleo Park', CLEO, 'awb');
  expect(await recorded()).toBe(first);

  await call.show('left');
  const zoom = await openEditor('Zoom Meeting');
  await expect.poll(async () => ((await recorded()) ?? first) !== first, { timeout: 120_000 }).toBe(true);
  const second = await recorded();
  await minimise('^Zoom Meeting$');
  await sound.play(spoken(`${ANA}. ${BEN}. ${CLEO}`), 'speakers');
  expect(await recorded()).toBe(second);
  await zoom.close();

  const meetings = () => page.evaluate<Meeting[]>('dorvane.meet.meetings()');
  await expect
    .poll(async () => (await meetings()).map(({ id }) => id), { timeout: 120_000 })
    .toEqual([second, first]);
  const wrapOf = (id: string | null) => page.evaluate<Wrap>(`dorvane.meet.open('${id}')`);
  const { participants, segments } = await wrapOf(first);
  expect(participants.map(({ name }) => name).toSorted()).toEqual([
    'Ana Ruiz',
    'Ben Ito',
    'Cleo Park',
    'You',
  ]);
  const speakers = segments.map(({ speaker }) => speaker);
  expect(speakers.filter((name, at) => name !== speakers[at - 1])).toEqual([
    'Ana Ruiz',
    'Ben Ito',
    'Cleo Park',
  ]);
  expect(await wrapOf(second)).toMatchObject({ platform: 'zoom', title: 'Zoom Meeting' });
  await browser.close();
});
