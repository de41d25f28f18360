import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { transcript } from '../../../../test/support/dictation/transcripts.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { addDays } from '../../../shared/grow/days.ts';
import { showOwnAnswer } from '../../agent/runs/routing/own-answer.ts';
import { addTerm } from '../../language/lexicon/handlers/dictionary.ts';
import { secretMask } from '../../agent/runs/slots.ts';
import { clearRuns } from '../../agent/store/runs.ts';
import { deleteAccount } from '../../core/account/operations.ts';
import { upsertTranscript } from '../../core/store/data/history.ts';
import { feedbackBusy } from '../../core/lifecycle/activity.ts';
import { createMainWindow, mainWindow } from '../../core/windows/main-window.ts';
import { setSettings } from '../../core/store/settings.ts';
import { flushAndDrain } from '../../core/telemetry/outbox/drain.ts';
import { emit } from '../../core/telemetry/events.ts';
import { registerTelemetry, stopTelemetry } from '../../core/telemetry/register.ts';
import { ensureDayCard } from './day-card/service.ts';
import { growFile } from './grow-file.ts';
import { checkNotifications } from './notifications.ts';
import { registerGrow, startGrow, stopGrow } from './register.ts';
import { snapshot } from './snapshot.ts';
import { refreshGrow } from './sync.ts';

const api = useLocalApi();
const page = () => api().host.openPage();

let unregister = () => {};

beforeEach(() => {
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ toFake: ['Date'] });
  setClock('2026-10-29T12:00');
  unregister = registerGrow();
  startGrow();
});

afterEach(() => {
  stopGrow();
  unregister();
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

function setClock(localTime: string): void {
  vi.setSystemTime(new Date(localTime));
}

function restart(): void {
  stopGrow();
  startGrow();
}

/** A hundred words are 6 XP. */
function dictateAt(localTime: string, times = 1): void {
  setClock(localTime);
  for (let count = 0; count < times; count++)
    emit('dictation.completed', { wordCount: 100, durationMs: 40_000 });
}

function goOffline(): () => void {
  const offline = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('fetch failed'));
  onTestFinished(() => offline.mockRestore());
  return () => offline.mockRestore();
}

describe('counting', () => {
  it('keeps the streak, the freeze and the level across a clock change and a restart', () => {
    // The clocks go back on 1 November, which has 25 hours. The 2nd is missed.
    for (const time of ['10-30T23:59:59', '10-31T00:00:01', '11-01T00:10', '11-01T23:50', '11-03T00:05'])
      dictateAt(`2026-${time}`, 3);
    restart();
    expect(snapshot().view.play).toMatchObject({
      streak: { current: 4, freezes: 0, frozen: ['2026-11-02'], activeToday: true },
      xp: { total: 100, today: 18 },
      level: { level: 2, into: 20 },
    });
  });

  it('counts a dictation once, though the history and the events both hold it', () => {
    dictateAt('2026-10-29T12:00', 6);
    for (const id of 'abcd') upsertTranscript(transcript(id, { timestamp: new Date().toISOString() }));
    expect(snapshot().view.play.totals.dictations).toBe(6);
  });

  it('counts as dictations only words that the user said, though a command makes the day one of use', () => {
    const timestamp = new Date().toISOString();
    upsertTranscript(transcript('said', { timestamp, wordCount: 3 }));
    upsertTranscript(transcript('undo', { timestamp, wordCount: 0 }));
    for (const tag of ['command-mode', 'command-failed', 'kept', 'given-up'] as const)
      upsertTranscript(transcript(tag, { timestamp, wordCount: 30, tag }));
    expect(snapshot().view.play.totals).toMatchObject({ dictations: 1, words: 3, activeDays: 1 });
  });

  it('counts what the agent answered without a run as a task, once and for good', () => {
    onTestFinished(secretMask.override((text) => text));
    showOwnAnswer('remind me at five to call the bank', { ok: true, answer: 'Reminder set.' });
    const isCounted = () =>
      expect(snapshot().view.play).toMatchObject({ xp: { today: 15 }, totals: { agentDone: 1 } });
    isCounted();
    clearRuns();
    isCounted();
  });

  it('keeps, through the server, the days that this computer has let go', async () => {
    registerTelemetry();
    onTestFinished(stopTelemetry);
    dictateAt('2026-10-29T12:00', 2);
    await flushAndDrain();
    dictateAt(`${addDays('2026-10-29', 46)}T12:00`);
    expect(Object.keys(growFile().local)).toEqual(['2026-12-14']);
    await refreshGrow({ force: true });
    expect(snapshot().view).toMatchObject({
      localOnly: false,
      milestones: [{ id: 'first_dictation' }],
      play: { totals: { dictations: 3, activeDays: 2 } },
    });
  });
});

describe('choices', () => {
  it('made offline count at once, and reach the server later', async () => {
    const goOnline = goOffline();
    expect((await page().grow.setGoal('serious')).view.play.goal.xp).toBe(30);
    expect(await page().grow.startWager()).toMatchObject({
      ok: true,
      snapshot: { view: { play: { wager: { status: 'running' } } } },
    });
    expect(await page().grow.startWager()).toMatchObject({ ok: false, reason: 'cannot' });
    expect(await page().grow.board('week')).toEqual({ ok: false, reason: 'offline' });
    restart();
    expect(growFile()).toMatchObject({ goals: [{ synced: false }], wagers: [{ synced: false }] });

    goOnline();
    setClock('2026-10-30T08:00');
    await refreshGrow();
    expect(growFile()).toMatchObject({
      goals: [{ synced: true }],
      wagers: [{ synced: true }],
      server: { play: { goals: [{ day: '2026-10-29', goal: 'serious' }], wagers: ['2026-10-29'] } },
    });
  });

  it('that the server took go with the account, and the next one is asked for its own', async () => {
    setSettings({ onboarding: { done: true } });
    await page().grow.setGoal('serious');
    await refreshGrow({ force: true });
    expect(growFile().goals).toMatchObject([{ synced: true }]);
    await deleteAccount();
    expect(growFile()).toMatchObject({ goals: [], server: null, goalAsked: false });
  });

  it('drop a wager that the server refuses, and keep the old state for an answer without a streak', async () => {
    await refreshGrow();
    const { server } = growFile();
    const answers = vi
      .spyOn(globalThis, 'fetch')
      .mockResolvedValueOnce(new Response('', { status: 409 }))
      .mockResolvedValueOnce(Response.json({}));
    onTestFinished(() => answers.mockRestore());
    expect(await page().grow.startWager()).toMatchObject({
      reason: 'refused',
      snapshot: { view: { play: { wager: null } } },
    });
    await refreshGrow({ force: true });
    expect(growFile().server).toBe(server);
  });

  it('ask for a goal once, and take the default for "not now"', async () => {
    setSettings({ onboarding: { done: true } });
    expect(snapshot().askGoal).toBe(true);
    createMainWindow();
    mainWindow()?.bringForward();
    expect(feedbackBusy()).toBe(true);
    setSettings({ tour: { done: true } });
    expect(feedbackBusy()).toBe(true);
    expect(await page().grow.setGoal(null)).toMatchObject({
      askGoal: false,
      view: { play: { goal: { id: 'regular' } } },
    });
    expect(feedbackBusy()).toBe(false);
    await page().grow.setGoal('casual');
    expect((await page().grow.setGoal(null)).view.play.goal.id).toBe('casual');
    await refreshGrow();
  });

  it('that need a hosted service say so', async () => {
    expect(await page().grow.setEmails(true)).toMatchObject({ ok: false, hostedOnly: true });
    expect(await page().grow.board('streak')).toMatchObject({ ok: false, hostedOnly: true });
  });
});

describe('tips and notifications', () => {
  it('shows one tip a day, of something that was not done yet, and none once they are off', async () => {
    addTerm('Korvanta');
    expect(snapshot().tip).toBeNull();
    setSettings({ onboarding: { done: true } });
    expect(snapshot().tip?.id).toBe('dictate');
    upsertTranscript(transcript('said'));
    expect(snapshot().tip).toBeNull();
    setClock('2026-10-30T08:00');
    expect(snapshot().tip?.id).toBe('agent');
    expect((await page().grow.tip('agent', 'opened')).tip).toBeNull();
    setClock('2026-10-31T08:00');
    expect(snapshot().tip?.id).toBe('snippets');
    expect((await page().grow.setPrefs({ tips: false })).tip).toBeNull();
  });

  it('sends each tip once, a reminder in the evening, and one note for an absence', async () => {
    await page().grow.setPrefs({ perDay: 3 });
    checkNotifications(0);
    expect(api().host.notifications.shown).toEqual([]);
    // None comes over the pages of the welcome.
    setSettings({ onboarding: { done: true } });
    dictateAt('2026-10-27T12:00');
    dictateAt('2026-10-28T12:00');
    for (const time of [
      '10-29T09:00',
      '10-29T10:00',
      '10-29T13:00',
      '10-29T18:00',
      '10-29T22:00',
      '11-01T10:00',
    ]) {
      setClock(`2026-${time}`);
      checkNotifications(0);
    }
    expect(api().host.notifications.shown.map(({ title }) => title)).toEqual([
      'Say it instead of typing it',
      'Teach it your names',
      'Your 2-day streak',
      'Tiko misses you',
    ]);
  });
});

describe('the day card', () => {
  const WRITTEN = { quote: 'One dictation, just after lunch.', tip: 'Add a name.' };
  const dictateYesterday = () =>
    upsertTranscript(transcript('a', { timestamp: new Date('2026-10-28T13:00').toISOString() }));

  async function attempt() {
    const pushed = new Promise((resolve) => page().day.onChanged(resolve));
    const during = ensureDayCard();
    return { during, after: await pushed };
  }

  it('is local for a quiet day, and follows the language', async () => {
    expect(await page().day.get()).toMatchObject({ writing: false, card: { quiet: true, lang: 'en' } });
    setSettings({ uiLanguage: 'ar' });
    expect((await page().day.get()).card?.lang).toBe('ar');
    expect(api().provider.chat.calls).toEqual([]);
  });

  it('is written by the model once a day, through a busy provider and a fenced answer', async () => {
    dictateYesterday();
    api().provider.chat.next({ status: 429 }, (call) => {
      const answer = { ...WRITTEN, tip_id: JSON.parse(call.user).tips[0].id };
      return `Here it is:\n\`\`\`json\n${JSON.stringify(answer)}\n\`\`\``;
    });
    expect(await attempt()).toMatchObject({
      during: { writing: true, card: { source: 'fallback' } },
      after: { writing: false, card: { ...WRITTEN, source: 'model', tipRoute: expect.any(String) } },
    });
    restart();
    expect(ensureDayCard()).toMatchObject({ writing: false, card: WRITTEN });
  });

  it('stays local for a bad or missing answer, and gives up after four attempts', async () => {
    dictateYesterday();
    api().provider.chat.next({ json: { quote: 'You crushed it yesterday.', tip: 'Go.' } });
    api().provider.chat.always({ status: 400 });
    for (const isFirst of [true, false, false, false]) {
      expect(await attempt()).toMatchObject({
        during: { writing: isFirst },
        after: { card: { quote: 'Yesterday you dictated 1 time. Pick up where you left off.' } },
      });
      vi.setSystemTime(Date.now() + 30 * MINUTE_MS);
    }
    const asking = vi.spyOn(globalThis, 'fetch');
    onTestFinished(() => asking.mockRestore());
    ensureDayCard();
    await page().day.get();
    expect(asking).not.toHaveBeenCalled();
  });
});
