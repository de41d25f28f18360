// The files of a package, as other programs read them.
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import Timecode from 'smpte-timecode';
import { beforeEach, expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { editToHandOff, HAND_OFF_NAME } from '../../../../../test/support/video/edit-to-hand-off.ts';
import { ffmpeg } from '../../../../../test/support/video/ffmpeg.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { resolveEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import { loadWords } from '../../footage/store/edl-store.ts';
import { buildTimeline } from '../timeline/neutral-timeline.ts';
import { fileUrl, premiereUrl, sequenceFile, smpte } from '../timeline/notation.ts';
import { placement } from '../timeline/placement.ts';
import { cleanCues, srtFile, vttFile } from '../writers/captions.ts';
import { cmx3600 } from '../writers/cmx3600.ts';
import { exportInterchange, safeBase } from './export-interchange.ts';
import { packageSummary } from './summary.ts';

const host = useFakeHost();
let edl: EDL;
let folder: string;

beforeEach(async () => {
  edl = await editToHandOff(host().app.paths.videos);
  folder = path.join(host().app.paths.videos, 'Trip - for Premiere Pro');
});

function pictures(id: string, count: number, name = 'frame_', first = 1): void {
  const dir = path.join(folder, 'overlays', id);
  mkdirSync(dir, { recursive: true });
  for (let at = first; at < first + count; at++)
    writeFileSync(path.join(dir, `${name}${String(at).padStart(5, '0')}.png`), '');
}

/** Each value that the expression selects, as xmllint reads the file. */
function xmlValues(file: string, expression: string): string[] {
  const found = execFileSync('xmllint', ['--xpath', expression, file], { encoding: 'utf8' });
  return found
    .trim()
    .split('\n')
    .map((line) => line.trim().replace(/^[\w-]+="(.*)"$/, '$1'));
}

const framesIn = (time: string) => {
  const [seconds = 0, parts = 1] = time.replace('s', '').split('/').map(Number);
  return Math.round((seconds / parts) * 30);
};

test('every file tells the same frames as the edit itself', async () => {
  pictures('o1', 60);
  pictures('o3', 60);
  const pack = await exportInterchange(edl, folder, { app: 'premiere', words: loadWords(edl) });
  const { files, timeline } = pack;
  const { segments, totalFrames } = resolveEdl(edl);
  const expected = segments.map(({ inMs, startFrame, frames }) => {
    const source = Math.round((inMs * 30) / 1000);
    return [source, source + frames, startFrame, startFrame + frames];
  });
  expect(expected).toHaveLength(3);
  expect(timeline.clips[0]?.srcFps).toBe(29.97);

  const spine = (name: string) => xmlValues(files.fcpxml, `//spine/asset-clip/@${name}`).map(framesIn);
  const lengths = spine('duration');
  const starts = spine('start');
  const offsets = spine('offset');
  expect(
    starts.map((start, at) => {
      const [length = 0, offset = 0] = [lengths[at], offsets[at]];
      return [start, start + length, offset, offset + length];
    }),
  ).toEqual(expected);
  expect(xmlValues(files.fcpxml, '//format/@frameDuration')).toEqual(['1/30s', '1001/30000s']);
  expect(xmlValues(files.fcpxml, '//asset-clip[@lane]/@duration').map(framesIn)).toEqual([180]);

  const track = (kind: string, name: string) =>
    xmlValues(files.xml, `//${kind}/track[1]/clipitem/${name}/text()`).map(Number);
  for (const kind of ['video', 'audio']) {
    const [from, to, begins, ends] = ['in', 'out', 'start', 'end'].map((name) => track(kind, name));
    expect(from?.map((start, at) => [start, to?.[at], begins?.[at], ends?.[at]])).toEqual(expected);
  }
  expect(xmlValues(files.xml, '//sequence/duration/text()')).toEqual([String(totalFrames)]);

  const events = readFileSync(files.edl, 'utf8').match(/^\d{3} .*$/gm) ?? [];
  expect(
    events.map((line) =>
      line
        .slice(29)
        .split(' ')
        .map((time) => new Timecode(time, 30, false).frameCount),
    ),
  ).toEqual(expected);

  // Names and places come back whole.
  const [source, music] = [edl.sources[0]!.path, edl.audio.music!.path];
  for (const file of [files.fcpxml, files.xml]) execFileSync('xmllint', ['--noout', file]);
  const nameOf = (file: string, expression: string) =>
    execFileSync('xmllint', ['--xpath', `string(${expression})`, file], { encoding: 'utf8' }).trim();
  expect(nameOf(files.fcpxml, '//project/@name')).toBe(HAND_OFF_NAME);
  expect(nameOf(files.xml, '//sequence/name')).toBe(HAND_OFF_NAME);
  for (const [at, place] of [source, music].entries()) {
    expect(fileURLToPath(nameOf(files.fcpxml, `(//media-rep)[${at + 1}]/@src`))).toBe(place);
    expect(fileURLToPath(nameOf(files.xml, `(//pathurl)[${at + 1}]`))).toBe(place);
  }

  // ffmpeg reads both caption files alike.
  const [srt, vtt] = [files.srt, files.vtt].map((file) => ffmpeg('-i', file!, '-f', 'srt', '-').toString());
  expect(srt).toBe(vtt);
  expect(srt).toContain('Is 3< 4& 5> 4?');
  expect(srt?.match(/-->/g)).toHaveLength(timeline.captions.length);

  expect(packageSummary(pack))
    .toBe(`Timeline "${HAND_OFF_NAME}": 3 pieces, ${(totalFrames / 30).toFixed(1)}s, 1080x1920 @ 30 fps, fill.
Captions: ${timeline.captions.length} cues from the transcript.
Overlays: 2 PNG sequences on V2+; not rendered yet: o2.
Music: bed #1.wav on A2 at -20 dB (ducking is not carried over: lower it under speech by hand if needed).
Folder: ${folder}
  srt: ${files.srt}
  vtt: ${files.vtt}
  fcpxml: ${files.fcpxml}
  xml: ${files.xml}
  edl: ${files.edl}`);
});

test('a package replaces its own files, and never the project and captions that the user works on', async () => {
  const words = loadWords(edl);
  const first = await exportInterchange(edl, folder, { app: 'aftereffects', words });
  const { aep = '', result = '', jsx = '', srt } = first.files;
  writeFileSync(aep, 'the user’s own work');
  writeFileSync(result, '{"ok":true}');
  const render = { dir: folder, name: 'Trip (After Effects)', burnCaptions: true };
  const { files } = await exportInterchange(edl, folder, { app: 'aftereffects', words, render });
  expect(files).toMatchObject({
    jsx,
    aep: aep.replace('.aep', ' (2).aep'),
    srt: srt?.replace('.srt', ' (2).srt'),
    render: path.join(folder, 'Trip (After Effects).mp4'),
  });
  expect([existsSync(result), readFileSync(aep, 'utf8')]).toEqual([false, 'the user’s own work']);
  expect(readFileSync(jsx, 'utf8')).toContain(JSON.stringify(path.basename(files.aep ?? '')).slice(-10));

  const silent = { ...edl, captions: { ...edl.captions, enabled: false } };
  const resolve = await exportInterchange(silent, folder, { app: 'davinci' });
  expect(resolve.files).toMatchObject({ srt: null, vtt: null });
  expect(readFileSync(resolve.files.lua ?? '', 'utf8')).toContain('srt = nil');

  const whole = { sourceId: 'v1', startMs: 0, endMs: 20_000, reason: 'user' } as const;
  const empty = path.join(folder, 'empty');
  await expect(exportInterchange({ ...edl, cuts: [whole] }, empty, { app: 'express' })).rejects.toThrow(
    'the edit has nothing left to play (every part is cut)',
  );
  expect(existsSync(empty)).toBe(false);
});

test('graphics are found by their longest run of pictures, and never lie on each other', async () => {
  pictures('o1', 60);
  pictures('o2', 30, 'lower_');
  pictures('o2', 5, 'lower_', 32);
  pictures('o2', 8, 'old-');
  pictures('o3', 60);
  const { timeline } = await exportInterchange(edl, folder, { app: 'premiere' });
  expect(timeline.overlays).toMatchObject([
    { id: 'o1', recIn: 30, frames: 60, track: 2, pattern: 'frame_%05d.png', first: 1 },
    { id: 'o2', recIn: 60, frames: 30, track: 3, pattern: 'lower_%05d.png', count: 30 },
    { id: 'o3', track: 2 },
  ]);
  const resolved = resolveEdl(edl);
  const musicOf = (musicDurationMs: number | null) => buildTimeline(edl, resolved, { musicDurationMs }).music;
  const { totalFrames } = resolved;
  expect([musicOf(null), musicOf(2000), musicOf(60_000)]).toMatchObject([
    { fileFrames: null, frames: totalFrames },
    { fileFrames: 60, frames: 60 },
    { fileFrames: 1800, frames: totalFrames },
  ]);
});

test('places, times and names are written as editors read them', () => {
  const urls = [
    [String.raw`C:\Users\me\My clip.mp4`, 'file:///C:/Users/me/My%20clip.mp4'],
    [String.raw`\\server\share\a#1.mp4`, 'file://server/share/a%231.mp4'],
    ['/home/me/a.mp4', 'file:///home/me/a.mp4'],
  ] as const;
  for (const [place, url] of urls) expect(fileUrl(place)).toBe(url);
  expect(premiereUrl(String.raw`c:\a b.mp4`)).toBe('file://localhost/C%3a/a%20b.mp4');
  expect([smpte(45, 30), smpte(-3, 30), smpte(90_000, 25), smpte(360_000 * 30, 30)]).toEqual([
    '00:00:01:15',
    '00:00:00:00',
    '01:00:00:00',
    '100:00:00:00',
  ]);
  expect([sequenceFile('frame_%05d.png', 7), sequenceFile('a%d.png', 12), sequenceFile('a.png', 1)]).toEqual([
    'frame_00007.png',
    'a12.png',
    'a.png',
  ]);
  expect([safeBase('Q4: report/final...'), safeBase('x'.repeat(80)), safeBase('???')]).toEqual([
    'Q4 report final',
    'x'.repeat(60),
    'Dorvane edit',
  ]);

  const wide = { width: 1920, height: 1080 };
  const crop = { x: 0.25 - 0.31640625 / 2, y: 0, w: 0.31640625, h: 1 };
  expect(placement({ ...wide, crop }, 1080, 1920, 'fill')).toMatchObject({
    extraScale: 1,
    dx: 853.33,
    dy: 0,
  });
  const middle = { x: 0.25, y: 0.25, w: 0.5, h: 0.5 };
  expect(placement({ ...wide, crop: middle }, 1920, 1080, 'fill')).toMatchObject({ scale: 2, extraScale: 2 });
  expect(placement({ width: 1080, height: 1920, crop }, 1920, 1080, 'fit').scale).toBe(0.5625);

  const timeline = buildTimeline({ ...edl, name: '' }, resolveEdl(edl));
  expect(cmx3600(timeline)).toMatch(
    /^TITLE: Dorvane edit\r\nFCM: NON-DROP FRAME\r\n\r\n001 {2}AX {7}AA\/V {2}C {8}00:00:00:00 /,
  );
  expect(cmx3600({ ...timeline, name: 'خطاب' })).toMatch(/^TITLE: ____\r\n/);
});

test('captions never overlap, and short ones join or last', () => {
  const cue = (startMs: number, endMs: number, text: string) => ({ startMs, endMs, text });
  expect(
    cleanCues([
      cue(500, 900, ' two\r\n\r\n  lines '),
      cue(-20, 600, 'a --> b'),
      cue(1050, 1080, 'joins'),
      cue(1500, 1530, 'lasts'),
      cue(1600, 1600, 'never'),
      cue(2000, 2500, 'same'),
      cue(2000, 2600, 'start'),
    ]),
  ).toEqual([
    cue(0, 500, 'a → b'),
    cue(500, 900, 'two\nlines joins'),
    cue(1500, 1540, 'lasts'),
    cue(2000, 2001, 'same'),
    cue(2000, 2600, 'start'),
  ]);
  const cues = [cue(0, 1000, 'a < b & c\nd')];
  expect(srtFile(cues)).toBe('1\r\n00:00:00,000 --> 00:00:01,000\r\na < b & c\r\nd\r\n');
  expect(vttFile(cues, 'ar')).toBe(
    'WEBVTT\nLanguage: ar\n\n00:00:00.000 --> 00:00:01.000\na &lt; b &amp; c\nd\n',
  );
});
