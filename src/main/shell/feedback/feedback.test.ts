import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { fileJson, putFile } from '../../../../test/support/data-folder.ts';
import type { FakeWindow } from '../../../../test/support/fake-host/fake-window.ts';
import { queuedFeedbackCount, useTelemetryReceiver } from '../../../../test/support/telemetry-receiver.ts';
import { platform } from '../../../platform/current.ts';
import { emptyAgentView, type AgentRun } from '../../../shared/agent/run.ts';
import { DAY_MS, MINUTE_MS } from '../../../shared/basics/time.ts';
import type { ReviewForm } from '../../../shared/feedback/review.ts';
import { installOnboardingIpc } from '../../core/account/handlers/onboarding.ts';
import { signOut } from '../../core/account/sign-in/sign-out.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { emit } from '../../core/telemetry/events.ts';
import { createMainWindow, mainWindow } from '../../core/windows/main-window.ts';
import { liveness } from '../hotkeys/hook/liveness.ts';
import { noteDictationForFeedback, watchRuns } from './card/asking.ts';
import {
  cardPlacement,
  cardWindow,
  coversOnScreen,
  isCardOpen,
  openFeedbackCard,
} from './card/card-window.ts';
import { registerFeedback, startFeedback, stopFeedback } from './register.ts';

const receiver = useTelemetryReceiver();

const page = () => receiver().host.openPage();
const pushes = (name: string, channel: string) =>
  receiver()
    .host.windows.all()
    .find((window) => window.name === name)
    ?.payloads(channel) ?? [];
const shows = () => pushes('feedback', 'feedback:show');
const reports = () =>
  receiver()
    .taken()
    .filter(({ type }) => type === 'feedback.sent')
    .map(({ payload }) => payload);
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

function endRun(id: string, more: Partial<AgentRun> = {}): void {
  const steps = [{ tool: `page.${id}`, summary: '', ok: false, ms: 1, errorCode: 'NO_TARGET' }];
  watchRuns({ runs: [{ ...emptyAgentView(), id, phase: 'error', error: 'It broke', steps, ...more }] });
}

function showMainWindow(): void {
  createMainWindow();
  mainWindow()?.bringForward();
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  registerFeedback();
});
afterEach(stopFeedback);

describe('the card', () => {
  it('sits in the bottom corner of the language, within the work area', () => {
    const workArea = { x: 100, y: 0, width: 1000, height: 500 };
    expect(cardPlacement(100, workArea, false)).toEqual({ x: 692, y: 284, width: 392, height: 200 });
    expect(cardPlacement(560, workArea, true)).toEqual({ x: 116, y: 16, width: 392, height: 468 });
  });

  it('presents only the last of two opens made while its page loads', async () => {
    openFeedbackCard('voice');
    openFeedbackCard('manual');
    await pass(0);
    expect(shows()).toMatchObject([{ trigger: 'manual', automatic: false, canScreenshot: false }]);
    expect(cardWindow()?.isFocused()).toBe(true);
  });

  it('asks once after the tenth dictation, without the keyboard, and leaves when ignored', async () => {
    putFile('feedback-ask.json', { dictations: 9 });
    noteDictationForFeedback();
    await pass(2500);
    expect([isCardOpen(), cardWindow()?.isFocused()]).toEqual([true, false]);
    await pass(90_000);
    expect(isCardOpen()).toBe(false);

    await pass(2 * DAY_MS);
    endRun('a');
    await pass(2500);
    expect(shows()).toMatchObject([{ trigger: 'dictation-10', automatic: true }]);
    expect(fileJson('feedback-ask.json')).toMatchObject({
      dictations: 10,
      asks: 1,
      usedDictationMilestone: true,
    });
  });

  it('waits out a dictation to ask about a failed run, and reports that run even when another ends', async () => {
    let isRecording = true;
    onTestFinished(activities.fill('recording', () => isRecording));
    endRun('routine', { taskId: 'daily' });
    endRun('first', { task: 'Tidy  my desk' });
    await pass(10_000);
    isRecording = false;
    noteDictationForFeedback();
    await pass(20_000);
    expect(shows()).toMatchObject([{ trigger: 'run-failed', runId: 'first', task: 'Tidy my desk' }]);

    await page().feedbackCard.touched();
    endRun('second', { error: 'Cancelled.' });
    await pass(100_000);
    vi.useRealTimers();
    expect(await page().feedbackCard.send({ text: '', tag: 'problem', screenshot: false })).toEqual({
      ok: true,
      code: 'sent',
    });
    await expect
      .poll(reports)
      .toMatchObject([
        { kind: 'run-wrong', runId: 'first', runOutcome: 'failed', failureCodes: ['page.first:no_target'] },
      ]);
  });

  it('keeps off the field that somebody writes in', async () => {
    liveness.lastKeyDownAt = Date.now();
    onTestFinished(() => void (liveness.lastKeyDownAt = 0));
    endRun('a');
    await pass(50_000);
    expect(isCardOpen()).toBe(false);
    await pass(20_000);
    expect(isCardOpen()).toBe(true);

    const { x, y } = cardWindow()?.bounds() ?? { x: 0, y: 0 };
    expect(coversOnScreen({ x: 0, y: 0, w: x + 1, h: y + 1 })).toBe(true);
    expect(coversOnScreen({ x: 0, y: 0, w: x, h: y + 1 })).toBe(false);
  });

  it('keeps off the page that is in use', async () => {
    showMainWindow();
    const main = mainWindow() as FakeWindow;
    main.setBounds(platform().screen.displayNearest({ x: 0, y: 0 }).workArea);
    endRun('a');
    await pass(3 * MINUTE_MS);
    expect(isCardOpen()).toBe(false);
    main.blur();
    await pass(20_000);
    expect(isCardOpen()).toBe(true);
  });

  it('asks nothing where nobody would read the answer', async () => {
    vi.stubEnv('DORVANE_API_ORIGIN', undefined);
    endRun('a');
    await pass(2500);
    expect(isCardOpen()).toBe(false);
  });

  it('never asks over an open card, nor after "never", but still opens by hand', async () => {
    openFeedbackCard();
    endRun('a');
    await pass(2500);
    await page().feedbackCard.never();
    endRun('b');
    await pass(2500);
    await page().feedback.open();
    expect(shows()).toMatchObject([{ trigger: 'manual' }, { trigger: 'manual' }]);
  });

  it('sends without a screenshot that was refused, and keeps a report made while signed out', async () => {
    vi.useRealTimers();
    showMainWindow();
    receiver().answer = ({ path }) => (path === '/api/feedback/screenshot' ? { status: 413 } : undefined);
    const send = (text: string) => page().feedbackCard.send({ text, tag: null, screenshot: true });
    expect(await send(' ')).toEqual({ ok: false, code: 'empty' });
    expect(await send('Hello')).toEqual({ ok: true, code: 'sent-without-screenshot' });
    await expect.poll(queuedFeedbackCount).toBe(0);
    expect(reports()).toEqual([expect.not.objectContaining({ shotId: expect.anything() })]);

    signOut();
    expect(await send('Later')).toEqual({ ok: true, code: 'queued' });
    expect(receiver().uploads.filter(({ path }) => path.includes('screenshot'))).toHaveLength(1);
    expect(queuedFeedbackCount()).toBe(1);
  });

  it("carries the Help form's report too", async () => {
    vi.useRealTimers();
    installOnboardingIpc();
    expect(await page().feedback.send({ kind: 'idea', text: 'Dark mode' })).toEqual({
      ok: true,
      message: 'Sent. Thank you.',
    });
    await expect.poll(reports).toMatchObject([{ kind: 'idea', text: 'Dark mode', trigger: 'help' }]);
  });
});

describe('reviews', () => {
  const form: ReviewForm = {
    stars: 5,
    text: 'It types for me.',
    name: 'Mona',
    role: '',
    photo: 'upload',
    photoType: 'image/jpeg',
    photoBytes: new Uint8Array(3),
    consent: false,
    locale: 'ar',
  };

  it('asks the visible main window after a quiet minute, and not again once it was shown', async () => {
    putFile('reviews.json', { dictations: 24, firstSeenAt: 1 });
    startFeedback();
    showMainWindow();
    const asks = () => pushes('main-window', 'reviews:ask');
    emit('dictation.completed', {});
    await pass(30_000);
    emit('dictation.completed', {});
    await pass(64_000);
    expect(asks()).toEqual([]);
    await pass(1000);
    expect(asks()).toEqual([{ reason: 'dictations' }]);

    expect(await page().reviews.moment(['level:5'])).toBe(true);
    await page().reviews.shown();
    expect(await page().reviews.moment(['level:5'])).toBe(false);
  });

  it.each([
    [{ status: 200, body: {} }, 'photo'],
    [{ status: 429, body: { error: 'rate_limited' } }, 'rate_limited'],
    [{ status: 429, body: '<html>' }, 'http_429'],
  ])('sends no review when its photo is answered with %j', async (answer, code) => {
    vi.useRealTimers();
    receiver().answer = () => answer;
    expect(await page().reviews.submit({ ...form, stars: 6 })).toEqual({ ok: false, code: 'invalid' });
    expect(await page().reviews.submit(form)).toEqual({ ok: false, code });
    expect(receiver().uploads).toMatchObject([{ path: '/api/reviews/photo' }]);
  });
});
