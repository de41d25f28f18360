// A call in the person's own browser: the real helper, on a stand-in for the page of Google Meet.
import { expect, onTestFinished, test } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useUserBrowser } from '../../../../../test/support/browser/use-user-browser.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { MeetPage } from '../../../../../test/support/meetings/meet-page.ts';
import { installToyVoiceModels, useToyVoiceModels } from '../../../../../test/support/meetings/toy-voices.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { registerMeetings, stopMeetings } from '../register.ts';
import { startMeeting } from '../session/start.ts';
import { meetState } from '../session/state.ts';
import { callIn } from './detect-call.ts';
import { lookForCalls } from './look.ts';

const api = useLocalApi();
const user = useUserBrowser();
useToyVoiceModels();

const detectCall = async () => callIn(await lookForCalls());

const RIVER = 'the water in the river was very high this winter';
const TRAIN = 'that is why the train was late every single day';
const MINE = 'then we should write a letter to the station';

test('follows a call on the page of Google Meet', async () => {
  consoleLines();
  installToyVoiceModels();
  const unregister = registerMeetings();
  onTestFinished(() => {
    stopMeetings();
    unregister();
  });
  setSettings({ meet: { headsUp: true, selfName: 'Sam' } });
  const browser = await user.paired();
  const meetPage = await MeetPage.open(browser);

  expect(await detectCall()).toBeNull();
  expect(await browserCommand('meet.roster')).toMatchObject({
    ok: false,
    error: expect.stringMatching('no Google Meet call'),
  });
  await meetPage.show('call');
  const call = await detectCall();
  expect(call).toMatchObject({ platform: 'google_meet', joined: true, code: 'abc-defg-hij' });

  await startMeeting(call!);
  const { meet } = api().host.openPage(api().host.windows.named('recorder'));
  meet.onCaptureStop(() => void meet.captureStopped());
  await meet.captureStarted(true);
  await expect.poll(() => meetPage.chat()).toEqual(['Sam is taking notes with Dorvane.']);
  const { live } = meetState();
  await expect.poll(() => live?.roster.map(({ name }) => name)).toEqual(['Sam', 'Ana Ruiz', 'Ben Ito']);
  expect(live).toMatchObject({ reportedCount: 3, captionsOn: true, ownName: 'Sam' });

  const captions = () =>
    [...(live?.captions.values() ?? [])].map(({ speaker, text }) => `${speaker}: ${text}`);
  await meetPage.caption('Ana Ruiz', 'the water');
  await meetPage.caption('Ana Ruiz', RIVER);
  await expect.poll(captions).toEqual([`Ana Ruiz: ${RIVER}`]);
  await meetPage.page.reload();
  await meetPage.show('call');
  await expect.poll(async () => (await browserCommand('meet.captions', { after: 0 })).ok).toBe(true);
  await meetPage.caption('Ben Ito', TRAIN);
  for (const name of ['You', 'Cleo', 'You']) await meetPage.caption(name, `${name} again`);
  await expect
    .poll(captions)
    .toEqual([
      `Ana Ruiz: ${RIVER}`,
      `Ben Ito: ${TRAIN}`,
      'You: You again',
      'Cleo: Cleo again',
      'You: You again',
    ]);
  // Ben's line came and went between two looks at who speaks.
  await meetPage.setOthers('Ana Ruiz', 'Dee Moss');
  await expect
    .poll(() => live?.roster.map(({ name }) => name))
    .toEqual(['Sam', 'Ana Ruiz', 'Dee Moss', 'Ben Ito']);

  const audio = new Uint8Array([1]);
  for (const [at, [channel, text]] of (
    [
      ['system', RIVER],
      ['mic', RIVER],
      ['system', TRAIN],
      ['mic', MINE],
    ] as const
  ).entries()) {
    api().provider.speech.next(text);
    await meet.chunk(audio, 'audio/webm', channel, at < 2 ? 0 : 5000, 5000, null);
    await expect.poll(() => live?.segments.length).toBe(at + 1);
  }
  live!.thoughts = 'kept, although it is short';
  const wrap = await api().host.openPage().meet.stop();
  const said = wrap?.segments.filter(({ from }) => !from).map(({ speaker, text }) => [speaker, text]);
  expect(said).toEqual([
    ['Ana Ruiz', RIVER],
    ['Ben Ito', TRAIN],
    ['Sam', MINE],
  ]);
  await meetPage.show('left');
  expect(await detectCall()).toBeNull();
});
