import fs from 'node:fs';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { AUDIO_TYPE, audioOf } from '../../../../test/support/dictation/dictation-road.ts';
import { useDictation } from '../../../../test/support/dictation/use-dictation.ts';
import { fillDisk } from '../../../../test/support/failing-disk.ts';
import { seedProviders } from '../../../../test/support/local-api/data-folder.ts';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { DAY_MS, MINUTE_MS } from '../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { chunkSessionExists } from '../../speech/cleanup/pieces/sessions.ts';
import { noteCloudOutcome } from '../../speech/transcription/cloud/health.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { finishLateWrites } from '../../core/store/until-written.ts';
import { stopDictationService } from '../register.ts';
import { liveness } from '../../shell/hotkeys/hook/liveness.ts';
import { cancelActiveRecording } from '../session/endings.ts';
import { noteKeyPressed } from '../session/purpose-keys.ts';
import { startCommandDictation, stopDictation } from '../session/start-stop.ts';
import { spokenBranches } from '../slots.ts';
import { bringBack, timeAgo } from './bring-back.ts';
import { takeDraft } from './drafts.ts';
import { holdInFlight } from './hold.ts';
import { noteInHistory } from './history-note.ts';
import {
  jobPath,
  listJobs,
  MANIFEST,
  pendingDictations,
  writeManifest,
  type PendingDictationJob,
} from './jobs.ts';
import { stopOfflineRecovery, sweep } from './sweep.ts';

const road = useDictation();

const SAID = [
  'We should buy three new computers for the office.',
  'Please call the bank before the end of the week.',
  'The meeting will start at nine in the morning.',
] as const;
/** Refused at once, and yet worth another try. */
const DOWN = { status: 409 };

const speech = () => road().api.provider.speech;
const clipboard = () => road().api.host.clipboard.readText();
const folders = () => (fs.existsSync(jobPath('')) ? fs.readdirSync(jobPath('')) : []);

/** The provider knows each piece by its label, and fails on those in `failing`. */
function hear(...failing: number[]): void {
  speech().always(({ audio: [label = 0] }) => (failing.includes(label) ? DOWN : (SAID[label] ?? '')));
}

function putJob(id: string, labels: number[], fields: Partial<PendingDictationJob> = {}): void {
  const pieces = labels.map((index) => ({
    index,
    file: `piece-${index}.bin`,
    mimeType: AUDIO_TYPE,
    durationMs: 5000,
    hardCut: false,
  }));
  writeManifest({
    id,
    savedAt: Date.now(),
    pieces,
    known: [],
    attempts: 0,
    whole: true,
    language: null,
    ...fields,
  });
  for (const { index, file } of pieces) fs.writeFileSync(jobPath(id, file), audioOf(5000, index));
}

describe('a recording that did not transcribe', () => {
  test('is kept, retried by itself, and typed where it was spoken as one history entry', async () => {
    await road().dictate(DOWN);
    expect(road().notices()).toEqual(['Still working on that one — your recording is safe.']);
    expect(road().history()).toMatchObject([{ tag: 'kept', correctedText: '' }]);
    speech().always('We should of left a hour ago, comma, I think.');
    const correctedText = 'We should have left an hour ago, I think.';
    await expect.poll(() => road().pasted).toEqual([correctedText]);
    expect([road().history(), folders()]).toMatchObject([[{ tag: 'recovered', correctedText }], []]);
  });

  test('is not lost where the disk is full too', async () => {
    const free = fillDisk(dataPath());
    onTestFinished(free);
    await road().dictate(DOWN);
    expect(road().notices()).toEqual([expect.stringContaining('keep Dorvane open')]);
    expect(road().history()).toEqual([]);
    speech().always(SAID[0]);
    await expect.poll(() => road().pasted).toEqual([SAID[0]]);

    stopOfflineRecovery();
    await road().dictate(DOWN);
    stopOfflineRecovery();
    free();
    finishLateWrites();
    expect([folders(), road().history()]).toMatchObject([{ length: 1 }, [{ tag: 'kept' }, {}]]);
    speech().always(SAID[0]);
    await sweep();
    expect([road().pasted, folders()]).toEqual([[SAID[0], SAID[0]], []]);
  });

  test('is kept until there is a provider, when none is set', async () => {
    seedProviders(dataPath(), road().api.provider, { speech: false });
    await road().dictate(DOWN);
    expect(road().notices()).toEqual([expect.stringContaining('kept until it is ready')]);
    expect(road().history()).toMatchObject([{ tag: 'kept', needsRecogniser: true }]);
  });

  test('is kept, and the user told at once, when the provider refuses the key', async () => {
    const told =
      'Your recording is saved. The provider refuses the key (401). Check it in Settings, then Agent.';
    await road().dictate({ status: 401 });
    expect(road().notices()).toEqual([told]);
    expect(road().history()).toMatchObject([{ tag: 'kept' }]);

    // All of it went up while it was spoken.
    speech().always({ status: 401 });
    await road().begin();
    await road().recording.chunk('early', 0, audioOf(9000), AUDIO_TYPE, 9000, false);
    await road().finish(new Uint8Array(), AUDIO_TYPE, 9000, '', 'early', 1, false);
    expect(road().notices()).toEqual([told, told]);
  });

  test('is kept until there is a model, when all is to stay on this computer', async () => {
    road().configure({ transcription: 'local' });
    await road().dictate(DOWN);
    expect(road().notices()).toEqual([expect.stringContaining('kept until it is ready')]);
    expect(road().history()).toMatchObject([{ tag: 'kept', needsRecogniser: true }]);
  });

  test('is copied instead when another window is in front by then', async () => {
    await road().dictate(DOWN);
    stopOfflineRecovery();
    road().peer.always('fg', { hwnd: 77, pid: 5, process: 'mail', title: 'Mail' });
    speech().always(SAID[0]);
    await sweep();
    expect([road().pasted, await clipboard()]).toEqual([[], SAID[0]]);
  });

  test('does not sit out its back-off once a recording has gone through again', async () => {
    putJob('waiting', [1], { attempts: 12 });
    hear();
    noteCloudOutcome(false);
    noteCloudOutcome(true);
    await expect.poll(clipboard).toBe(SAID[1]);
  });

  test.each([
    ['note', () => noteKeyPressed('quick')],
    ['commandMode', startCommandDictation],
  ] as const)('is never typed into the field when it was for the %s branch', async (branch, start) => {
    onTestFinished(spokenBranches.fill(branch, () => undefined));
    await road().dictate(DOWN, start);
    stopOfflineRecovery();
    speech().always(SAID[0]);
    await sweep();
    expect([road().pasted, await clipboard()]).toEqual([[], SAID[0]]);
  });

  test('is never uploaded once the user keeps their voice on this computer', async () => {
    await road().dictate(DOWN);
    road().configure({ transcription: 'local' });
    speech().calls.length = 0;
    await sweep();
    expect([speech().calls, listJobs().jobs]).toMatchObject([[], [{ attempts: 0 }]]);
  });

  test('is not made private by incognito that came and went before its retry', async () => {
    await road().dictate(DOWN);
    speech().always(SAID[0]);
    setIncognito(true);
    setIncognito(false);
    await expect.poll(() => road().history()).toMatchObject([{ tag: 'recovered' }]);
  });

  test('waits while incognito is on', async () => {
    await road().dictate(DOWN);
    speech().always(SAID[0]);
    setIncognito(true);
    await sweep();
    expect(pendingDictations()).toBe(1);
    setIncognito(false);
    await sweep();
    expect(road().history()).toMatchObject([{ tag: 'recovered' }]);
  });

  test('leaves nothing on disk in incognito', async () => {
    setIncognito(true);
    await road().dictate(DOWN);
    expect([folders(), road().history()]).toEqual([[], []]);
  });
});

describe('of a dictation in pieces', () => {
  let count = 0;

  async function dictateInPieces(lastPieceMs: number): Promise<void> {
    const id = `pieces-${count++}`;
    await road().begin();
    for (const index of [0, 1])
      await road().recording.chunk(id, index, audioOf(5000, index), AUDIO_TYPE, 5000, false);
    await road().finish(audioOf(lastPieceMs, 2), AUDIO_TYPE, 15_000, '', id, 2, false);
  }

  test.each([
    {
      name: 'a middle piece',
      failing: [1],
      lastMs: 5000,
      typed: [0, 2],
      notice: 'Part of that',
      whole: [0, 1, 2],
    },
    {
      name: 'the last piece',
      failing: [2],
      lastMs: 5000,
      typed: [0, 1],
      notice: 'the last few seconds',
      whole: [0, 1, 2],
    },
    {
      name: 'a piece before a failed scrap',
      failing: [1, 2],
      lastMs: 390,
      typed: [0],
      notice: 'Part of that',
      whole: [0, 1],
    },
  ])(
    '$name is kept, and the whole text is copied later',
    async ({ failing, lastMs, typed, notice, whole }) => {
      const textOf = (labels: number[]) => labels.map((label) => SAID[label]).join(' ');
      hear(...failing);
      await dictateInPieces(lastMs);
      expect([road().pasted, road().notices()]).toEqual([[textOf(typed)], [expect.stringContaining(notice)]]);
      hear();
      await sweep();
      expect([await clipboard(), road().pasted.length]).toEqual([textOf(whole), 1]);
    },
  );

  test.each([0, 390])('a last piece of %i ms is not missed', async (lastMs) => {
    hear(2);
    await dictateInPieces(lastMs);
    expect([road().pasted, road().notices(), folders()]).toEqual([[`${SAID[0]} ${SAID[1]}`], [], []]);
  });

  test('none may come back, and then all of it is waited for', async () => {
    hear(0, 1);
    await dictateInPieces(0);
    expect(road().notices()).toEqual([expect.stringContaining('it will be typed here when it comes back')]);
    const [kept] = listJobs().jobs;
    expect(kept).toMatchObject({ whole: true });
    // They are kept in the order in which they failed.
    expect(new Set(kept?.pieces.map(({ index }) => index))).toEqual(new Set([0, 1]));
  });
});

describe('the pieces of a recording that is never handed in', () => {
  /** The first piece comes back; the second is still in the air, as a pause read or as a piece. */
  async function speak(second?: 'piece' | 'pause read'): Promise<string> {
    const id = crypto.randomUUID();
    const lines = consoleLines();
    const send = (index: number, inPause: boolean) =>
      road().recording.chunk(id, index, audioOf(5000, index), AUDIO_TYPE, 5000, false, undefined, 0, inPause);
    speech().always(({ audio }) => (audio[0] === 0 ? SAID[0] : { ending: 'stall' }));
    await road().begin();
    await send(0, false);
    await expect.poll(() => lines.join()).toContain('piece 0 back in');
    if (second) await send(1, second === 'pause read');
    return id;
  }

  test.each([
    { how: 'the bar crashes', second: 'piece', end: () => road().bar.crash() },
    { how: 'the recorder gives up', second: 'pause read', end: () => road().recording.setActive(false) },
    { how: 'the program quits', second: 'piece', end: stopDictationService },
  ] as const)('are copied later when $how', async ({ second, end }) => {
    const id = await speak(second);
    await end();
    hear();
    await sweep();
    const text = `${SAID[0]} ${SAID[1]}`;
    expect([await clipboard(), road().pasted, chunkSessionExists(id)]).toEqual([text, [], false]);
    expect(road().history()).toMatchObject([{ tag: 'recovered', correctedText: text }]);
  });

  test('need no cloud when all of them had come back', async () => {
    await speak();
    road().bar.crash();
    road().api.host.network.online = false;
    await sweep();
    expect([await clipboard(), folders()]).toEqual([SAID[0], []]);
  });

  test('are let go at a cancel, and so is one that crosses it', async () => {
    const id = await speak('piece');
    cancelActiveRecording();
    await road().recording.chunk('too-late', 0, audioOf(5000, 1), AUDIO_TYPE, 5000, false);
    await road().recording.setActive(false);
    expect([chunkSessionExists(id), takeDraft(id), folders()]).toEqual([false, undefined, []]);
  });

  test('leave nothing in incognito', async () => {
    setIncognito(true);
    await speak('piece');
    road().bar.crash();
    expect([folders(), road().history()]).toEqual([[], []]);
  });
});

describe('the copy of the recording under way', () => {
  const copy = (id: string, offset: number, seconds: number) =>
    road().recording.copy(id, offset, audioOf(seconds * 1000, 0), AUDIO_TYPE);
  const copied = () => folders().map((folder) => fs.statSync(jobPath(folder, 'piece-0.bin')).size);

  /** As a start finds the folder that a power cut has left. */
  function powerCut(): void {
    for (const folder of folders()) {
      const manifest = JSON.parse(fs.readFileSync(jobPath(folder, MANIFEST), 'utf8'));
      fs.renameSync(jobPath(folder), jobPath(`cut-${folder}`));
      writeManifest({ ...manifest, id: `cut-${folder}`, inflight: 'an earlier run' });
    }
  }

  test('has what was said until the power was cut, and comes back once, on the clipboard', async () => {
    const id = crypto.randomUUID();
    await road().begin();
    await copy(id, 0, 3);
    await copy(id, 9000, 3);
    await expect.poll(copied).toEqual([18_000]);
    powerCut();
    await road().recording.setActive(false);
    hear();
    await sweep();
    expect([await clipboard(), road().pasted, road().history().length]).toEqual([SAID[0], [], 1]);
  });

  test('is there for each dictation that a quit has kept from being written, and they come back in order', async () => {
    const { promise: answered, resolve: answer } = Promise.withResolvers<void>();
    speech().always({ text: 'Too late.', after: answered });
    const kept = () => folders().filter((folder) => fs.existsSync(jobPath(folder, MANIFEST))).length;
    const writing: Promise<unknown>[] = [];
    for (const label of [0, 1]) {
      await road().begin();
      stopDictation();
      writing.push(road().recording.stop(audioOf(5000, label), AUDIO_TYPE, 5000));
      await expect.poll(kept).toBe(label + 1);
    }
    await road().begin();
    await copy(crypto.randomUUID(), 0, 3);
    await expect.poll(kept).toBe(3);
    powerCut();
    stopDictationService();
    hear();
    await sweep();
    expect(await clipboard()).toBe([SAID[0], SAID[1], SAID[0]].join('\n\n'));
    answer();
    await Promise.all(writing);
  });

  test('stays until a dictation in pieces has arrived, also when the provider is away', async () => {
    const id = crypto.randomUUID();
    speech().always({ ending: 'stall' });
    await road().begin();
    await copy(id, 0, 3);
    await road().recording.chunk(id, 0, audioOf(5000, 0), AUDIO_TYPE, 5000, false);
    const finished = road().finish(audioOf(2000, 1), AUDIO_TYPE, 7000, '', id, 1);
    await copy(id, 9000, 4);
    await expect.poll(copied).toEqual([21_000]);
    cancelActiveRecording();
    await finished;
    await expect.poll(folders).toEqual([]);
  });

  test.each([
    ['a dictation that arrived', () => road().finish()],
    ['a cancelled one', async () => cancelActiveRecording()],
    ['one without words', () => road().recording.setActive(false)],
    ['one that incognito has touched', async () => setIncognito(true)],
  ])('goes with %s, and does not begin again', async (_name, end) => {
    hear();
    await road().begin();
    await copy('a', 0, 3);
    await expect.poll(copied).toEqual([9000]);
    await end();
    await copy('a', 9000, 3);
    await expect.poll(folders).toEqual([]);
  });
});

test('words that come back during a paste are not pasted in its place', async () => {
  let copied: Promise<void> | undefined;
  road().peer.always('pasteinto', async () => {
    copied = bringBack([{ id: 'earlier', text: SAID[1], words: 10, savedAt: Date.now() }]);
    await new Promise(setImmediate);
    road().pasted.push(await clipboard());
    return { ok: true };
  });
  await road().dictate(SAID[0]);
  await copied;
  expect([road().pasted, await clipboard()]).toEqual([[SAID[0]], SAID[1]]);
});

describe('the sweep', () => {
  test("copies what it recovers as one text, oldest first, an earlier run's unfinished recording among it", async () => {
    putJob('a', [1]);
    putJob('inflight-b', [0], { savedAt: Date.now() - 5 * MINUTE_MS, inflight: 'an earlier run' });
    hear();
    await sweep();
    expect(await clipboard()).toBe(`${SAID[0]}\n\n${SAID[1]}`);
    expect(
      road()
        .history()
        .map(({ id }) => id),
    ).toEqual(['transcript-kept-a', 'transcript-kept-inflight-b']);
    const told = road()
      .bar.payloads('transcript:status')
      .map((status) => fillPlaceholders(Object(status).text));
    expect(told).toEqual([expect.stringContaining('2 dictations, and copied them')]);
  });

  test('puts what comes back later beside what still waits to be pasted, in the order in which it was said', async () => {
    hear();
    const comesBack = async (label: number, savedAt = Date.now()) => {
      putJob(`job-${label}`, [label], { savedAt });
      await sweep();
    };
    await comesBack(1);
    await comesBack(0, Date.now() - MINUTE_MS);
    expect(await clipboard()).toBe(`${SAID[0]}\n\n${SAID[1]}`);
    onTestFinished(() => void (liveness.lastPasteAt = 0));
    liveness.lastPasteAt = Date.now() + 1;
    await comesBack(2);
    expect(await clipboard()).toBe(SAID[2]);
    await road().api.host.clipboard.writeText('copied by hand');
    liveness.lastPasteAt = 0;
    await comesBack(1);
    expect(await clipboard()).toBe(SAID[1]);
  });

  test('recovers a recording once, though the program was killed with two copies of it on disk', async () => {
    putJob('a', [0], { recording: 'one' });
    putJob('inflight-a', [0], { recording: 'one', inflight: 'an earlier run' });
    hear();
    await sweep();
    expect([await clipboard(), road().history().length]).toEqual([SAID[0], 1]);
  });

  test('keeps its progress when a piece fails, and drops one that will never transcribe', async () => {
    putJob('a', [0, 1, 2]);
    hear(1);
    await sweep();
    expect(listJobs().jobs).toMatchObject([
      { attempts: 1, known: [{ index: 0 }], pieces: [{ index: 1 }, { index: 2 }] },
    ]);
    speech().when(({ audio }) => audio[0] === 1, { status: 413 });
    await sweep();
    expect(await clipboard()).toBe(`${SAID[0]} ${SAID[2]}`);
  });

  test('gives up on what is too old or was tried too often', async () => {
    putJob('old', [0], { savedAt: Date.now() - 3 * DAY_MS - 1 });
    putJob('tried', [0], { attempts: 288 });
    noteInHistory({ jobId: 'tried', savedAt: Date.now(), text: '', status: 'kept' });
    await sweep();
    expect([folders(), speech().calls]).toEqual([[], []]);
    expect(road().history()).toMatchObject([{ tag: 'given-up' }]);
  });

  test('reads the audio again whose manifest is damaged, and leaves what it cannot read just now', async () => {
    putJob('damaged', [2, 0]);
    putJob('done with', [2]);
    putJob('locked', [1]);
    fs.writeFileSync(jobPath('damaged', MANIFEST), '{"cut');
    fs.rmSync(jobPath('done with', MANIFEST));
    const { readFileSync } = fs;
    const reading = vi.spyOn(fs, 'readFileSync').mockImplementation((file, options) => {
      if (file === jobPath('locked', MANIFEST)) throw Object.assign(new Error('busy'), { code: 'EBUSY' });
      return readFileSync(file, options);
    });
    hear();
    await sweep();
    expect([folders(), await clipboard()]).toEqual([['locked'], `${SAID[0]} ${SAID[2]}`]);
    reading.mockRestore();
    await sweep();
    expect(await clipboard()).toContain(SAID[1]);
  });

  test('transcribes in the language that the recording was pinned to', async () => {
    const said = 'لازم نشتري تلات كمبيوترات جديدة للمكتب الاسبوع ده';
    putJob('a', [0], { language: 'ar' });
    speech().always({ text: said, fields: { language: 'arabic' } });
    await sweep();
    expect([speech().calls[0]?.fields.language, await clipboard()]).toEqual(['ar', said]);
  });

  test("uploads no file from outside a job's folder", async () => {
    fs.writeFileSync(dataPath('secret'), audioOf(5000));
    const piece = { index: 0, file: '../../secret', mimeType: AUDIO_TYPE, durationMs: 5000, hardCut: false };
    putJob('a', [], { pieces: [piece] });
    await sweep();
    expect(speech().calls).toEqual([]);
  });

  test('leaves a recording that is being transcribed, whose copy goes when incognito is switched on', async () => {
    const recording = {
      audio: audioOf(5000),
      mimeType: AUDIO_TYPE,
      durationMs: 5000,
      samples: new Float32Array(8),
    };
    holdInFlight(recording, null, 'held');
    const files = () => folders().flatMap((id) => fs.readdirSync(jobPath(id)));
    await expect.poll(files).toEqual([MANIFEST, 'piece-0.bin', 'piece-0.f32']);
    await sweep();
    expect([folders().length, speech().calls]).toEqual([1, []]);
    setIncognito(true);
    await expect.poll(folders).toEqual([]);
  });
});

test('how long ago a dictation was given', () => {
  expect([0.4, 1, 59, 60, 150].map((minutes) => fillPlaceholders(timeAgo(0, minutes * MINUTE_MS)))).toEqual([
    'a moment ago',
    'a minute ago',
    '59 minutes ago',
    'an hour ago',
    '3 hours ago',
  ]);
});
