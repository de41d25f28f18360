// The agent's calls, from an opened recording to the saved file. Only the drawing is stood in for.
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useAgent } from '../../../../test/support/agent/use-agent.ts';
import { toolContext, withTools } from '../../../../test/support/agent/tools.ts';
import { knownRecording } from '../../../../test/support/video/known-recording.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { cleanScopes } from '../../../shared/agent/safety/scopes.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import type { ResolvedEdl } from '../../../shared/video/footage/resolve-edl.ts';
import { uniquePath } from '../../abilities/files/free-name.ts';
import { findTool } from '../../agent/tools/registry.ts';
import type { ToolContext, ToolResult } from '../../agent/tools/tool.ts';
import { grabStills } from '../media/frames/look-at-video.ts';
import type { ExportOptions, ExportRequest } from '../video-render/export/request.ts';
import { cancelExport } from './export/live-exports.ts';
import { edlFor } from './plan/open-for-edit.ts';
import { editorHandOff, hasBeat } from './slots.ts';
import { saveEdl } from './store/edl-store.ts';
import { type FootageCache, readCache, writeCache } from './store/footage-cache.ts';
import { footageToolSpecs } from './tools.ts';
import {
  recordingWords,
  saveRecording,
  setWordsCut,
  stepThroughEdits,
} from './transcript/recording-words.ts';

interface Drawing extends ExportRequest {
  end: (state?: 'done' | 'failed') => void;
}

const drawings: Drawing[] = [];
let endsAtOnce = true;
const whole = { lostTracks: 0, sourceErrors: [], missingFonts: [] };
let lacking = {};
let places: Map<string, { where: string }> | undefined;

vi.mock('../video-render/export/run-export.ts', () => ({
  runExport: async (request: ExportRequest, { signal, onStatus }: ExportOptions) => {
    const { promise, resolve } = Promise.withResolvers<string>();
    drawings.push({ ...request, end: (state = 'done') => resolve(state) });
    signal?.addEventListener('abort', () => resolve('cancelled'));
    onStatus?.({ state: 'rendering', progress: 0.4, message: 'Drawing the frames' } as never);
    if (endsAtOnce) resolve('done');
    const state = await promise;
    if (state !== 'done') return { state, progress: 0.4, message: state === 'failed' ? 'Failed' : 'Stopped' };
    const outputPath = uniquePath(request.outPath, existsSync);
    writeFileSync(outputPath, 'a video');
    const stats = { ...whole, ...lacking, places };
    return { state, progress: 1, message: 'Your video is ready', outputPath, stats };
  },
}));

vi.mock('../media/recordings/transcribe-video.ts', async (original) => ({
  ...(await original<object>()),
  transcribeVideo: async () => ({ segments: [{ start: 0, end: 9000, text: 'Hello.' }], durationMs: 12_000 }),
}));

vi.mock('../media/frames/look-at-video.ts', async (original) => ({
  ...(await original<object>()),
  grabStills: vi.fn(async () => []),
}));

const heard = vi.hoisted(() => new Set<string>());

/** The recording has no sound. */
vi.mock('./words/exact/hear-words.ts', () => ({
  hearWords: async (cache: unknown, phrases: readonly string[]) => {
    for (const phrase of phrases) heard.add(phrase);
    return cache;
  },
  hearFillers: async ({ words }: FootageCache) => words,
}));

const api = useAgent();
const videos = () => api().host.app.paths.videos;
const talk = () => path.join(videos(), 'talk.mp4');

beforeEach(async () => {
  drawings.length = 0;
  endsAtOnce = true;
  places = undefined;
  withTools(...footageToolSpecs);
  mkdirSync(videos(), { recursive: true });
  const said = [
    [2, 6, 'Good morning to all.'],
    [12, 16, 'We sold 40 cakes.'],
  ] as const;
  await knownRecording(talk(), said, 20);
});

function call(
  verb: string,
  args: UnknownRecord = {},
  context: Partial<ToolContext> = {},
): Promise<ToolResult> {
  return findTool(`footage.${verb}`)!.run(args, toolContext(context));
}
const textOf = async (verb: string, args: UnknownRecord = {}, context: Partial<ToolContext> = {}) =>
  (await call(verb, args, context)).text;

test('a request is carried out and saved, with its captions beside it', async () => {
  const progress = vi.fn();
  const request = 'caption it, cut the silences';
  const { text, file } = await call('edit', { request, media: [`"${talk()}"`] }, { progress });
  const saved = path.join(videos(), 'talk (edited 16x9).mp4');
  expect(text).toBe(
    `Cut 3 silences (11s shorter): 0:00–0:01.9, 0:06.2–0:11.9, 0:16.2–0:20. Added captions from what's said. Saved and verified (playing now):\n  ${saved}\nIt is 0:09 long now.`,
  );
  expect(file).toEqual({ path: saved, name: path.basename(saved), bytes: 7 });
  expect(progress.mock.calls.flat().map((line) => fillPlaceholders(line))).toEqual([
    'Editing',
    'Saving: Drawing the frames · 40%',
  ]);
  expect(readFileSync(saved.replace('.mp4', '.srt'), 'utf8')).toMatch(
    /^1\n00:00:00,150 --> .*\nGood morning to all\.\n/,
  );
  const [{ audio, payload, totalFrames } = {} as Drawing] = drawings;
  expect(payload).toMatchObject({ burnCaptions: true, reframeMode: 'fill', format: '16:9' });
  expect(totalFrames).toBe(258);
  expect(audio).toMatchObject({
    sources: [{ key: 'v1', path: talk(), least: { lufs: -16, mostDb: 45 } }],
    segments: [
      { key: 'v1', at: 0, from: 1.85, gain: 1, fadeMs: 24 },
      { at: expect.closeTo(4.288), from: expect.closeTo(11.838), to: expect.closeTo(16.15) },
    ],
    speech: [[0.15, 8.45]],
  });
  expect(await textOf('status')).toBe(
    `"talk" (talk.mp4), 0:09 of 0:20 · 0:11 cut · 16:9 1920×1080 · captions (default) · saved: ${saved}`,
  );
});

test('what gives no edit is named before anything is drawn or changed', async () => {
  const media = [talk()];
  for (const [request, why] of [
    ['Make 1 short, 30 seconds.', 'asks for more than it can say \\("1", "short", "30", "seconds"\\)'],
    ['Captions. Cut "good evening".', `Could not find "good evening" in what's said`],
    ['Captions. Make the music louder.', 'There is no music in this edit yet'],
    ['Captions. Add music.', 'No music: there is no sound library'],
  ] as const)
    expect(await textOf('edit', { request, media })).toMatch(
      new RegExp(`^FAILED: nothing was changed or saved yet.*${why}`),
    );
  expect(drawings).toEqual([]);
  expect(await edlFor('')).toMatchObject({ cuts: [], captions: { enabled: false } });
  const edits = [{ cut: { from: 'start', to: 'first word' } }];
  expect(await textOf('edit', { edits, media })).toMatch(/^Cut 0:00–0:01\.8/);
  expect(drawings[0]?.totalFrames).toBe(546);
});

test('several changes by their fields are made and saved in one call, or none is', async () => {
  const media = [talk()];
  const edits = [
    { cut: { from: 'start', to: 'first word' } },
    { cut: { words: ['good morning', '40'] } },
    { captions: { style: 'plate' } },
  ];
  const wrong = { audio: { music: '/none.mp3' } };
  expect(await textOf('edit', { edits: [...edits, wrong], media })).toBe(
    'FAILED: nothing was changed or saved yet, because of edit 4 in "edits": there is no music file at /none.mp3',
  );
  expect(await textOf('edit', { edits: [{ colours: {} }], media })).toMatch(/each is one of cut, captions/);
  expect(await edlFor('')).toMatchObject({ cuts: [] });
  expect(await textOf('edit', { edits, request: 'Square.', media })).toMatch(
    /^Cut 0:00–0:01\.8\. Cut "good morning" at 0:02\. Cut "40" at 0:13\.\d\. Added captions from what's said\. Made it 1:1 .*Saved/,
  );
  expect(drawings).toHaveLength(1);
});

test('a short has the name and the length that were asked for', async () => {
  const edits = [{ overlay: { kind: 'lower_third', name: 'Omar', from: 'start', to: 'end' } }];
  const text = await textOf('shorts', { media: [talk()], count: 1, seconds: 30, edits });
  expect(text).toMatch(/Picked 1 short .*Saved.*\nLength: 0:\d\d$/s);
  expect(drawings).toMatchObject([
    { height: 1920, payload: { resolved: { overlays: [{ t: 'lower_third', slots: { name: 'Omar' } }] } } },
  ]);
});

test('a logo stays all the time, and stands on the closing card', async () => {
  const logo = path.join(videos(), 'logo.svg');
  writeFileSync(logo, '<svg xmlns="http://www.w3.org/2000/svg"/>');
  const edits = [
    { overlay: { kind: 'logo', image: logo, position: 'top right', size: 'large' } },
    { overlay: { kind: 'end_card', image: logo } },
  ];
  expect(await textOf('edit', { edits, media: [talk()] })).toMatch(/closing card after the end\. Saved/);
  const overlays = [
    { t: 'logo', startFrame: 0, frames: 600, slots: { pos: 'top_right', size: 'large' } },
    { t: 'end_card', mode: 'card', startFrame: 600, slots: { line: '' } },
  ];
  const url = expect.stringMatching(/^data:image\/svg/);
  expect(drawings).toMatchObject([{ payload: { resolved: { overlays }, pictures: { o1: url, o2: url } } }]);

  for (const [wrong, why] of [
    [{ kind: 'logo', image: path.join(videos(), 'none.png') }, /there is no PNG, SVG/],
    [{ kind: 'title', text: 'Cakes', position: 'beside her' }, /"position" is top, bottom/],
  ] as const)
    expect(await textOf('edit', { edits: [{ overlay: wrong }], media: [talk()] })).toMatch(why);
  rmSync(logo);
  expect(await textOf('export')).toMatch(/there is no picture at/);
});

test('a photo fills the frame while the voice goes on', async () => {
  const image = path.join(videos(), 'cake.jpg');
  writeFileSync(image, 'a photo');
  const photo = { kind: 'picture', image, from: '0:12', to: '0:15' };
  expect(await textOf('edit', { edits: [{ overlay: photo }], media: [talk()] })).toMatch(
    /^Added the picture\. Saved/,
  );
  expect(drawings).toMatchObject([
    {
      totalFrames: 600,
      grants: [expect.any(String), expect.any(String)],
      payload: { resolved: { overlays: [{ t: 'image_focus', mode: 'card', startFrame: 360, frames: 90 }] } },
    },
  ]);
});

test.each([
  [{}, { inMs: 1000, outMs: 1000 }],
  [{ at: 'end' }, { outMs: 1000 }],
  [{ from: 'start', to: '0:02' }, { inMs: 2000 }],
  [{ from: '0:17', to: 'end' }, { outMs: 3000 }],
])('a fade with %o', async (times, fades) => {
  await textOf('edit', { edits: [{ overlay: { kind: 'fade', ...times } }], media: [talk()] });
  expect(drawings[0]).toMatchObject({ isPlain: true, payload: { fades }, audio: { fades } });
});

test('a video that has to do without its music or a graphic says so', async () => {
  lacking = { lostTracks: 1, sourceErrors: [{ error: 'the title did not load' }] };
  onTestFinished(() => void (lacking = {}));
  const media = [talk()];
  for (const saving of [call('edit', { request: 'Make it square', media }), call('export', { media })])
    expect((await saving).text).toMatch(
      /\nThe music file could not be read, .* not whole: the title did not load\.$/,
    );
});

test('a saved video says where its graphics stand, and when nobody was found to keep them off', async () => {
  const media = [talk()];
  places = new Map([['o1', { where: 'in the middle' }]]);
  await call('overlay', { kind: 'title', text: 'Cakes', at: 'start', media });
  expect((await call('export', { media })).text).toMatch(
    /\nThe title stands in the middle from 0:00 to 0:03\.$/,
  );
  const edl = await edlFor('');
  if (edl) saveEdl({ ...edl, reframe: { ...edl.reframe, face: null } });
  expect((await call('export', { media })).text).toMatch(
    /middle from 0:00 to 0:03\. No face was found in the picture\./,
  );
});

test('music is louder where the recording is silent', async () => {
  const music = path.join(videos(), 'bed.mp3');
  writeFileSync(music, 'music');
  const silent = path.join(videos(), 'silent.mp4');
  await knownRecording(silent, [], 20);
  for (const media of [[talk()], [silent]]) {
    await call('audio', { media, music });
    await call('export', { media });
  }
  expect(drawings.map(({ audio }) => audio?.tracks?.[0]?.gainDb)).toEqual([-20, -8]);
});

test('a sound in which somebody talks is the voice of a silent recording, and a song is not', async () => {
  const sounds = ['memo.m4a', 'song.mp3'].map((name) => path.join(videos(), name));
  for (const sound of sounds) writeFileSync(sound, 'sound');
  onTestFinished(hasBeat.fill(async (file) => file.endsWith('.mp3')));
  const put = (music?: string) =>
    textOf('edit', { media: [talk()], edits: [{ audio: { mute: true, music } }] });
  const [memo, song] = [await put(sounds[0]), await put(sounds[1])];
  expect(memo).toContain(
    'Put memo.m4a on it. Somebody talks in memo.m4a, so it is heard once, as loud as a voice, and after it, from 0:12, the video is silent. Saved',
  );
  expect(song).toMatch(/Put song\.mp3 on it\. Saved/);
  const [spoken, sung] = drawings.map(({ audio }) => audio);
  expect(spoken).toMatchObject({
    sources: [{ path: sounds[0], least: { lufs: -16, mostDb: 45 } }],
    segments: [{ at: 0, from: 0, to: 12, dialog: true }],
  });
  expect([spoken?.tracks, sung?.segments, sung?.tracks?.length]).toEqual([undefined, [], 1]);
});

test('music, a volume and silence may hold for a part of the recording only', async () => {
  const music = path.join(videos(), 'intro.mp3');
  writeFileSync(music, 'music');
  await call('cut', { media: [talk()], from: 'start', to: '0:01' });
  const edits = [{ audio: { music, from: 'start', to: '0:05' } }, { audio: { volume: 6, from: '0:10' } }];
  expect(await textOf('edit', { edits })).toMatch(
    /The music is heard only from 0:00 to 0:05 of the recording\. Made 0:\d+\S*–0:20 6 dB louder/,
  );
  const heard = drawings.at(-1)?.audio;
  expect(heard?.tracks).toMatchObject([{ at: 0, until: expect.closeTo(4, 0) }]);
  expect(heard?.sources?.[0]?.parts).toMatchObject([{ end: expect.closeTo(19, 0) }]);
  // It is louder where nobody speaks.
  await call('edit', { edits: [{ audio: { music, to: '0:01.9' } }] });
  expect([heard, drawings.at(-1)?.audio].map((audio) => audio?.tracks?.[0]?.gainDb)).toEqual([-20, -15]);
  await call('edit', { edits: [{ audio: { music, from: '0:17' } }] });
  expect(drawings.at(-1)?.audio?.tracks).toMatchObject([{ at: 0 }, { at: expect.closeTo(16, 0) }]);
  await call('edit', { edits: [{ audio: { from: '0:10' } }] });
  expect(drawings.at(-1)?.audio?.tracks).toMatchObject([{ at: expect.closeTo(9, 0) }]);
  await call('edit', { edits: [{ audio: { mute: true, to: '0:10' } }] });
  expect(drawings.at(-1)?.audio?.segments).toMatchObject([{ at: expect.closeTo(9, 0) }]);
});

test('a song that is given in two places is put on once, as loud as was asked for', async () => {
  const song = path.join(videos(), 'quiet song.mp3');
  writeFileSync(song, 'sound');
  const edits = [{ audio: { music: song, music_level: -30 } }];
  const text = await textOf('edit', { media: [talk(), song], edits });
  expect(text.match(/Put music/g)).toHaveLength(1);
  expect(drawings.at(-1)?.audio?.tracks?.[0]?.gainDb).toBe(-30);
});

test('a save shows each graphic, and both ends of a cropped recording', async () => {
  const edits = [{ reframe: { format: '9:16' } }, { overlay: { kind: 'title', text: 'Cakes', at: '0:10' } }];
  vi.mocked(grabStills).mockImplementationOnce(async (_, times) =>
    times.map((ms) => ({ ms, dataUrl: 'data:' })),
  );
  const { images } = await call('edit', { edits, media: [talk()] });
  expect(images?.map(({ name }) => name)).toEqual(
    ['0:03', '0:12', '0:17'].map((time) => expect.stringMatching(`^talk.*mp4 at ${time}$`)),
  );
});

test('the new length counts a closing card after the footage', async () => {
  const request = 'keep from 0:12 to 0:16, end card "See you on Friday"';
  expect(await textOf('edit', { request, media: [talk()] })).toMatch(/^It is 0:08 long now\.$/m);
});

test('captions are not told of where nobody is heard', async () => {
  const music = path.join(videos(), 'music.mp4');
  await knownRecording(music, [], 20);
  expect(await textOf('edit', { edits: [{ captions: {} }], media: [music] })).toMatch(
    /^FAILED: nothing was changed .*nobody is heard speaking/,
  );
  expect(drawings).toEqual([]);
  const edits = [{ captions: {} }, { cut: { keep: { from: '0:07', to: '0:11' } } }];
  expect(await textOf('edit', { edits, media: [talk()] })).toMatch(/^It shows no captions, because nobody/m);
});

test('a video that would be longer than it may be is not saved, and its lines are told to choose from', async () => {
  const edit = (edits: unknown[]) => textOf('edit', { edits, seconds: 8, media: [talk()] });
  const silences = { cut: { silences: true } };
  expect(await edit([silences])).toMatch(
    /^FAILED: nothing was changed or saved yet\. It would be 0:08\.6 long, and may be 0:08\..*\n0:02–0:06 \(4\.0s\) Good morning to all\.\n0:12–/,
  );
  expect(drawings).toEqual([]);
  const keep = [
    { from: '0:02.1', to: '0:04' },
    { from: '0:12', to: '0:16' },
  ];
  expect(await edit([silences, { cut: { keep } }])).toMatch(/Saved .*\nIt is 0:0[67] long now\.$/s);
});

test('a cough is told with its time, and cut where it is heard', async () => {
  await call('open', { path: talk() });
  const cache = readCache(talk());
  if (cache) writeCache({ ...cache, noises: [[11_540, 11_880]] });
  expect(await textOf('describe')).toContain('\nShort sounds that are no voice: 0:11.5–0:11.9');
  expect(await textOf('cut', { from: '0:11.5', to: '0:11.9' })).toMatch(/^Cut 0:11\.5–0:11\.9\. Kept/);
});

test('a muted stretch is neither heard nor captioned, and its picture stays', async () => {
  await call('open', { path: talk() });
  await call('captions');
  expect(await textOf('audio', { mute: { from: '0:01', to: '0:07' } })).toMatch(
    /^Muted 0:01–0:07; its picture is whole/,
  );
  await call('export');
  const heard = () => drawings.at(-1)?.audio?.segments?.map(({ at, from, to }) => [at, from, to]);
  expect(drawings[0]?.totalFrames).toBe(600);
  expect(heard()).toEqual([
    [0, 0, 1],
    [7, 7, 20],
  ]);
  expect(readFileSync(path.join(videos(), 'talk (edited 16x9).srt'), 'utf8')).not.toContain('Good morning');
  await call('edit', { edits: [{ audio: { mute: false } }] });
  expect(heard()).toEqual([[0, 0, 20]]);
});

test('all caption lines are told and written anew at once, and one part made louder', async () => {
  await call('open', { path: talk() });
  expect(await textOf('captions', { lines: true })).toMatch(
    /^2 caption lines.* take 98 characters\.\n0:02\.?\d? Good morning to all\.\n0:12\.?\d? We sold 40 cakes\.$/,
  );
  expect(await textOf('captions', { lines: ['Bonjour'] })).toMatch(/^FAILED: the captions have 2 lines/);
  const texts = ['Bonjour à vous tous, mes amis.', 'Quarante gâteaux vendus.'];
  const volume = { db: 8, words: 'we sold 40 cakes' };
  const edits = [{ captions: { lines: texts } }, { audio: { volume } }];
  expect(await textOf('edit', { edits })).toMatch(/Wrote 2 caption lines anew\. Made 0:1\d.* 8 dB louder\./);
  const srt = readFileSync(path.join(videos(), 'talk (edited 16x9).srt'), 'utf8');
  expect(srt.split('\n').filter((line) => /\p{L}/u.test(line))).toEqual(texts);
  expect(drawings[0]?.audio?.sources?.[0]?.parts).toEqual([
    { start: expect.closeTo(12, 0), end: expect.closeTo(16, 0), gain: expect.closeTo(2.51) },
  ]);
  expect(await textOf('audio', { volume: { db: 8 } })).toMatch(/^FAILED: "volume" is a number, or/);
});

test('a file may be limited, and one that nobody could watch is refused', async () => {
  const media = [talk()];
  expect((await call('edit', { max_mb: 5, media })).text).toMatch(
    /^Its file is to have at most 5 MB\. Saved/,
  );
  expect(drawings[0]).toMatchObject({ width: 1280, limit: { maxBytes: 5_000_000 } });
  expect(await textOf('edit', { max_mb: 2, media })).toMatch(/its picture is 960×540\.$/);
  await call('export', { max_mb: 2 });
  expect(drawings[2]).toMatchObject({ width: 960, height: 540, limit: { maxBytes: 2_000_000 } });
  expect((await call('export', { max_mb: 0.5 })).text).toMatch(/^FAILED: a video of 20 s cannot be made/);
});

test('each tool changes one thing, and says what it was not told', async () => {
  const kept = /\. Kept in the edit; footage\.export saves the video\. \("talk" /;
  const calls: [verb: string, args: UnknownRecord, told: string | RegExp][] = [
    ['captions', { at: '0:03', text: 'Good evening' }, /^Changed the caption at 0:03 to "Good evening"/],
    ['captions', { at: '0:12', text: 'Forty cakes' }, /It was "We sold 40 cakes\."/],
    ['captions', { at: '0:09', text: 'Hello' }, 'FAILED: no caption is on screen at 0:09'],
    ['captions', { at: 'soon', text: 'Hello' }, 'FAILED: "at" is a time like "0:12"'],
    ['captions', { style: 'fancy' }, 'FAILED: "style" is plate, glossy, stroke, karaoke'],
    ['captions', { style: 'karaoke', size: 3 }, /^Added captions.*captions \(karaoke\)/],
    [
      'cut',
      { silences: true, words: 'good morning', from: 'start', to: 'we sold' },
      /^Cut "good morning" at 0:02\. Cut 1 silences /,
    ],
    ['cut', { undo: 'silences', keep: { to: '0:15' } }, /^Put the cut parts back\. Trimmed to 15s/],
    [
      'cut',
      { from: 'we burnt', to: 'end' },
      'FAILED: "we burnt" is neither a time like "0:10" nor said in it',
    ],
    ['cut', { from: '0:10' }, 'FAILED: "from"/"to" are times like "0:10" and "0:40"'],
    ['cut', { keep: { from: '0:10' } }, /^FAILED: "keep" is {"from": "0:10", "to": "0:40"} or/],
    ['cut', { from: 'we sold', to: 'cakes' }, /^Cut 0:09\.5–0:16\.3\. Kept/],
    ['cut', { undo: 'all', keep: { words: 'We sold 40 cakes' } }, /^Put the cut parts back\. Trimmed to/],
    ['cut', { undo: 'all' }, /^Put the cut parts back/],
    ['cut', {}, /^FAILED: say what to cut/],
    [
      'reframe',
      { format: '1:1', fit: true, focus: 'left' },
      /^Made it 1:1 \(1080×1080\), with the whole picture/,
    ],
    ['reframe', { turn: 90 }, /^Turned the picture/],
    ['reframe', { turn: 45 }, /^FAILED: "turn" is 90, 180 or 270/],
    ['reframe', { turn: 270, format: '1:1' }, /^Turned .*\. Made it 1:1/],
    ['reframe', {}, 'FAILED: "format" is 9:16, 16:9, 1:1, 4:5 or WIDTHxHEIGHT'],
    [
      'reframe',
      { focus: [0.2, 0.9] },
      /^Made it 1:1 .* as far as all that was chosen stays in the picture\./,
    ],
    ['reframe', { focus: 'left' }, /^Made it 1:1 .* cropped to fill the frame/],
    ['reframe', { focus: 'top' }, /cropped at its sides, so "focus" is left, center or right/],
    [
      'overlay',
      { kind: 'stat', value: 45, suffix: 'dollars' },
      'FAILED: "suffix" has room for 6 characters, and this has 7: "dollars"',
    ],
    ['overlay', { kind: 'stat', value: 45, suffix: 'دينارًا' }, /^Added/],
    ['overlay', { kind: 'title', text: 'Cakes' }, /^Added a title over footage/],
    [
      'overlay',
      { kind: 'title', text: '0100 555 0142', from: 'start', to: 'end' },
      /^Added a title over footage/,
    ],
    ['overlay', { kind: 'title', text: 'Cakes', to: 12 }, /^FAILED: "to" is a time like "0:10"/],
    ['overlay', { kind: 'title', text: 'Cakes', at: '0:30' }, /^FAILED: nothing is played .* from 30s on/],
    ['overlay', { kind: 'title', text: 'Cakes', until: 'end' }, /^FAILED .* does not take "until"/],
    ['overlay', { kind: 'end_card', text: 'Bye', at: '0:05' }, /so "at" changed nothing\. Kept/],
    [
      'overlay',
      { kind: 'end_card', text: 'Bye', position: 'top' },
      /closing card over the last seconds\. Kept/,
    ],
    [
      'edit',
      { edits: [{ overlay: { kind: 'title', text: 'Cakes', until: 'end' } }] },
      /^FAILED: nothing was changed or saved yet.* does not take "until".* It takes: kind, /,
    ],
    ['overlay', { kind: 'stat', value: '40' }, 'FAILED: "value" is the number'],
    ['overlay', { kind: 'lower_third' }, 'ASK the user: What name (and role) should the lower third show?'],
    [
      'overlay',
      { kind: 'stats_auto' },
      /^Added a number over footage\. \(1 graphics, chosen by the numbers said\)/,
    ],
    ['overlay', { kind: 'sticker' }, /^FAILED: "kind" is lower_third/],
    ['overlay', { remove: true }, /^Removed the graphics/],
    ['audio', { volume: 2, sfx: false }, /^Set the sound to \+2 dB, turned the sound effects off/],
    ['audio', { mute: { from: '0:04' } }, /^FAILED: "mute" is/],
    ['audio', { mute: { words: '40 cakes' } }, /^Muted "40 cakes" at 0:13\.6–0:16\.3; .* there is no beep/],
    ['audio', { volume: 6, words: '40 cakes' }, /^Made 0:13\.6–0:16\.3 6 dB louder/],
    ['audio', { mute: { words: 'forty pies' } }, /^Could not find "forty pies" in what's said/],
    ['audio', { music: '/none.mp3' }, 'FAILED: there is no music file at /none.mp3'],
    ['edit', { request: 'surprise me' }, /^FAILED \[BAD_ARGS\]: nothing in that request/],
    [
      'edit',
      { request: 'cut the silences', app: 'capcut' },
      /^FAILED: an edit cannot be handed to other editors/,
    ],
    ['edit', { request: 'what is in it' }, /^talk\.mp4 — 0:20, en, 8 words/],
    ['open', {}, 'FAILED: "path" is the video file to open'],
    ['open', { path: '/none.mp4' }, `FAILED: there is no file at ${path.resolve('/none.mp4')}`],
  ];
  expect(await textOf('cut', { silences: true })).toMatch(/^FAILED: no video is open/);
  expect(await textOf('status')).toBe('No video is open for editing.');
  expect(await textOf('open', { path: talk() })).toMatch(
    /^Opened for editing \(id f\w+\)\. talk\.mp4 — 0:20/,
  );
  for (const [verb, args, told] of calls) {
    const { ok, text } = await call(verb, args);
    expect(text).toEqual(typeof told === 'string' ? told : expect.stringMatching(told));
    if (ok && !/^ASK|^talk/.test(text)) expect(text).toMatch(kept);
  }
  const handOff = {
    appKeyOf: (name: string) => (name === 'capcut' ? name : null),
    sendToApp: vi.fn(async () => ({ ok: true, text: 'There.' })),
  };
  onTestFinished(editorHandOff.override(handOff));
  expect(await textOf('edit', { request: 'no captions', app: 'My Editor' })).toMatch(
    /^FAILED: unknown app "my editor"/,
  );
  expect((await edlFor(''))?.captions.enabled).toBe(true);
  expect(await textOf('edit', { request: 'no captions', app: 'CapCut' })).toBe('There.');
  expect((await edlFor(''))?.captions.enabled).toBe(false);
});

test.each([
  ['cut', { from: 'we sold', to: 'cakes' }],
  ['cut', { silences: true, from: 'we sold', to: 'cakes' }],
  ['cut', { keep: { from: 'we sold', to: 'cakes' } }],
  ['audio', { mute: { from: 'we sold', to: 'cakes' } }],
  ['overlay', { kind: 'title', text: 'Cakes', from: 'we sold', to: 'cakes' }],
  ['overlay', { kind: 'lower_third', name: 'Omar', from: 'we sold', to: 'cakes' }],
  ['edit', { edits: [{ cut: { from: 'we sold', to: 'cakes' } }] }],
])('the words that name the moments of "%s" %o are heard exactly', async (verb, args) => {
  heard.clear();
  expect(await textOf(verb, { media: [talk()], ...args })).not.toMatch(/^FAILED/);
  expect([...heard]).toEqual(expect.arrayContaining(['we sold', 'cakes']));
});

test('a change made during an export stays, and only its newest export counts', async () => {
  endsAtOnce = false;
  await call('open', { path: talk() });
  expect(await textOf('export', { wait: false })).toMatch(/^Saving in the background/);
  await vi.waitUntil(() => drawings[0]);
  const again = await call('export', { wait: false });
  expect([again.readBack?.proves, drawings.length]).toEqual(['file', 1]);
  expect(await textOf('captions', { style: 'plate' })).toContain('captions (plate) · saving 40%');
  drawings[0]?.end();
  const edit = () => edlFor('');
  await vi.waitUntil(async () => (await edit())?.exports);
  expect(await edit()).toMatchObject({ captions: { enabled: true, style: 'plate' } });

  const stopped = call('export');
  await vi.waitUntil(() => drawings[1]);
  const second = call('export', { format: '1:1' });
  expect((await stopped).text).toMatch(/^FAILED: The export was stopped\./);
  await vi.waitUntil(() => drawings[2]);
  expect(await textOf('status')).toContain('saving 40%');
  drawings[2]?.end('failed');
  expect((await second).text).toBe('FAILED: Failed');
  expect(await textOf('status')).toContain('last save failed: Failed');
  expect(cancelExport((await edit())?.id ?? '')).toBe(false);
});

test('a graphic is drawn knowing the captions that came later, and each new copy has the next number', async () => {
  await call('overlay', { media: [talk()], kind: 'lower_third', name: 'Sara' });
  await call('captions');
  await call('export');
  await call('export', { captions: false });
  expect((await call('export')).file?.path).toMatch(/talk \(edited 16x9\) \(3\)\.mp4$/);
  const drawn = drawings.map(({ payload }) => payload as { resolved: ResolvedEdl });
  expect(drawn.map(({ resolved }) => resolved.overlays[0]?.slots.pos)).toEqual(['auto', 'auto', 'auto']);
  expect(drawn.map(({ resolved }) => resolved.captions.length > 0)).toEqual([true, false, true]);
});

test('a name that is to stay longer is shown once, in shorts too', async () => {
  const media = [talk()];
  const named = { kind: 'lower_third', name: 'Omar', title: 'Baker' };
  await call('overlay', { ...named, media });
  await call('overlay', { kind: 'lower_third', name: 'Omar', from: 'start', to: 'end' });
  expect((await edlFor(''))?.overlays).toMatchObject([{ atMs: 0, slots: { name: 'Omar', title: 'Baker' } }]);
  await call('shorts', { media, count: 1, seconds: 30, edits: [{ overlay: named }] });
  expect(drawings).toMatchObject([{ payload: { resolved: { overlays: [{ slots: { name: 'Omar' } }] } } }]);
});

test('a second save within a run takes the place of the first, unless it shows something else', async () => {
  const save = async (request: string, runId = 'run') =>
    path.basename((await call('edit', { request, media: [talk()] }, { runId })).file?.path ?? '');
  expect(await save('Captions.')).toBe('talk (edited 16x9).mp4');
  expect(await save('No captions. Cut the silences.')).toBe('talk (edited 16x9).mp4');
  expect(readdirSync(videos()).filter((name) => name.endsWith('.mp4'))).toEqual([
    'talk (edited 16x9).mp4',
    'talk.mp4',
  ]);
  await call('cut', { undo: 'all', keep: { from: '0:01', to: '0:07' } });
  expect(await save('Progress bar.')).toBe('talk (edited 16x9).mp4');
  await call('cut', { undo: 'all' });
  await call('cut', { keep: { from: '0:11', to: '0:17' } });
  expect(await save('Progress bar.')).toBe('talk (edited 16x9) (2).mp4');
  writeFileSync(path.join(videos(), 'talk (edited 16x9) (2).mp4'), 'changed by the user');
  expect(await save('Square. 16:9.')).not.toBe('talk (edited 16x9) (2).mp4');
  expect(await save('Louder.', 'another run')).toMatch(/\(\d\)/);
});

test('what cannot be saved says why, and opens no window', async () => {
  await call('open', { path: talk() });
  await call('cut', { from: '0:00', to: '0:20' });
  expect(await textOf('export')).toBe('FAILED: every part of the video is cut');
  await call('cut', { undo: 'all' });
  await call('captions');
  rmSync(`${talk()}.dorvane.json`);
  expect(await textOf('export')).toMatch(/^FAILED: the video's transcript could not be read; open it again/);
  renameSync(talk(), `${talk()}.old`);
  expect(await textOf('export')).toBe(`FAILED: there is no file at ${talk()}`);
  expect(await textOf('cut', { silences: true })).toBe("FAILED: the video's transcript could not be read");
  expect(drawings).toEqual([]);
});

test('a named agent works on nothing outside its folders, also when it names no file', async () => {
  api().host.app.os = process.platform;
  await call('open', { path: talk() });
  const held = (folder: string) => ({
    bounds: { scopes: { scopes: cleanScopes({ folders: ['it'], files: false }), folderPaths: [folder] } },
  });
  const outside = held(api().host.app.paths.documents);
  for (const verb of ['status', 'export', 'edit', 'captions'])
    expect(await textOf(verb, verb === 'edit' ? { request: 'captions' } : {}, outside)).toContain(
      "outside this agent's folders",
    );
  expect(await textOf('status', {}, held(videos()))).toMatch(/^"talk"/);
  for (const key of ['media', 'path', 'file', 'music'])
    expect(await textOf('audio', { [key]: '~/.ssh/id_rsa' })).toMatch(/off limits|never reads/);
  expect(await textOf('edit', { edits: [{ audio: { music: '~/.ssh/id_rsa' } }] })).toMatch(
    /off limits|never reads/,
  );
});

test('words that are clicked are cut or come back, step by step, and the edit is saved', async () => {
  await call('open', { path: talk() });
  const { id = '' } = (await edlFor('')) ?? {};
  const shown = () => recordingWords(id);
  const cut = () => shown()?.lines.flatMap((line) => line.flatMap(({ i, isCut }) => (isCut ? [i] : [])));

  expect([setWordsCut(id, [1, 3], true), cut()]).toEqual([true, [1, 3]]);
  expect([setWordsCut(id, [3], false), cut()]).toEqual([true, [1]]);
  expect([stepThroughEdits(id, 'undo'), cut()]).toEqual([true, [1, 3]]);
  expect([stepThroughEdits(id, 'undo'), cut()]).toEqual([true, []]);
  expect([stepThroughEdits(id, 'undo'), stepThroughEdits(id, 'redo'), cut()]).toEqual([false, true, [1, 3]]);
  expect(setWordsCut(id, [0], true)).toBe(true);
  expect(shown()).toMatchObject({ canUndo: true, canRedo: false });

  await saveRecording(id);
  expect(shown()).toMatchObject({ savedName: 'talk (edited 16x9).mp4' });
  expect([recordingWords('none'), setWordsCut('none', [1], true)]).toEqual([null, false]);
});
