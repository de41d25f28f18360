// The bar's recorder against Chromium's microphone, which plays a WAV file.
import type { Page } from '@playwright/test';
import { sum } from '../../../src/shared/basics/numbers.ts';
import { ScriptedBar, type Upload } from '../../support/e2e/bar.ts';
import { Loudspeakers } from '../../support/e2e/loudspeakers.ts';
import {
  codecOf,
  decode,
  joined,
  loudestLevel,
  RATE,
  silence,
  spoken,
  voicedSeconds,
  writeWav,
} from '../../support/e2e/sound.ts';
import { scriptBridge, takeOver } from '../../support/e2e/scripted-bridge.ts';
import { expect, test } from '../../support/e2e/test.ts';

const SENTENCES = [
  'we should buy three new computers for the office',
  'please call the bank before the end of the week',
  'the meeting will start at nine in the morning',
  'my brother is going to drive us to the airport',
  'there are many good books in the school library',
  'remember to water the garden every other day',
  'the children want to play outside after dinner',
];

const microphoneOf = (samples: Float32Array) => writeWav(test.info().outputPath('microphone.wav'), samples);
const secondsOf = (samples: Float32Array) => samples.length / RATE;
const oneSentence = () => joined([silence(0.5), spoken(SENTENCES[0] ?? '')]);

/** The latest audio of each piece, which is what gets transcribed. */
function piecesOf(uploads: Upload[]): Upload[] {
  return [
    ...new Map(uploads.filter(({ audio }) => audio.length > 0).map((each) => [each.index, each])).values(),
  ];
}

test('long speech goes up in pieces that cover it, and is transcribed again whole', async ({ launch }) => {
  test.slow();
  const speech = joined([silence(0.5), ...SENTENCES.flatMap((sentence) => [spoken(sentence), silence(0.9)])]);
  expect(secondsOf(speech)).toBeGreaterThan(25);

  const bar = await ScriptedBar.of(
    await launch({
      microphone: microphoneOf(speech),
      settings: { transcription: 'cloud', language: { languages: ['en', 'ar'] } },
    }),
  );
  await bar.startRecording();
  await bar.hear(secondsOf(speech) + 1);
  await bar.stopRecording();

  const uploads = await bar.uploads();
  const pieces = piecesOf(uploads);
  expect(pieces.length).toBeGreaterThan(1);
  expect(pieces.map(({ index }) => index)).toEqual([...pieces.keys()]);
  expect(pieces.map(({ audio }) => codecOf(audio))).toEqual(pieces.map(() => 'opus'));
  expect(uploads.at(-1)).toMatchObject({ kind: 'final', audio: Buffer.alloc(0) });
  expect(uploads.filter(({ sampleCount }) => sampleCount)).toEqual([]);
  const recorded = joined(pieces.map(({ audio }) => decode(audio)));
  expect(await bar.openMicrophones()).toBe(0);

  await bar.tell('onLanguage', 'en');
  await bar.tell('onInsertResult', { offerPaste: true });
  await bar.page.getByRole('button', { name: 'That was Arabic — transcribe it again' }).click();
  await expect.poll(async () => (await bar.uploads()).length).toBe(uploads.length + 1);
  const again = (await bar.uploads()).at(-1);
  expect(again).toMatchObject({ kind: 'final', language: 'ar' });
  expect(again?.index).toBeUndefined();
  const whole = decode(again?.audio ?? Buffer.alloc(0));
  expect(voicedSeconds(whole)).toBeGreaterThan(0.85 * voicedSeconds(speech));
  // By voiced time, since a pause in which the speaker stopped is not sent.
  expect(Math.abs(voicedSeconds(recorded) - voicedSeconds(whole)), 'all goes up once').toBeLessThan(0.1);
});

test('a hard cut is told with the piece that begins at it', async ({ launch }) => {
  const microphone = microphoneOf(oneSentence());
  const app = await launch({
    microphone,
    loopMicrophone: true,
    settings: { chunkSeconds: 3, transcription: 'local' },
  });
  const bar = await ScriptedBar.of(app);
  // A speaker who never draws breath.
  await bar.page.evaluate('AnalyserNode.prototype.getFloatTimeDomainData = (block) => block.fill(0.1)');
  await bar.startRecording();
  await expect.poll(async () => (await bar.uploads()).length, { timeout: 30_000 }).toBe(1);
  await bar.stopRecording();

  const [first, second] = await bar.uploads();
  expect(first).toMatchObject({ kind: 'piece', index: 0, hardCut: false, overlapMs: 0 });
  expect(second).toMatchObject({ index: 1, hardCut: true });
  expect(first?.sampleCount, 'the offline recogniser gets samples').toBeGreaterThan(RATE);
  // The recording and the samples are parted at the same place.
  for (const { audio, sampleCount = 0 } of [first, second].filter((upload) => upload !== undefined))
    expect(Math.abs(decode(audio).length - sampleCount)).toBeLessThan(0.1 * RATE);
});

test('a release after a pause that was read uploads nothing more', async ({ launch }) => {
  const app = await launch({ microphone: microphoneOf(oneSentence()), settings: { transcription: 'cloud' } });
  const bar = await ScriptedBar.of(app);
  // Reads are made only online, which the machine that runs the tests need not be.
  await bar.page.evaluate(`void Object.defineProperty(navigator, 'onLine', { value: true })`);
  // A read is rightly given up when the audio thread is slow to answer, so a busy machine may need another go.
  await expect(async () => {
    await bar.page.evaluate('uploads.length = 0');
    await bar.startRecording();
    await bar.hear(secondsOf(oneSentence()) + 1.5);
    await bar.stopRecording();
    expect((await bar.uploads()).at(-2)?.kind).toBe('pause read');
  }).toPass({ timeout: 30_000 });
  const uploads = await bar.uploads();
  expect(uploads.at(-1)).toMatchObject({ kind: 'final', audio: Buffer.alloc(0) });
  const voiced = sum(piecesOf(uploads).map(({ audio }) => voicedSeconds(decode(audio))));
  expect(voiced).toBeGreaterThan(0.8 * voicedSeconds(oneSentence()));
});

test('the first words are heard while the loudspeakers are still asleep', async ({ launch, desktop }) => {
  const sound = await Loudspeakers.start(desktop);
  await desktop.run('pactl', 'suspend-sink', 'speakers', '1');
  const bar = await ScriptedBar.of(await launch({ realSound: true }));
  await bar.startRecording();
  const words = spoken(SENTENCES[0] ?? '');
  await sound.play(words, 'voice');
  await bar.stopRecording();
  const heard = joined(piecesOf(await bar.uploads()).map(({ audio }) => decode(audio)));
  expect(voicedSeconds(heard)).toBeGreaterThan(0.8 * voicedSeconds(words));
});

test('silence uploads nothing, however long it lasts', async ({ launch }) => {
  const app = await launch({ microphone: microphoneOf(silence(10)), settings: { chunkSeconds: 3 } });
  const bar = await ScriptedBar.of(app);
  await bar.startRecording();
  await bar.hear(7.5);
  await bar.stopRecording();
  await bar.shows('idle');
  expect(await bar.uploads()).toEqual([]);
  expect(await bar.openMicrophones()).toBe(0);
  await expect.poll(() => app.log()).toContain('nothing was said');
});

test('quiet speech is raised without clipping, and its gain is remembered', async ({ launch }) => {
  const normal = joined([silence(0.5), ...SENTENCES.slice(0, 2).map((sentence) => spoken(sentence))]);
  const scale = 0.012 / loudestLevel(normal);
  const quiet = normal.map((sample) => sample * scale);
  const app = await launch({ microphone: microphoneOf(quiet), settings: { chunkedDictation: false } });
  const bar = await ScriptedBar.of(app);
  // Without the browser's own gain, the lift can only be ours.
  await bar.page.evaluate('window.microphoneOptions = { autoGainControl: false }');
  await bar.startRecording();
  await bar.hear(secondsOf(quiet));
  await bar.stopRecording();

  const uploads = await bar.uploads();
  expect(uploads.map(({ kind, index }) => [kind, index])).toEqual([['final', undefined]]);
  const recorded = decode(uploads[0]?.audio ?? Buffer.alloc(0));
  expect(loudestLevel(recorded)).toBeGreaterThan(3 * loudestLevel(quiet));
  expect(recorded.every((sample) => Math.abs(sample) < 0.95)).toBe(true);
  await expect.poll(() => app.log()).toMatch(/automatic volume: voice at -\d+ dBFS, raised up to \+\d/);
  expect(await bar.page.evaluate('localStorage["dorvane.autogain.v1"]')).toContain('"gain"');
});

/** Every microphone that the page opens. The computer's own sound is always there. */
const HIDDEN_RECORDERS = `
  window.microphones = [];
  window.reports = [];
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    if (window.unplugged) throw new DOMException('', 'NotFoundError');
    const microphone = await open(wanted);
    microphones.push(microphone);
    return microphone;
  };
  mediaDevices.getDisplayMedia = async () => new MediaStreamAudioDestinationNode(new AudioContext()).stream;
  for (const name of ['captureStarted', 'captureLost', 'captureBack', 'captureFailed'])
    dorvane.meet[name] = async () => void reports.push(name);
  ${takeOver('meet.onCaptureStart', 'startCapture')}
  window.lose = () => microphones.at(-1).getTracks()[0].dispatchEvent(new Event('ended'));
  window.plugIn = () => {
    window.unplugged = false;
    mediaDevices.dispatchEvent(new Event('devicechange'));
  };`;

/** Of a meeting, and of the wake word. */
async function loseMicrophones(page: Page): Promise<void> {
  const opened = () => page.evaluate<number>('microphones.length');
  await page.evaluate("location.hash = '#/recorder'");
  await scriptBridge(page, HIDDEN_RECORDERS);
  await expect(page.getByText('state: idle')).toBeVisible();
  await page.evaluate('startCapture(0)');
  const reports = () => page.evaluate<string[]>('reports');
  await expect.poll(reports).toEqual(['captureStarted']);
  await page.evaluate('lose()');
  await expect.poll(reports).toEqual(['captureStarted', 'captureBack']);
  await page.evaluate('unplugged = true, lose()');
  await expect.poll(async () => (await reports()).at(-1)).toBe('captureLost');
  await page.evaluate('plugIn()');
  await expect.poll(async () => (await reports()).at(-1)).toBe('captureBack');

  await page.evaluate("location.hash = '#/wake'");
  await page.reload();
  await expect.poll(opened).toBe(1);
  await page.evaluate('unplugged = true, lose(), void 0');
  await page.evaluate('plugIn()');
  await expect.poll(opened).toBe(2);
}

test('a refused, missing or lost microphone says so, and another takes its place where it can', async ({
  launch,
}) => {
  const app = await launch({ microphone: microphoneOf(oneSentence()) });
  const bar = await ScriptedBar.of(app);
  for (const failure of ['NotAllowedError', 'NotFoundError']) {
    await bar.page.evaluate(`window.microphoneFailure = '${failure}'`);
    await bar.tell('onPushStart');
    await expect(bar.page.getByRole('status')).toHaveText('Microphone unavailable');
  }
  await bar.page.evaluate('delete window.microphoneFailure');

  for (const ending of ['onCancel', 'onReset']) {
    await bar.startRecording();
    expect(await bar.openMicrophones()).toBe(1);
    await bar.tell(ending);
    await expect.poll(() => bar.openMicrophones()).toBe(0);
  }
  await bar.page.evaluate(`tellBar('onPushStart'), tellBar('onPushStop')`);
  await bar.shows('idle');
  expect(await bar.openMicrophones(), 'stopped while it was opening').toBe(0);
  expect(await bar.uploads()).toEqual([]);

  await bar.startRecording();
  await bar.hear(2);
  await bar.page.evaluate(`microphones.at(-1).getTracks()[0].dispatchEvent(new Event('ended'))`);
  await expect(bar.page.getByText('The microphone was disconnected')).toBeVisible();
  await expect.poll(async () => (await bar.uploads()).at(-1)?.kind).toBe('final');
  expect(codecOf(piecesOf(await bar.uploads())[0]?.audio ?? Buffer.alloc(0))).toBe('opus');

  await loseMicrophones(await app.page());
});
