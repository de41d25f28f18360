// Whole meetings in one process: the recorder's page is played by the test, everything else is real.
import fs from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { inEnglish } from '../../../../../test/support/in-english.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import type { FakeWindow } from '../../../../../test/support/fake-host/fake-window.ts';
import { holdFiles } from '../../../../../test/support/failing-disk.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { PROVIDER_KEY } from '../../../../../test/support/local-api/scripted-provider.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { wrapOf } from '../../../../../test/support/meetings/wraps.ts';
import type { PageBridge } from '../../../../shared/bridge/contract.ts';
import { isToBeFinished, type Wrap } from '../../../../shared/meetings/wrap.ts';
import { providersSaved } from '../../../core/account/local-api/providers-now.ts';
import { registerModelSettings } from '../../../core/account/handlers/model-settings.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { applySettingsChange } from '../../../core/store/settings-effects.ts';
import { looksSealed } from '../../../core/store/sealed.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { withoutCopies } from '../../../core/store/second-copy.ts';
import { finishLateWrites } from '../../../core/store/until-written.ts';
import { fileNamesIn } from '../../../core/store/upkeep.ts';
import { appendMeetingNotes, meetingForNotes } from '../../notes/notebook/meeting-notes.ts';
import { noCall } from '../calls/detect-call.ts';
import { finishWriteUps, registerMeetings, startMeetings, stopMeetings } from '../register.ts';
import { wrapBuilder, type WrapInput } from '../slots.ts';
import { steersMeeting } from '../spoken/meeting-branch.ts';
import { listMeetings, saveWrap } from '../store/meetings.ts';
import { listGlossary, listPeople } from '../store/people.ts';
import { loadWrap } from '../store/wrap-file.ts';
import { ensureWorker } from '../voices/host/diariser.ts';
import { openLivePanel } from '../windows/live-window.ts';
import { startMeeting } from './start.ts';
import { offerNotes } from './state.ts';
import { saveUnsaved } from './unsaved.ts';

const LONG = 'the plan for the new school is ready '.repeat(16).trim();

describe('with a speech provider', () => {
  const api = useLocalApi();
  let app: PageBridge;
  let unregister: () => void;

  beforeEach(() => {
    consoleLines();
    setIncognito(false);
    unregister = registerMeetings();
    app = api().host.openPage();
    api().provider.speech.always(LONG);
  });
  afterEach(() => {
    stopMeetings();
    unregister();
    setIncognito(false);
  });

  const view = async () => inEnglish(await app.meet.view());
  const phase = async () => (await view()).phase;
  const recorder = () => api().host.windows.named('recorder') as FakeWindow;
  const audio = new Uint8Array([1, 2, 3]);

  /** A recorder that confirms its stops, and delivers one more piece before the first. */
  async function record({ pieces = 1, last = 0, call = noCall() } = {}): Promise<PageBridge['meet']> {
    await startMeeting(call);
    const { meet } = api().host.openPage(recorder());
    let left = last;
    meet.onCaptureStop(async () => {
      for (; left > 0; left--) await meet.chunk(audio, 'audio/webm', 'system', 50_000, 1000, null);
      await meet.captureStopped();
    });
    await meet.captureStarted(true);
    for (let piece = 0; piece < pieces; piece++)
      await meet.chunk(audio, 'audio/webm', piece % 2 ? 'system' : 'mic', piece * 20_000, 20_000, null);
    return meet;
  }

  it('is named in the language of the interface', async () => {
    setSettings({ uiLanguage: 'ar' });
    await app.meet.startNotes();
    expect((await view()).title).toMatch(/^ملاحظات، \S+ \d+ \S+ \d\d:\d\d$/);
  });

  it('writes a meeting up with its last words, and keeps it', async () => {
    await record({ last: 1 });
    expect(await view()).toMatchObject({ phase: 'recording', status: 'Recording', startedBy: 'user' });
    const wrap = await app.meet.stop();
    expect(wrap?.segments.map(({ channel, speaker }) => [channel, speaker])).toEqual([
      ['mic', 'You'],
      ['system', 'Speaker 1'],
    ]);
    expect(await view()).toMatchObject({
      phase: 'ready',
      status: 'This meeting could not be analysed. The transcript is saved.',
    });
    expect(loadWrap(wrap?.meetingId ?? '')).toEqual(wrap);
    expect(api().host.windows.named('recorder')).toBeUndefined();
    // Opening another meeting leaves the bar with this one.
    saveWrap({ ...wrap!, meetingId: 'mtg_other', title: 'Another' });
    await app.meet.open('mtg_other');
    await app.meet.setThoughts('mtg_other', 'ask Dana');
    expect(await view()).toMatchObject({ phase: 'ready', meetingId: wrap?.meetingId, title: wrap?.title });
    await app.meet.deleteMeeting('mtg_other');
    expect([await phase(), await app.meet.wrap()]).toEqual(['ready', null]);
    await app.meet.open(wrap!.meetingId);
    expect([await phase(), await app.meet.wrap()]).toEqual(['idle', wrap]);
    expect(await app.meet.deleteMeeting(wrap!.meetingId)).toEqual([]);
    expect(await app.meet.wrap()).toBeNull();
  });

  it('ends at a word, which without a meeting is a text to type', async () => {
    expect(steersMeeting('End notes.')).toBe(false);
    await record();
    expect(steersMeeting('End notes.')).toBe(true);
    await expect.poll(phase).toBe('ready');
  });

  it('takes its offer back when calls are no longer to be noticed', async () => {
    offerNotes('Zoom call — take notes?');
    expect(await phase()).toBe('offered');
    applySettingsChange({ meet: { autoDetect: 'off' } });
    expect(await phase()).toBe('idle');
  });

  it.each([
    ['german', 'Wir treffen uns morgen früh im Büro, weil der Kunde die neuen Zahlen sehen möchte.'],
    ['dutch', 'Morgen spreken we af op kantoor omdat de klant de nieuwe cijfers wil bekijken.'],
  ])('keeps the words of a meeting in %s, which are gibberish in English', async (language, sentence) => {
    const text = `${sentence} `.repeat(10).trim();
    api().provider.speech.always({ text, fields: { language } });
    await record();
    expect(await app.meet.stop()).toMatchObject({ segments: [{ text }] });
  });

  it('keeps the few words of a call without a write-up, and writes up those of a talk', async () => {
    const notes = app.meet.startNotes();
    await expect.poll(phase).toBe('starting');
    await api().host.openPage(recorder()).meet.captureFailed('The microphone is not available');
    expect(inEnglish(await notes)).toEqual({
      ok: false,
      message: 'Notes could not start. Check the microphone and try again.',
    });

    api().provider.speech.always('only a few words');
    const meet = await record({ call: { ...noCall(), platform: 'zoom' } });
    await expect.poll(() => withoutCopies(fileNamesIn(dataPath('meet'))).length).toBe(1);
    await meet.captureLost('system');
    expect(await app.meet.stop()).toBeNull();
    const text = 'This meeting was too short to summarise — 4 words were recorded.';
    expect(await view()).toMatchObject({ phase: 'idle', status: text });
    const pill = api().host.windows.named('pill') as FakeWindow;
    expect(inEnglish(pill.payloads('transcript:status').at(-1))).toEqual({ text, phase: 'done' });
    const [kept] = listMeetings();
    const wrap = loadWrap(kept?.id ?? '');
    expect(wrap).toMatchObject({ segments: [{ text: 'only a few words' }] });
    expect([isToBeFinished(wrap!), wrap?.unread]).toEqual([false, undefined]);

    await record();
    expect(await app.meet.stop()).toMatchObject({ segments: [{ text: 'only a few words' }] });
    await record({ pieces: 0 });
    expect(await app.meet.stop()).toBeNull();
    expect(listMeetings()).toHaveLength(2);
  });

  it('uses the name that somebody was given while the meeting was written up', async () => {
    const written = Promise.withResolvers<void>();
    const build = vi.fn<(input: WrapInput) => Promise<Wrap>>(async ({ meetingId, roster, segments }) => {
      await written.promise;
      return wrapOf({ meetingId, participants: roster, segments });
    });
    onTestFinished(wrapBuilder.override(build));
    await record({ pieces: 2 });
    const stopped = app.meet.stop();
    await expect.poll(() => build.mock.calls).toHaveLength(1);
    await app.meet.namePerson('Speaker 1', 'Dana Lee', '');
    written.resolve();
    const wrap = await stopped;
    expect(wrap?.segments.map(({ speaker }) => speaker)).toEqual(['You', 'Dana Lee']);
    expect(wrap?.participants.map(({ name }) => name)).toContain('Dana Lee');
  });

  it('lists whoever introduces themselves in a call that does not tell who is there', async () => {
    api().provider.speech.always(`Hi Sam, this is Maya. ${LONG}`);
    await record({ pieces: 2 });
    const wrap = await app.meet.stop();
    expect(wrap?.segments.map(({ speaker }) => speaker)).toEqual(['You', 'Maya']);
    expect(wrap?.participants.map(({ name }) => name)).toEqual(['You', 'Maya']);
  });

  it('records the microphone alone for notes without a call', async () => {
    const asked = async (start: () => Promise<unknown>) => {
      void start();
      await expect.poll(recorder).toBeDefined();
      const started = () => recorder().sent.find(({ channel }) => channel === 'meet:capture-start')?.args;
      await expect.poll(started).toBeDefined();
      const args = started();
      await app.meet.cancel();
      return args;
    };
    expect(await asked(() => app.meet.startNotes())).toEqual([0, 'microphone']);
    expect(await asked(() => app.meet.start())).toEqual([0]);
  });

  it('stores the transcript before the write-up, which a cancel takes away again', async () => {
    setSettings({ meet: { keepAudio: true } });
    const writing = Promise.withResolvers<Wrap>();
    onTestFinished(wrapBuilder.override(() => writing.promise));
    await record();
    const stopped = app.meet.stop();
    await expect.poll(() => withoutCopies(fileNamesIn(dataPath('meet'))).length).toBe(1);
    await expect.poll(() => fileNamesIn(dataPath('meet-audio')).length).toBe(1);
    await expect.poll(phase).toBe('wrapping');
    expect(inEnglish(await app.meet.cancel())).toMatchObject({ phase: 'idle', status: 'Recording deleted' });
    writing.resolve(wrapOf());
    expect(await stopped).toBeNull();
    expect([listMeetings(), await phase()]).toEqual([[], 'idle']);
    for (const folder of ['meet', 'meet-audio']) expect(fs.readdirSync(dataPath(folder))).toEqual([]);
  });

  it('stops at once when a meeting is cancelled, also while its list is held', async () => {
    await record();
    await app.meet.stop();
    const { meetingId } = (await app.meet.wrap()) ?? {};
    await record();
    const free = holdFiles((file) => path.basename(file) === 'meet.json');
    expect(inEnglish(await app.meet.cancel())).toMatchObject({
      phase: 'idle',
      status: 'Recording stopped. It is deleted as soon as the list of meetings can be written.',
    });
    await expect(app.meet.deleteMeeting(meetingId!)).rejects.toThrow('is deleted as soon as');
    expect(listMeetings()).toEqual([]);
    free();
    finishLateWrites();
    expect(fs.readFileSync(dataPath('meet.json'), 'utf8')).not.toContain(meetingId);
  });

  it('lists a meeting once it is written up, with what the user noted until then', async () => {
    const writing = Promise.withResolvers<Wrap>();
    const build = vi.fn(() => writing.promise);
    onTestFinished(wrapBuilder.override(build));
    await record();
    const stopped = app.meet.stop();
    await expect.poll(() => build.mock.calls.length).toBe(1);
    expect(listMeetings()).toEqual([]);
    const { meetingId } = await view();
    const meeting = meetingForNotes(Date.now());
    expect(meeting?.id).toBe(meetingId);
    appendMeetingNotes(meeting!, 'ask Dana');
    writing.resolve(wrapOf({ meetingId: meetingId! }));
    expect(await stopped).toMatchObject({ thoughts: 'ask Dana' });
    expect(listMeetings()).toMatchObject([{ id: meetingId }]);
  });

  it('records the next meeting while the last one is written up', async () => {
    const writing = Promise.withResolvers<void>();
    const undo = wrapBuilder.override(async ({ meetingId, thoughts }) => {
      await writing.promise;
      return wrapOf({ meetingId, thoughts });
    });
    onTestFinished(undo);
    await record({ last: 1 });
    const first = app.meet.stop();
    await expect.poll(() => withoutCopies(fileNamesIn(dataPath('meet'))).length).toBe(1);
    const { meetingId: firstId } = await view();

    offerNotes('Zoom call — take notes?');
    expect(await view()).toMatchObject({ phase: 'offered', status: 'Zoom call — take notes?' });
    expect(await app.meet.decline('once')).toMatchObject({ phase: 'wrapping' });
    await record();
    expect(await view()).toMatchObject({
      phase: 'recording',
      meetingId: expect.not.stringContaining(firstId!),
    });
    appendMeetingNotes({ id: firstId!, title: 'First' }, 'ask Dana');
    writing.resolve();
    expect(await first).toMatchObject({ meetingId: firstId, thoughts: 'ask Dana' });
    expect([await phase(), await app.meet.wrap()]).toEqual(['recording', null]);
    expect(recorder().isClosed()).toBe(false);

    const second = await app.meet.stop();
    expect(await phase()).toBe('ready');
    expect(listMeetings().map(({ id }) => id)).toEqual([second?.meetingId, firstId]);
  });

  it('keeps the last words of a meeting whose provider fails while the next one is recorded', async () => {
    const words = Promise.withResolvers<void>();
    const failing = Promise.withResolvers<void>();
    api().provider.speech.always(async ({ audio: [piece] }) => {
      await (piece === 0 ? words : failing).promise;
      return piece === 0 ? LONG : { status: 401 };
    });
    const meet = await record({ pieces: 0 });
    for (const piece of [0, 1, 2, 3])
      await meet.chunk(new Uint8Array([piece]), 'audio/webm', 'mic', piece * 20_000, 20_000, null);
    const first = app.meet.stop();
    const { meetingId } = await view();
    await record({ pieces: 0 });
    const unread = () => fileNamesIn(dataPath('meet-unread', meetingId!)).length;

    words.resolve();
    await expect.poll(unread).toBe(3);
    expect(loadWrap(meetingId!)?.segments).toMatchObject([{ text: LONG }]);
    failing.resolve();
    expect(await first).toMatchObject({ meetingId, segments: [{ text: LONG }], unheardMs: 60_000 });
    expect([unread(), await phase()]).toEqual([3, 'recording']);
    // It did not wait for each piece in turn to fail.
    expect(api().provider.speech.calls.map(({ audio: [piece] }) => piece)).not.toContain(3);
  });

  it('keeps what was heard until the program ended, for the next start to write up', async () => {
    await record();
    await expect.poll(async () => (await view()).words).toBeGreaterThan(0);
    stopMeetings();
    expect(listMeetings()).toEqual([]);
    startMeetings();
    const [{ id, writeUps } = { id: '' }] = listMeetings();
    expect(writeUps).toBe(1);
    expect(loadWrap(id)?.segments).toMatchObject([{ speaker: 'You', text: LONG }]);
  });

  it('keeps the few words of a call that the end of the program cut short, without a write-up', async () => {
    api().provider.speech.always('only a few words');
    await record({ call: { ...noCall(), platform: 'zoom' } });
    await expect.poll(async () => (await view()).words).toBeGreaterThan(0);
    stopMeetings();
    startMeetings();
    const [kept] = listMeetings();
    expect(isToBeFinished(kept!)).toBe(false);
    expect(loadWrap(kept!.id)?.segments).toMatchObject([{ text: 'only a few words' }]);
  });

  it('keeps the sound that a provider which is away has not read, and reads it later, also after a restart', async () => {
    const { speech } = api().provider;
    speech.always({ status: 503, headers: { 'retry-after': '0' } });
    await record({ pieces: 2 });
    await expect.poll(async () => (await view()).error).toContain('What is said is kept');
    const { meetingId = '' } = (await app.meet.stop()) ?? {};
    expect(loadWrap(meetingId)).toMatchObject({ segments: [], unheardMs: 20_000, writeUps: 1 });
    const [kept = ''] = fileNamesIn(dataPath('meet-unread', meetingId));
    expect(looksSealed(fs.readFileSync(dataPath('meet-unread', meetingId, kept)))).toBe(true);

    stopMeetings();
    startMeetings();
    speech.always(LONG);
    await finishWriteUps();
    expect(loadWrap(meetingId)?.segments).toMatchObject([
      { channel: 'mic', text: LONG },
      { channel: 'system' },
    ]);
    expect([loadWrap(meetingId)?.unheardMs, fileNamesIn(dataPath('meet-unread', meetingId))]).toEqual([
      undefined,
      [],
    ]);
  });

  it.each([
    [
      'another piece is read',
      (meet: PageBridge['meet']) => meet.chunk(audio, 'audio/webm', 'mic', 40_000, 20_000, null),
    ],
    ['a provider is set', () => providersSaved.emit()],
  ])('says no longer that words are missing once %s', async (_, change) => {
    const { speech } = api().provider;
    speech.always({ status: 401 });
    const meet = await record({ pieces: 1 });
    const error = async () => (await view()).error;
    await expect.poll(error).toContain('What is said is kept');
    speech.always(LONG);
    await change(meet);
    await expect.poll(error).toBeNull();
  });

  it('stores what was heard also while it records, until the meeting is cancelled', async () => {
    await record();
    const stored = () => withoutCopies(fileNamesIn(dataPath('meet'))).length;
    await expect.poll(stored).toBe(1);
    expect(listMeetings()).toEqual([]);
    await app.meet.cancel();
    expect(stored()).toBe(0);
  });

  it('stores the transcript before the voices are told apart', async () => {
    // An earlier meeting may still be giving up its download, which this one would join.
    await ensureWorker();
    const sound = Promise.withResolvers<void>();
    const hub = await serveOnLoopback(async (_, response) => {
      await sound.promise;
      response.writeHead(404).end();
    });
    onTestFinished(hub.close);
    vi.stubEnv('DORVANE_ADDRESS_MODEL_HUB', hub.origin);
    const meet = await record();
    await meet.chunk(audio, 'audio/webm', 'mic', 20_000, 1000, new Float32Array(16_000));
    const stopped = app.meet.stop();
    await expect.poll(async () => (await view()).status).toBe('Telling the voices apart');
    const { meetingId } = await view();
    expect(loadWrap(meetingId!)?.segments[0]).toMatchObject({ speaker: 'You', text: LONG });
    sound.resolve();
    expect((await stopped)?.segments).toHaveLength(2);
  });

  it('keeps the transcript alone when the write-up fails', async () => {
    onTestFinished(wrapBuilder.override(() => Promise.reject(new Error('no model'))));
    await record();
    expect(await app.meet.stop()).toMatchObject({ tasks: [], segments: [{ text: LONG }] });
    expect(inEnglish((await view()).error)).toContain('could not be analysed');
  });

  it.each([
    ['began in incognito', [true, false], 0],
    ['saw incognito come and go', [false, true, false], 1],
    ['ends in incognito', [false, true], 0],
  ])('one that %s', async (_, switches, kept) => {
    const becauseOf = 'kept, because of Incognito.';
    setSettings({ meet: { keepAudio: true } });
    setIncognito(switches[0]!);
    await record({ pieces: 0 });
    expect((await view()).error).toBe(switches[0] ? `Nothing of this meeting is ${becauseOf}` : null);
    await api().host.openPage(recorder()).meet.chunk(audio, 'audio/webm', 'mic', 0, 20_000, null);
    for (const on of switches.slice(1)) setIncognito(on);
    await app.meet.stop();
    expect([await phase(), listMeetings().length]).toEqual(['ready', kept]);
    expect((await app.meet.wrap()) !== null).toBe(kept === 1);
    expect((await view()).status === `Nothing of this meeting was ${becauseOf}`).toBe(kept === 0);
    if (switches[0]) expect(fs.existsSync(dataPath('meet-audio'))).toBe(false);
  });

  it('writes up what was heard when the microphone fails after a pause, or the recorder dies', async () => {
    for (const end of ['fail', 'crash']) {
      const meet = await record();
      await app.meet.pause(true);
      expect(await phase()).toBe('paused');
      await app.meet.pause(false);
      if (end === 'fail') await meet.captureFailed('The microphone is not available');
      else recorder().crash();
      await expect.poll(phase).toBe('ready');
      expect(inEnglish((await view()).error)).toMatch(end === 'fail' ? 'microphone' : 'stopped working');
    }
    expect(listMeetings()).toHaveLength(2);
  });

  it('ends at once when nothing can be recorded, and goes on with the side that is left', async () => {
    const silent = await record({ pieces: 0 });
    await silent.captureFailed('The microphone is not available');
    expect(await view()).toMatchObject({ phase: 'idle', error: 'The microphone is not available' });
    const pill = api().host.windows.named('pill') as FakeWindow;
    await expect
      .poll(() => pill.payloads('transcript:status'))
      .toContainEqual({
        text: 'The microphone is not available',
        phase: 'failed',
      });

    const meet = await record();
    await meet.captureLost('system');
    expect(await view()).toMatchObject({
      phase: 'recording',
      error: expect.stringContaining('sound of the call'),
    });
  });

  it('says so when a meeting could not be stored, and stores it when it can', async () => {
    fs.writeFileSync(dataPath('meet'), 'in the way');
    await record();
    const wrap = await app.meet.stop();
    expect(await view()).toMatchObject({
      status: 'Not saved',
      error: expect.stringContaining('could not be saved'),
    });
    fs.rmSync(dataPath('meet'));
    saveUnsaved();
    expect(await view()).toMatchObject({ status: expect.stringContaining('saved.'), error: null });
    expect(loadWrap(wrap!.meetingId)).toEqual(wrap);
  });

  it('transcribes kept sound again, and loses no line of a part that fails', async () => {
    setSettings({ meet: { keepAudio: true } });
    await record({ pieces: 3 });
    const before = await app.meet.stop();
    api().provider.speech.always(({ audio: sent }) => (sent.length === 3 ? 'neue Worte' : { status: 400 }));
    const [, second = ''] = fs.readdirSync(dataPath('meet-audio', before!.meetingId)).sort();
    fs.writeFileSync(dataPath('meet-audio', before!.meetingId, second), 'other');
    const reply = await app.meet.setLanguage('de');
    expect(inEnglish(reply.message)).toMatch(/^Transcribed again\. One part/);
    expect(reply.wrap?.segments.map(({ text }) => text)).toEqual(['neue Worte', 'neue Worte', LONG]);
    expect(reply.wrap).toMatchObject({
      language: 'de',
      segments: [{ speaker: 'You' }, { speaker: 'Speaker 1' }, {}],
    });
    expect(path.extname(second)).toBe('.webm');
  });

  /** A meeting whose words the provider has yet to give, until `finish`. */
  async function transcribingAgain() {
    setSettings({ meet: { keepAudio: true } });
    await record();
    const { meetingId = '' } = (await app.meet.stop()) ?? {};
    const reading = Promise.withResolvers<string>();
    api().provider.speech.always(() => reading.promise);
    const again = app.meet.setLanguage('de');
    await expect.poll(phase).toBe('wrapping');
    const finish = async () => {
      reading.resolve('neue Worte');
      return inEnglish(await again);
    };
    return { meetingId, finish };
  }

  it('has nothing to open once a meeting was deleted while it was transcribed again', async () => {
    const { meetingId, finish } = await transcribingAgain();
    await app.meet.deleteMeeting(meetingId);
    expect(await finish()).toMatchObject({ ok: false, message: 'That meeting is gone.' });
    expect([await phase(), listMeetings()]).toEqual(['idle', []]);
  });

  it('deletes a meeting that is transcribed again, when told to', async () => {
    const { meetingId, finish } = await transcribingAgain();
    expect(inEnglish(await app.meet.cancel())).toMatchObject({ phase: 'idle', status: 'Recording deleted' });
    expect([listMeetings(), loadWrap(meetingId)]).toEqual([[], null]);
    expect(await finish()).toMatchObject({ ok: false, message: 'That meeting is gone.' });
    expect(await view()).toMatchObject({ phase: 'idle', status: 'Recording deleted' });
  });

  it('knows whom the user names, and what an answer teaches', async () => {
    const meet = await record({ pieces: 0 });
    api().provider.speech.next("That's Dana Lee, our designer.");
    const named = await app.meet.nameSpeech(audio, 'audio/webm');
    expect(named.roster.at(-1)).toMatchObject({ name: 'Dana Lee', role: 'Designer', source: 'memory' });
    const asked = api().provider.speech.calls.length;
    setSettings({ transcription: 'local' });
    await app.meet.nameSpeech(audio, 'audio/webm');
    expect(api().provider.speech.calls).toHaveLength(asked);
    setSettings({ transcription: 'auto' });
    await app.meet.confirmRoster(named.roster);
    expect(listPeople()).toHaveLength(1);
    await meet.chunk(audio, 'audio/webm', 'mic', 0, 20_000, null);
    const question = { affectsTaskIds: [], answer: null, learns: { phrase: 'arr', meaning: '' } };
    const text = 'Is "ARR" annual revenue?';
    onTestFinished(
      wrapBuilder.override(async ({ meetingId }) =>
        wrapOf({ meetingId, questions: [{ ...question, id: 'q', text }] }),
      ),
    );
    await app.meet.stop();
    expect(await app.meet.answer('q', ' Yes ')).toMatchObject({ questions: [{ answer: 'Yes' }] });
    expect(listGlossary()).toMatchObject([{ phrase: 'arr', meaning: 'annual revenue' }]);
    const meanings: Record<string, string> = {
      'the yearly income': 'the yearly income',
      'No idea': 'the yearly income',
      'Yes it is': 'annual revenue',
      'الدخل السنوي': 'الدخل السنوي',
      'أيوة هو ده': 'annual revenue',
    };
    for (const [answer, meaning] of Object.entries(meanings)) {
      await app.meet.answer('q', answer);
      expect(listGlossary()[0]?.meaning, answer).toBe(meaning);
    }
  });

  it('shows the transcript as it grows, until the recording ends', async () => {
    expect(openLivePanel().ok).toBe(false);
    await record();
    expect(inEnglish((await app.meet.openLive()).message)).toContain('on your screen only');
    const panel = api().host.windows.named('meet-live') as FakeWindow;
    expect(panel.options.excludeFromCapture).toBe(true);
    await expect
      .poll(() => panel.payloads('meet:live').at(-1))
      .toMatchObject({ lines: [{ speaker: 'You', text: LONG }] });
    const sent = panel.payloads('meet:live').length;
    expect(await app.meet.liveThoughts('ask about windows')).toBe(true);
    await vi.waitFor(() => expect(panel.payloads('meet:live').length).toBeGreaterThan(sent), 3000);
    expect(await app.meet.stop()).toMatchObject({ thoughts: 'ask about windows' });
    expect(panel.isClosed()).toBe(true);
  });
});

describe('without a speech provider', () => {
  const api = useLocalApi({ speech: false });

  it('keeps the sound of a meeting, says what is missing, and reads it as soon as there is a provider', async () => {
    consoleLines();
    const unregister = registerMeetings();
    onTestFinished(() => {
      stopMeetings();
      unregister();
    });
    registerModelSettings();
    const { meet, models } = api().host.openPage();
    await meet.start();
    const page = api().host.openPage(api().host.windows.named('recorder')).meet;
    page.onCaptureStop(() => void page.captureStopped());
    await page.captureStarted(true);
    const warning = 'What is said is kept. No speech provider is set. Choose one in Settings, then Agent.';
    expect([inEnglish(await meet.view()).error, inEnglish(await meet.live()).note]).toEqual([
      warning,
      warning,
    ]);
    await page.chunk(new Uint8Array([1]), 'audio/webm', 'mic', 0, 1000, null);
    expect(await meet.stop()).toMatchObject({ segments: [], unheardMs: 1000 });
    expect(inEnglish(await meet.view())).toMatchObject({
      phase: 'ready',
      status: 'Nothing could be transcribed yet. The sound is kept.',
      error: 'No speech provider is set. Choose one in Settings, then Agent.',
    });

    expect(await meet.setLanguage('de')).toMatchObject({ ok: true, wrap: { language: 'de' } });

    const { url, speech } = api().provider;
    speech.always(LONG);
    await models.save('speech', { address: url, model: 'scripted', key: PROVIDER_KEY });
    await expect.poll(async () => (await meet.wrap())?.segments).toMatchObject([{ text: LONG }]);
    expect(speech.calls.at(-1)).toMatchObject({ fields: { language: 'de' } });
    const status = async () => inEnglish(await meet.view()).status;
    await expect.poll(status).toBe('This meeting could not be analysed. The transcript is saved.');
  });
});
