// A session in which the user shows a job, on the fake Windows host with the scripted helper.
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { blankPicture } from '../../../../test/support/fake-host/blank-picture.ts';
import { done } from '../../../../test/support/agent/replies.ts';
import { PATIENCE, runOnDesk, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { NOTEPAD, USUAL_REPLIES } from '../../../../test/support/helper-peer/usual-replies.ts';
import { useHelperPeer } from '../../../../test/support/helper-peer/use-helper-peer.ts';
import { lineAt } from '../../../../test/support/meetings/wraps.ts';
import { platform } from '../../../platform/current.ts';
import type { PageBridge } from '../../../shared/bridge/contract.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { setSettings } from '../../core/store/settings.ts';
import { fileNamesIn } from '../../core/store/upkeep.ts';
import { userSkills } from '../../abilities/skills/own/user-skills.ts';
import { deskEntry } from '../../agent/runs/desk/desk.ts';
import { listTasks } from '../../agent/store/routines.ts';
import { registerMeetings } from '../../personal/meetings/register.ts';
import { startMeeting } from '../../personal/meetings/session/start.ts';
import { forgetMeetState, meetState } from '../../personal/meetings/session/state.ts';
import { listMeetings } from '../../personal/meetings/store/meetings.ts';
import { noteLearnNarration, noteLearnPointer } from './evidence.ts';
import { session } from './recording.ts';
import { registerLearn, stopLearn } from './register.ts';
import { captureLearnScreenshot, resetScreenshots } from './screenshots.ts';
import { maybeOpenStudy } from './study.ts';

const api = useAgent();
const peer = useHelperPeer();
const page = () => api().host.openPage().learn;

beforeEach(() => {
  Object.assign(platform().screen, {
    captureSources: async () => [
      {
        id: `window:${NOTEPAD.hwnd}:0`,
        name: 'x',
        thumbnail: await blankPicture({ width: 960, height: 600 }),
      },
    ],
  });
  return registerLearn();
});
afterEach(async () => {
  await stopLearn();
  forgetMeetState();
});

const DRAFT = {
  title: 'Match payouts',
  when: 'When I ask to match payouts',
  applies: ['payouts'],
  body: '1. Open the invoices sheet',
};

async function picture(): Promise<number> {
  resetScreenshots();
  await captureLearnScreenshot();
  return session.recording?.screenshots.length ?? 0;
}

it('shows the user what it noted, sends what they leave, and keeps what they save', async () => {
  expect(await page().start({ brief: { job: 'Payouts', references: '', situations: '' } })).toMatchObject({
    ok: true,
  });
  await vi.waitUntil(() => session.recording?.timeline.length === 1, PATIENCE);
  await vi.waitUntil(() => session.recording?.screenshots.length === 1, PATIENCE);

  // Neither a password field nor a bank's window leaves a picture.
  peer().always('ctx', { ...USUAL_REPLIES.ctx, focus: { isPassword: true } });
  expect(await picture()).toBe(1);
  peer().always('fg', { ...NOTEPAD, title: 'My Bank' });
  expect(await picture()).toBe(1);
  peer().always('fg', NOTEPAD);

  noteLearnNarration('First I open the sheet');
  noteLearnNarration('My own secret remark');
  noteLearnPointer('click', { x: 10, y: 10 }, 1);
  await vi.waitUntil(
    () => session.recording?.narration.length === 2 && session.recording.activity.length === 1,
    PATIENCE,
  );
  await page().stop();
  expect(await page().state()).toMatchObject({ running: false, reviewing: true });
  expect(await page().start()).toEqual({
    ok: false,
    message: 'Finish reviewing the previous Learn session first.',
  });

  const { chat } = api().provider;
  chat.next({ status: 500, text: 'down' });
  expect(await page().send({ narration: [1] })).toMatchObject({ ok: false });
  expect(await page().review()).not.toBeNull();

  chat.next(JSON.stringify({ skills: [DRAFT] }));
  expect(await page().send({ narration: [1], screenshots: [0] })).toMatchObject({
    ok: true,
    skills: [DRAFT],
  });
  const sent = JSON.stringify(chat.calls.at(-1)?.body);
  expect(sent).toContain('First I open the sheet');
  expect(sent).not.toMatch(/secret remark|base64/);

  const { skillId = '' } = await page().saveSkill(DRAFT);
  expect((await userSkills.get(skillId))?.origin).toBe('Learn my job');
  expect(await page().schedule(skillId, '9:00')).toMatchObject({ ok: false });
  setIncognito(true);
  expect(await page().schedule(skillId, '09:00')).toMatchObject({ ok: false });
  setIncognito(false);
  expect(await page().schedule(skillId, '09:00')).toMatchObject({ ok: true });
  expect(listTasks()).toMatchObject([{ name: 'Learned plan: Match payouts', approvalMode: 'every' }]);

  chat.next(done());
  await page().practise(DRAFT.title);
  const practice = await runOnDesk(({ task }) => task.startsWith('Do the job "Match payouts"'));
  const request = deskEntry(practice.id)?.request;
  expect(request).toMatchObject({ approval: 'every', wordsGrantNothing: true });
  expect(request?.userWords).toBeUndefined();
  await page().dismissDrafts();
  expect(await page().state()).toMatchObject({ reviewing: false });
});

/** With a recorder that confirms its stop, having handed over what it still had. */
async function listen({ last = 0 } = {}): Promise<PageBridge['meet']> {
  await page().start({ listen: true });
  const { meet } = api().host.openPage(api().host.windows.named('recorder'));
  meet.onCaptureStop(async () => {
    if (last > 0) await meet.chunk(new Uint8Array(last), 'audio/webm', 'mic', 0, 1000, null);
    await meet.captureStopped();
  });
  await meet.captureStarted(true);
  return meet;
}

it('reads also what was said last, and keeps none of it as a meeting, though the microphone was lost', async () => {
  onTestFinished(registerMeetings());
  setSettings({ meet: { keepAudio: true } });
  api().provider.speech.always('Now I match the payouts. '.repeat(16).trim());
  const heard = [{ text: expect.stringContaining('(said) Now I match the payouts') }];
  await listen({ last: 3 });
  await page().stop();
  expect((await page().review())?.narration).toMatchObject(heard);
  await page().discard();

  const meet = await listen();
  await meet.chunk(new Uint8Array(3), 'audio/webm', 'mic', 0, 1000, null);
  await vi.waitUntil(() => session.recording?.narration.length === 1, PATIENCE);
  expect(['meet', 'meet-audio'].flatMap((folder) => fileNamesIn(dataPath(folder)))).toEqual([]);
  await meet.captureFailed('The microphone was disconnected.');
  await vi.waitUntil(async () => !(await page().state()).listening, PATIENCE);
  expect(session.recording?.narration).toMatchObject(heard);
  expect(listMeetings()).toEqual([]);
});

it('ends the listening that it began, and no other meeting', async () => {
  onTestFinished(registerMeetings());
  await listen();
  expect(meetState().live?.startedBy).toBe('learn');
  await page().stop();
  expect(meetState().live).toBeNull();
  await page().discard();

  await page().start({ listen: true });
  forgetMeetState();
  await startMeeting(undefined, { unscheduled: true });
  const own = meetState().live;
  expect(own).not.toBeNull();
  await page().stop();
  expect(meetState().live).toBe(own);
});

it('leaves out what was said during a pause, also when it is written down later', async () => {
  onTestFinished(registerMeetings());
  await listen();
  const { live } = meetState();
  await page().pause(true);
  const duringPause = Date.now() - live!.clockZero;
  await page().pause(false);
  live!.segments = [lineAt(-1000, 500, 'Match the payouts'), lineAt(duringPause, 500, 'Hello, mother')];
  await page().stop();
  expect((await page().review())?.narration).toMatchObject([
    { text: '(heard from the computer) Match the payouts' },
  ]);
});

it('opens the teacher only for words that ask for one', () => {
  expect(maybeOpenStudy('teach me fractions', false)).toBe(false);
  expect(maybeOpenStudy('teach me fractions', true)).toBe(true);
});
