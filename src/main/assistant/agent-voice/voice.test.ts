import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { ask, done, step, toldToModel, turnCalls } from '../../../../test/support/agent/replies.ts';
import { runOf } from '../../../../test/support/agent/sample-desks.ts';
import {
  nextCard,
  runOnDesk,
  runsEnded,
  runTyped,
  useAgent,
} from '../../../../test/support/agent/use-agent.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import type { FakeWindow } from '../../../../test/support/fake-host/fake-window.ts';
import { seedProviders } from '../../../../test/support/local-api/data-folder.ts';
import { clipOf, silence } from '../../../../test/support/speech/clips.ts';
import { HostedService } from '../../../../test/support/team/hosted-service.ts';
import { platform } from '../../../platform/current.ts';
import { fillPlaceholders, type Sayable } from '../../../shared/language/said.ts';
import { rememberHelper } from '../../abilities/browser/helper/record.ts';
import { authHeader } from '../../core/account/api-call.ts';
import { signOut } from '../../core/account/sign-in/sign-out.ts';
import { apiOrigin } from '../../core/net/addresses.ts';
import { activities, dictationInFlight } from '../../core/lifecycle/activity.ts';
import { isIncognito, setIncognito } from '../../core/store/incognito.ts';
import { pendingDictations } from '../../dictation/pending/jobs.ts';
import { setSettings } from '../../core/store/settings.ts';
import { configureEvents } from '../../core/telemetry/outbox/connection.ts';
import { drainSkillLedger } from '../../core/telemetry/skill-ledger.ts';
import { resetDictationState } from '../../dictation/session/endings.ts';
import { startDictation } from '../../dictation/session/start-stop.ts';
import { dictationState } from '../../dictation/session/state.ts';
import { createNotchWindow, noteFirstPaint } from '../../shell/panels/card/card-window.ts';
import { startWakeWord, stopWakeWord, takeHop, wakeStatus } from '../../speech/wake/service.ts';
import { stopTranscription } from '../../speech/transcription/register.ts';
import { agentDesk, dismissAgent } from '../../agent/runs/desk/desk.ts';
import { forgetFollowUp } from '../../agent/runs/desk/follow-up.ts';
import { userIsSpeakingToAgent, userWordsAreToCome } from '../../agent/runs/desk/messages.ts';
import { listRuns } from '../../agent/store/runs.ts';
import { listReminders } from '../../personal/notes/store/reminders.ts';
import { announceFinishedRuns } from './announce.ts';
import { clearHearing } from './card-presence.ts';
import {
  agentListening,
  discardListening,
  dropWakeListening,
  openFollowUp,
  toggleAgentListening,
} from './listening.ts';
import { realtimeOn, startRealtime, stopRealtime } from './live/live-mode.ts';
import { listenAfterWake } from './on-wake.ts';
import { registerAgentVoice } from './register.ts';
import { deliverTyped } from './route-words.ts';
import { captureScreenContext, screenFor } from './screen-context.ts';
import { forgetKeptRequests } from './kept-requests.ts';
import { receiveSpeech } from './spoken-clip.ts';

const api = useAgent();
let card: FakeWindow;
const hearing = () => card.payloads('agent:hearing').map((line) => fillPlaceholders(line as Sayable));
let undo: () => void;

beforeEach(async () => {
  setSettings({ transcription: 'cloud', agentVoice: false });
  rememberHelper({ version: '1.0.0', browser: 'chrome' });
  undo = registerAgentVoice();
  card = createNotchWindow() as FakeWindow;
  await vi.waitUntil(() => !card.isLoading(), 15_000);
  noteFirstPaint();
});

afterEach(async () => {
  vi.useRealTimers();
  discardListening();
  clearHearing();
  undo();
  for (const window of platform().windows.all()) window.close();
  await stopTranscription();
});

async function say(words: string, replyTo: string | null = null, heardSpeech = true): Promise<void> {
  api().provider.speech.always(words);
  await receiveSpeech(clipOf({ heardSpeech }), replyTo);
}

describe('the microphone', () => {
  it('holds the runs while it is open, and gives up on a card that never records', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    toggleAgentListening('run', { reason: 'Caps Lock held', pushToTalk: true });
    expect(card.payloads('agent:listen')).toEqual([
      { mode: 'hold', silenceMs: 800, replyTo: 'run', trigger: 'key' },
    ]);
    dropWakeListening();
    expect([agentListening(), userIsSpeakingToAgent(), card.isVisible()]).toEqual([true, true, true]);
    // The agent falls silent for whoever talks to it.
    expect(card.payloads('agent:playback')).toContainEqual({ type: 'stop' });
    vi.advanceTimersByTime(150_000);
    expect([agentListening(), userIsSpeakingToAgent()]).toEqual([false, false]);
    expect(card.payloads('agent:stop-listening')).toEqual([undefined]);
  });

  it('has the runs wait for words, and for none where the question was answered by a letter', async () => {
    const page = api().host.openPage();
    for (const end of [() => page.agent.heardNothing(), () => say('Go on')]) {
      toggleAgentListening('run');
      toggleAgentListening();
      expect([userIsSpeakingToAgent(), userWordsAreToCome()]).toEqual([false, true]);
      await end();
      expect(userWordsAreToCome()).toBe(false);
    }
  });

  it('holds no run while live mode listens, and ends together with live mode', () => {
    startRealtime('test');
    expect([agentListening(), userIsSpeakingToAgent()]).toEqual([true, false]);
    stopRealtime('test');
    expect(agentListening()).toBe(false);
    startRealtime('test');
    discardListening();
    expect(realtimeOn()).toBe(false);
  });

  it('stays open in live mode after words that could not be transcribed', async () => {
    startRealtime('test');
    api().provider.speech.next({ status: 400 });
    await receiveSpeech(clipOf(), null);
    expect([realtimeOn(), agentListening()]).toEqual([true, true]);
    await say('stop');
    expect([realtimeOn(), agentListening()]).toEqual([false, false]);
  });

  it("takes a yes to a card in live mode for that card's answer", async () => {
    const burn = vi.fn(async () => ({ ok: true, text: 'Burnt.' }));
    withTools(testTool('shelf.burn', { actionClass: 'outward', asks: true, run: burn }));
    api().provider.chat.next(step('shelf.burn'));
    const running = runTyped('burn the shelf');
    await nextCard();
    api().provider.chat.always(done());
    startRealtime('test');
    api().provider.speech.always('Yes, go ahead.');
    await receiveSpeech(clipOf(), null, 0);
    await running;
    expect([burn.mock.calls.length, listRuns().length, realtimeOn(), agentListening()]).toEqual([
      1,
      1,
      true,
      true,
    ]);
    stopRealtime('test');
  });

  it('opens again for live mode once a dictation is over', async () => {
    let isDictated = false;
    onTestFinished(activities.fill('recording', () => isDictated));
    startRealtime('test');
    isDictated = true;
    await say('');
    expect([realtimeOn(), agentListening()]).toEqual([true, false]);
    isDictated = false;
    await vi.waitUntil(agentListening);
  });

  it("closes when the card's page crashes", () => {
    toggleAgentListening();
    card.crash();
    expect([agentListening(), userIsSpeakingToAgent()]).toEqual([false, false]);
  });

  it('hears either a dictation or a request, and the key that was pressed last decides', () => {
    onTestFinished(() => resetDictationState('the test is over'));
    const undoActivity = activities.fill('dictationRequested', () => dictationState.dictationRequested);
    onTestFinished(undoActivity);
    toggleAgentListening(null, { reason: 'agent key' });
    startDictation();
    expect([agentListening(), card.payloads('agent:stop-listening')]).toEqual([false, [undefined]]);
    toggleAgentListening(null, { reason: 'agent key' });
    expect([agentListening(), dictationInFlight()]).toEqual([true, false]);
  });

  it('is not woken just after a dictation, and drops a wake that was not the phrase', async () => {
    onTestFinished(() => void (dictationState.lastDictationEndedAt = 0));
    dictationState.lastDictationEndedAt = Date.now() - 1000;
    listenAfterWake(() => silence(2));
    expect(agentListening()).toBe(false);

    // Its words may still be written, in which time the bar reports a recording.
    onTestFinished(activities.fill('recording', () => true));
    dictationState.lastDictationEndedAt = Date.now() - 4000;
    api().provider.speech.always('I was driving home');
    listenAfterWake(() => silence(2));
    await vi.waitUntil(() => !agentListening());
    expect(card.payloads('agent:stop-listening')).toEqual([true]);
    expect(hearing()).toEqual(['That did not sound like “Hey Dorvane”']);
    await receiveSpeech(clipOf(), null);
    expect(hearing()).not.toContain('Working out what you said');
  });

  it('counts a wake before signing in, which opens nothing', () => {
    signOut();
    const { answered } = wakeStatus();
    listenAfterWake(() => silence(2));
    expect([agentListening(), wakeStatus().answered]).toEqual([false, answered + 1]);
  });
});

it('takes a request from where the phrase ended, unless the card recorded more of it', async () => {
  startWakeWord();
  onTestFinished(stopWakeWord);
  const { speech, chat } = api().provider;
  speech.always('Hey Dorvane, tidy the shelf');
  chat.always(done('The top one is tidy.'));
  async function sentAfterWake(durationMs: number): Promise<number | undefined> {
    const secondOfSound = () => Array.from({ length: 12 }, () => takeHop(new Float32Array(1280)));
    secondOfSound();
    listenAfterWake(() => silence(2));
    secondOfSound();
    await receiveSpeech(clipOf({ durationMs }), null);
    return speech.calls.at(-1)?.audio.length;
  }
  expect(await sentAfterWake(900)).toBe(44 + 2 * (4000 + 12 * 1280));
  expect(await sentAfterWake(5000)).toBe(2000);

  const runs = listRuns().length;
  async function afterTwoCalls(words: string): Promise<unknown> {
    const heardBefore = speech.calls.length;
    speech.always('Hey Dorvane');
    listenAfterWake(() => silence(2));
    listenAfterWake(() => silence(2));
    await vi.waitUntil(() => speech.calls.length > heardBefore);
    await say(words);
    return [listRuns().length - runs, hearing().at(-1)];
  }
  expect(await afterTwoCalls('Hey Dorvane.')).toEqual([0, 'I did not catch that']);
  expect(await afterTwoCalls('He doored in.')).toEqual([0, 'I did not catch that']);
  expect(await afterTwoCalls('Hey Dorvane, tidy.')).toEqual([1, '']);
});

describe('what was said', () => {
  beforeEach(() => toggleAgentListening('none', { reason: 'agent key' }));

  it('starts a run, answers its question, and follows it up after its card has gone', async () => {
    api().provider.chat.next(ask('Which shelf?'), done('The top one is tidy.'), done('That one too.'));
    await say('tidy the shelf');
    await say('the top shelf in the hall');
    expect(toldToModel(api().provider)).toContain('The answer is: the top shelf in the hall');

    const { id } = agentDesk().runs[0]!;
    dismissAgent();
    openFollowUp();
    expect(card.payloads('agent:listen').at(-1)).toMatchObject({ replyTo: id });
    await say('please sweep the garage floor', id);
    const [third, second, first] = listRuns();
    expect([first?.startedBy, second?.conversation, third?.conversation]).toEqual([
      'hotkey',
      first?.id,
      first?.id,
    ]);
    expect(agentDesk().runs[0]?.conversation).toBe(first?.id);
  });

  it('leaves a result where it is when it only thanks for it', async () => {
    api().provider.chat.next(done('The top one is tidy.'));
    await say('tidy the shelf');
    const { id } = agentDesk().runs[0]!;
    await say('Perfect, thank you!', id);
    await say('شكرا', id);
    expect(agentDesk().runs).toMatchObject([{ id, result: 'The top one is tidy.' }]);
    expect(listRuns()).toHaveLength(1);

    api().provider.chat.next(done('It is. Would you like me to sweep the floor?'), done('Swept.'));
    await say('tidy the next one', id);
    await say('Great', agentDesk().runs[0]!.id);
    expect(agentDesk().runs).toMatchObject([{ result: 'Swept.' }]);
  });

  it('tells the skill ledger when it corrects a run', async () => {
    const hosted = await HostedService.start(api().origin);
    onTestFinished(() => hosted.close());
    vi.stubEnv('DORVANE_API_ORIGIN', hosted.origin);
    hosted.on('POST /api/skills/repair-events', {});
    const collecting = () => ({ events: true, audio: false });
    configureEvents({ apiOrigin, auth: authHeader, collecting });
    onTestFinished(() => configureEvents(undefined));

    api().provider.chat.next(done('The top one is tidy.'), done('That one too.'));
    await say('tidy the shelf');
    const { id } = agentDesk().runs[0]!;
    await say('no, the one in the hall', id);
    await drainSkillLedger();
    expect(hosted.bodiesOf('POST /api/skills/repair-events')).toMatchObject([
      { events: [{ runId: id, kind: 'corrected' }] },
    ]);
  });

  it('is kept while the provider is away, and waits for the user, also after a restart', async () => {
    const { agent } = api().host.openPage(card);
    const kept = async () => (await agent.keptSpeech()).map(({ id }) => id);
    api().provider.speech.always({ status: 404 });
    await receiveSpeech(clipOf(), null);
    await receiveSpeech(clipOf(), null);
    expect(hearing().at(-1)).toContain('Kept for another try');
    // It is no dictation, whose words would come to the clipboard.
    expect([pendingDictations(), turnCalls(api().provider)]).toEqual([0, []]);

    forgetKeptRequests();
    const [latest = '', first = ''] = await kept();
    await agent.trySpeechAgain(latest);
    expect(await kept()).toEqual([latest, first]);
    api().provider.speech.always('tidy the shelf');
    api().provider.chat.next(done('The top one is tidy.'));
    await Promise.all([agent.trySpeechAgain(latest), agent.trySpeechAgain(latest)]);
    expect(agentDesk().runs).toMatchObject([{ task: 'tidy the shelf' }]);
    await agent.dismissSpeech(first);
    forgetKeptRequests();
    expect(await kept()).toEqual([]);
  });

  it('is named as soon as it can be read, and is not offered when it only said stop', async () => {
    const { agent } = api().host.openPage(card);
    const { speech, chat } = api().provider;
    const fail = async () => {
      speech.always({ status: 404 });
      await receiveSpeech(clipOf(), null);
    };
    startRealtime('test');
    await fail();
    stopRealtime('test');
    speech.always('توقف');
    const [stop] = await agent.keptSpeech();
    await agent.trySpeechAgain(stop!.id);
    expect([hearing().at(-1), await agent.keptSpeech()]).toEqual(['That is over already', []]);

    await fail();
    await fail();
    speech.next('stop', 'never mind', 'tidy the shelf');
    startRealtime('test');
    await receiveSpeech(clipOf(), null);
    await vi.waitUntil(async () => (await agent.keptSpeech())[0]?.words === 'tidy the shelf');
    expect([turnCalls(api().provider), await agent.keptSpeech()]).toMatchObject([[], [{}]]);

    const [{ id } = { id: '' }] = await agent.keptSpeech();
    chat.next(done('The top one is tidy.'));
    await agent.trySpeechAgain(id);
    expect([agentDesk().runs[0]?.task, await agent.keptSpeech()]).toEqual(['tidy the shelf', []]);
  });

  it('waits with its words while no browser is connected, unless it needs no run', async () => {
    const { agent } = api().host.openPage(card);
    setSettings({ agentOffWithoutHelper: true });
    await say('never mind');
    expect([hearing().at(-1), await agent.keptSpeech()]).toEqual(['There is nothing to stop', []]);
    await say('remind me tomorrow at nine to call the bank');
    expect([listReminders().map(({ text }) => text), await agent.keptSpeech()]).toEqual([
      ['call the bank'],
      [],
    ]);

    await say('tidy the shelf');
    expect(hearing().at(-1)).toContain('Connect your browser, then');
    forgetKeptRequests();
    const [kept] = await agent.keptSpeech();
    expect(kept?.words).toBe('tidy the shelf');
    const dataFolder = platform().app.paths.userData;
    seedProviders(dataFolder, api().provider, { language: false });
    await agent.trySpeechAgain(kept!.id);
    expect(hearing().at(-1)).toContain('Connect your browser and set up a language model');
    setSettings({ agentOffWithoutHelper: false });
    await agent.trySpeechAgain(kept!.id);
    expect(hearing().at(-1)).toContain('Kept. Set up a language model');
    expect([await agent.keptSpeech(), turnCalls(api().provider)]).toEqual([[kept], []]);
    seedProviders(dataFolder, api().provider);

    api().provider.chat.next(done('The top one is tidy.'));
    await agent.trySpeechAgain(kept!.id);
    expect([agentDesk().runs[0]?.task, await agent.keptSpeech()]).toEqual(['tidy the shelf', []]);
  });

  it('starts nothing when it is silence, a failure or a switch', async () => {
    onTestFinished(() => void setIncognito(false));
    await say('');
    expect(hearing()).toEqual(['Working out what you said', 'I did not catch that']);
    await say('Thank you.', null, false);
    await say('turn on incognito');
    expect(isIncognito()).toBe(true);
    api().provider.speech.always({ status: 400 });
    await receiveSpeech(clipOf(), null);
    expect(hearing().at(-1)).not.toMatch(/^$|Working out/);
    expect([agentListening(), turnCalls(api().provider)]).toEqual([false, []]);
  });
});

it('continues a stored run from a typed message, and says so when there is none', async () => {
  api().provider.chat.always(done('It is tidy.'));
  const { id } = await runTyped('tidy the shelf');
  dismissAgent();
  forgetFollowUp();
  expect([deliverTyped('unknown', 'and the desk'), deliverTyped(id, 'and the desk')]).toEqual([false, true]);
  expect((await runOnDesk(Boolean)).follows).toBe('tidy the shelf');
  await runsEnded();
});

it('announces a finished saved task once, and no other run', () => {
  const show = vi.spyOn(platform().notifications, 'show');
  const runs = [
    runOf({ id: 'saved', taskId: 'daily', phase: 'error', error: ' No __init__.py. ' }),
    runOf({ id: 'other', taskId: 'weekly', phase: 'done', result: 'It is **done**.' }),
    runOf({ phase: 'done' }),
  ];
  announceFinishedRuns({ runs });
  announceFinishedRuns({ runs });
  expect(show.mock.calls).toMatchObject([
    [{ title: 'Scheduled task', body: 'No __init__.py.' }],
    [{ title: 'Scheduled task', body: 'It is done.' }],
  ]);
});

it('tells of what is under the pointer, and that it is meant only with words that point', () => {
  const chain = [
    { role: 'pane', name: '', value: '', depth: 0 },
    { role: 'edit', name: 'To', value: 'a "b"', depth: 1 },
  ];
  const image = { dataUrl: 'data:image/png;base64,AA==', detail: 'high' as const };
  const seen = {
    isAskedAbout: false,
    point: { x: 1.4, y: 2 },
    target: { window: '', process: 'mail', chain },
    focus: { title: 'Inbox', process: 'x' },
    image,
    closeUp: image,
  };
  const facts = [
    'Window: Inbox',
    'App: mail',
    'Cursor at 1,2 when the key was pressed.',
    'Under the pointer, innermost first:',
    '  - edit "To" = "a \\"b\\""',
  ];
  const pointing = screenFor('What does this mean?', seen);
  expect(pointing?.summary.split('\n')).toEqual([
    'What the mouse pointer was on when they spoke:',
    ...facts,
    expect.stringContaining('Answer about that first'),
    expect.stringContaining('Two pictures follow'),
  ]);
  expect(pointing).toMatchObject({ image, closeUp: image });
  const request = 'Do I have time to fetch my bike at four? I think it takes half an hour';
  expect(screenFor(request, seen)).toEqual({
    summary: ['What the mouse pointer was on when they spoke:', ...facts].join('\n'),
  });

  expect(screenFor('How much was revenue in May?', { ...seen, isAskedAbout: true })).toMatchObject({ image });

  const unnamed = { ...seen, target: null };
  expect(screenFor('What does this mean?', unnamed)?.summary).toContain('go by the close-up');
  expect(screenFor(request, unnamed)).toBeNull();
  expect(screenFor('What does this mean?', { ...unnamed, closeUp: undefined })).toBeNull();
});

it('shows what is under the pointer to the run that asks about it', async () => {
  vi.spyOn(platform().screen, 'pointer').mockReturnValue({ x: 7, y: 9 });
  await captureScreenContext();
  api().provider.chat.next(done('It means hello.'));
  await say('What does that mean');
  expect(toldToModel(api().provider)).toContain('Cursor at 7,9 when the key was pressed.');
});
