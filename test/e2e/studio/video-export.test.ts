// Videos from the real drawing and encoding pages, judged by ffmpeg.
import { existsSync, mkdirSync, readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { stopVideoRender } from '../../../src/main/studio/video-render/export/active.ts';
import type { ExportRequest } from '../../../src/main/studio/video-render/export/request.ts';
import { runExport } from '../../../src/main/studio/video-render/export/run-export.ts';
import { grantMedia, revokeMedia } from '../../../src/main/studio/video-render/media/grants.ts';
import { videoSession } from '../../../src/main/studio/video-render/media/session.ts';
import { openRenderWindow } from '../../../src/main/studio/video-render/pages/paint-page.ts';
import { openEncoderWindow } from '../../../src/main/studio/video-render/pages/encoder-page.ts';
import { PortInbox } from '../../../src/main/studio/video-render/pages/port-inbox.ts';
import { FileSender } from '../../../src/main/studio/video-render/export/sound-files.ts';
import { setPlatform } from '../../../src/platform/current.ts';
import type { Platform } from '../../../src/platform/platform.ts';
import type { Studio } from '../../../src/platform/studio.ts';
import { validateSchema } from '../../../src/main/studio/video/storyboard/schema.ts';
import { fitTimeline } from '../../../src/main/studio/video/timing/fit-timeline.ts';
import { renderVideo } from '../../../src/main/studio/video-render/render-video.ts';
import type { BrandKit } from '../../../src/shared/video/brand-kit.ts';
import type { PlayableEdl } from '../../../src/shared/video/footage/edl.ts';
import type { VideoAsset, VideoProject } from '../../../src/shared/video/project.ts';
import { recordFrameToSource, resolveEdl } from '../../../src/shared/video/footage/resolve-edl.ts';
import { peakOf } from '../../../src/ui/render/sound/filters.ts';
import { nextEvent, startChromiumHost } from '../../support/e2e/hosts.ts';
import { processesUsing } from '../../support/e2e/processes.ts';
import { expect, test as base } from '../../support/e2e/test.ts';
import {
  cardNumbers,
  decodeFrames,
  decodeSound,
  ffmpeg,
  probe,
  toneLevel,
} from '../../support/video/ffmpeg.ts';
import { makeRecording } from '../../support/video/recording.ts';
import { RawPainter } from '../../support/video/raw-painter.ts';

const test = base.extend<{ host: Platform; folder: string }>({
  async host({ desktop }, use) {
    const { host, stop } = await startChromiumHost(desktop, { DISPLAY: '' });
    setPlatform(host);
    await use(host);
    await stop();
  },
  folder: async ({ desktop }, use) => use(path.join(desktop.folder, 'videos')),
});

const CARD = { kind: 'testcard', width: 240, height: 426, fps: 30 } as const;

function card(folder: string, frames: number, more: Partial<ExportRequest> = {}): ExportRequest {
  const payload = { totalFrames: frames, flash: [] };
  return { ...CARD, payload, outPath: path.join(folder, 'card.mp4'), ...more };
}

const upTo = (count: number) => Array.from({ length: count }, (_, frame) => frame);

test('test cards come out frame for frame, two of one name at once, and from raw paints', async ({
  host,
  folder,
}) => {
  const grabs = { grabFrames: [0, 60], grabDir: path.join(folder, 'grabs') };
  const results = await Promise.all([
    runExport(card(folder, 90, { windows: 4, ...grabs })),
    runExport(card(folder, 30, { windows: 1 })),
  ]);
  const files = results.map(({ outputPath = '', error }) => {
    expect(error).toBeUndefined();
    return outputPath;
  });
  expect(readdirSync(folder).toSorted()).toEqual(['card (2).mp4', 'card.mp4', 'grabs']);
  expect(readdirSync(grabs.grabDir)).toEqual(['frame-00000.jpg', 'frame-00060.jpg']);
  expect(files.map(cardNumbers)).toEqual([upTo(90), upTo(30)]);
  const [first = ''] = files;
  const { video, audio } = probe(first);
  expect(audio).toBeUndefined();
  expect(video).toEqual({
    codec: 'h264',
    profile: 'High',
    width: 240,
    height: 426,
    rate: '30/1',
    seconds: 3,
    frames: 90,
  });
  // Frame 0 is painted hsl(0 45% 22%).
  const corner = decodeFrames(first).frames[0]?.subarray(-3) ?? [];
  [81, 31, 31].forEach((value, at) => expect(Math.abs((corner[at] ?? 0) - value)).toBeLessThanOrEqual(4));

  // Electron reports raw paints; the encoding page is the same.
  const studio: Studio = {
    serveMedia: host.studio.serveMedia,
    mediaAddress: host.studio.mediaAddress,
    openWindow: (options) => host.studio.openWindow(options),
    openPortWindow: (options) => host.studio.openPortWindow(options),
    openPrinter: (options) => host.studio.openPrinter(options),
    openPainter: (options) => new RawPainter(options),
  };
  setPlatform({ ...host, studio });
  const raw = await runExport(card(folder, 60, { windows: 2 }));
  setPlatform(host);
  expect(raw.error).toBeUndefined();
  expect(cardNumbers(raw.outputPath ?? '')).toEqual(upTo(60));

  // What the check says of a good file, and of one whose later frames were overwritten.
  const file = readFileSync(raw.outputPath ?? '');
  const damaged = path.join(folder, 'damaged.mp4');
  writeFileSync(damaged, Buffer.from(file).fill(0, file.length >> 1));
  const { win, port } = await openEncoderWindow();
  const inbox = new PortInbox(port, () => {});
  const sender = new FileSender((message) => port.post(message));
  const problemsOf = async (checked: string) => {
    const bytes = await sender.send(checked);
    const { width, height, fps } = CARD;
    void port.post({ t: 'verify', bytes, width, height, fps, frames: 60, audio: false, grab: [] });
    return (await inbox.next('verified')).problems;
  };
  expect(await problemsOf(raw.outputPath ?? '')).toEqual([]);
  expect(await problemsOf(damaged)).toContainEqual(expect.stringMatching(/decode/));
  inbox.close();
  win.close();
});

test('the hidden pages read what they are granted, are refused all else, and may be clear', async ({
  host,
  folder,
}) => {
  mkdirSync(folder, { recursive: true });
  const file = path.join(folder, 'a.mp4');
  writeFileSync(file, 'x'.repeat(1000));
  const address = grantMedia(file);
  const studio = videoSession();
  const window = studio.openWindow({ name: 'measure' });
  const loaded = nextEvent(window, 'loaded');
  window.load({ html: '<!doctype html>' });
  await loaded;
  const ask = (range: string) =>
    window.evaluate(
      `fetch(${JSON.stringify(address)}, { headers: { Range: '${range}' } })
        .then(async ({ status, headers }) => [status, headers.get('Content-Range')])`,
    );
  expect([await ask('bytes=0-9'), await ask('bytes=1000-'), await ask('bytes=-')]).toEqual([
    [206, 'bytes 0-9/1000'],
    [416, 'bytes */1000'],
    [200, null],
  ]);
  revokeMedia([address]);
  expect(await ask('bytes=0-9')).toEqual([404, null]);
  const rights = `navigator.permissions.query({ name: 'notifications' }).then(({ state }) => [state, typeof dorvane])`;
  expect(await window.evaluate(rights)).toEqual(['denied', 'undefined']);
  window.close();

  const page = await openRenderWindow(64, 64, { isTransparent: true });
  await page.load({ ...CARD, width: 64, height: 64, payload: {}, transparent: true });
  await page.win.evaluate(`document.querySelector('canvas').style.clipPath = 'inset(0 0 50% 0)'`);
  const { bytes } = await page.capture(1);
  const pixels = (await host.images.decode(bytes))?.toRgba() ?? [];
  expect([pixels[3], pixels[(60 * 64 + 5) * 4 + 3]]).toEqual([255, 0]);
  page.win.close();
});

test('effects, voices, music and recordings are heard where they belong', async ({ host, folder }) => {
  const sound = (name: string, ...source: string[]) => {
    const file = path.join(host.app.paths.temp, `${path.basename(folder)}-${name}`);
    ffmpeg(...source, file);
    return file;
  };
  const tone = (pitch: number, seconds: number) => ['-f', 'lavfi', '-i', `sine=${pitch}:d=${seconds}`];
  const music = sound('music.mp3', ...tone(300, 12));
  const line = sound('line.wav', ...tone(1500, 1));
  // Its sound begins again every second, at the full second.
  const beeps = sound(
    'beeps.mp4',
    '-f',
    'lavfi',
    '-i',
    'testsrc=s=64x64:r=25:d=6',
    '-f',
    'lavfi',
    '-i',
    "aevalsrc='if(lt(mod(t,1),0.5),0.3*sin(2*PI*900*t),0)':d=6",
    '-c:a',
    'aac',
  );

  const audio = {
    tracks: [{ path: music }],
    voice: [
      { at: 3, path: line },
      { at: 4.2, path: line },
    ],
    sources: [{ key: 'beeps', path: beeps }],
    segments: [{ key: 'beeps', at: 6, from: 2, to: 3 }],
    sfx: true,
    events: [{ f: 60, type: 'impact' }],
  };
  const result = await runExport(card(folder, 240, { audio }));
  expect(result.error).toBeUndefined();
  expect(probe(result.outputPath ?? '').audio?.codec).toBe('aac');
  const heard = decodeSound(result.outputPath ?? '');
  const musicAt = (from: number, to: number) => toneLevel(heard, 300, from, to);

  const open = musicAt(1.2, 1.8);
  for (const [from, to] of [
    [3.2, 3.9],
    [4.02, 4.18],
    [4.4, 5.1],
  ] as const)
    expect(open - musicAt(from, to)).toBeCloseTo(8, 0);
  // The recording's beep lies on its second, and the effect on its frame.
  expect(toneLevel(heard, 900, 6.05, 6.45) - toneLevel(heard, 900, 6.55, 6.95)).toBeGreaterThan(30);
  const loudest = (from: number, to: number) => peakOf(heard.subarray(from * 48_000, to * 48_000));
  expect(loudest(2, 2.05)).toBeGreaterThan(2 * loudest(1.9, 1.98));
  expect(peakOf(heard)).toBeLessThan(1);

  // Under the user's own clips, music only goes down for words, and much further.
  const film = await runExport(
    card(folder, 180, {
      windows: 1,
      audio: {
        tracks: [{ path: music, gainDb: -8 }],
        sources: [{ key: 'beeps', path: beeps }],
        segments: [{ key: 'beeps', at: 0, from: 0, to: 6, plain: true }],
        speech: [[2, 4]],
      },
    }),
  );
  const filmed = decodeSound(film.outputPath ?? '');
  const [besideWords, underWords] = [
    [1.5, 1.8],
    [2.5, 2.8],
  ].map(([from = 0, to = 0]) => toneLevel(filmed, 300, from, to));
  expect((besideWords ?? 0) - (underWords ?? 0)).toBeCloseTo(16, 0);

  // One loud moment does not make all of a voice quieter.
  const spoken = "aevalsrc='0.06*sin(2*PI*900*t)+if(between(t,1,1.001),0.8,0)':d=3:s=48000";
  const loud = sound('loud.wav', '-f', 'lavfi', '-i', spoken);
  const { stats: said } = await runExport(
    card(folder, 90, { windows: 1, audio: { voice: [{ at: 0, path: loud }] } }),
  );
  expect(said.audio?.lufs).toBeCloseTo(-16, 0);
  expect(said.audio?.peakDbfs).toBeLessThan(-0.9);

  // Music that was given a level keeps it, and a damaged file is counted.
  const damaged = path.join(folder, 'damaged.mp3');
  writeFileSync(damaged, 'no music');
  const levels = await Promise.all(
    [-40, -10].map(async (gainDb) => {
      const tracks = [music, damaged].map((file) => ({ path: file, gainDb }));
      const { stats } = await runExport(card(folder, 60, { windows: 1, audio: { tracks } }));
      expect(stats.lostTracks).toBe(1);
      return stats.audio?.peakDbfs ?? 0;
    }),
  );
  expect((levels[1] ?? 0) - (levels[0] ?? 0)).toBeGreaterThan(20);
});

/** How much of a frame has a colour, as a share. */
function shareOf(pixels: Buffer, isColour: (red: number, green: number, blue: number) => boolean): number {
  let count = 0;
  for (let at = 0; at < pixels.length; at += 3)
    if (isColour(pixels[at] ?? 0, pixels[at + 1] ?? 0, pixels[at + 2] ?? 0)) count++;
  return count / (pixels.length / 3);
}

test('a planned video shows the user’s picture, clip and logo', async ({ host, folder }) => {
  mkdirSync(folder, { recursive: true });
  const made = (name: string, colour: string, ...options: string[]) => {
    const file = path.join(folder, name);
    ffmpeg('-f', 'lavfi', '-i', `color=${colour}:s=240x426:r=30:d=3`, ...options, file);
    return file;
  };
  const picture = made('picture.png', '0xff0000', '-frames:v', '1');
  const tone = ['-f', 'lavfi', '-i', 'sine=900:d=3', '-c:a', 'aac'];
  const clip = made('clip.mp4', '0x00ff00', ...tone, '-pix_fmt', 'yuv420p');
  // As a phone or an old camera may record, and no browser plays.
  const unplayable = made('old.mp4', '0x0000ff', '-c:v', 'mpeg4');
  const logo = made('logo.png', '0xff00ff', '-frames:v', '1');
  const assets: VideoAsset[] = [
    { id: 'a1', kind: 'image', path: picture, label: 'A picture', width: 240, height: 426 },
    { id: 'a2', kind: 'video', path: clip, label: 'A clip', durationSec: 3 },
    { id: 'a3', kind: 'video', path: unplayable, label: 'An old clip', durationSec: 3 },
  ];
  const scenes = [
    { id: 's1', t: 'image_focus', slots: { image: 'a1', caption: 'Our garden' } },
    { id: 's2', t: 'clip', slots: { video: 'a2', from: 0, to: 2 } },
    { id: 's3', t: 'clip', slots: { video: 'a3', from: 0, to: 2 } },
    { id: 's4', t: 'cta_outro', slots: { line: 'See you there', button: 'Come' } },
  ];
  const meta = { title: 'Garden', lang: 'en', format: '240x426', target_sec: 8 };
  const { storyboard } = validateSchema({ meta, scenes }, { assets });
  const brand: BrandKit = { logo, variants: { image_focus: 'full_bleed', clip: 'full_bleed' } };
  const timeline = fitTimeline(storyboard, { projectId: 'v1', brand });
  const project: VideoProject = {
    id: 'v1234567',
    createdAt: 0,
    request: '',
    storyboard,
    facts: [],
    assets,
    source: { kind: 'prompt', digested: false },
    brand,
    dir: '',
  };
  const outPath = path.join(folder, 'garden.mp4');
  const result = await renderVideo({ project, timeline, outPath, audio: { sfx: true, voiceover: false } });
  const lost = { sceneId: 's3', error: 'old.mp4 cannot be shown here' };
  expect([result.error, result.stats.sourceErrors, result.stats.missingFonts]).toEqual([
    undefined,
    [lost],
    [],
  ]);
  expect(result.stats.audio?.placed).toBeGreaterThan(0);
  // The clip is heard while it is seen.
  const heard = decodeSound(outPath);
  const clipAt = (timeline.scenes[1]?.start ?? 0) / timeline.fps;
  expect(toneLevel(heard, 900, clipAt + 0.6, clipAt + 1.4)).toBeGreaterThan(
    toneLevel(heard, 900, 0.4, clipAt - 0.4) + 20,
  );

  const { frames } = decodeFrames(outPath);
  expect(frames.length).toBe(timeline.totalFrames);
  const lateIn = (index: number) => {
    const { start = 0, dur = 0 } = timeline.scenes[index] ?? {};
    const next = timeline.scenes[index + 1]?.start ?? start + dur;
    return frames[next - 2] ?? Buffer.alloc(0);
  };
  expect(shareOf(lateIn(0), (red, green, blue) => red > 150 && green < 60 && blue < 60)).toBeGreaterThan(0.3);
  expect(shareOf(lateIn(1), (red, green, blue) => green > 150 && red < 90 && blue < 90)).toBeGreaterThan(0.3);
  expect(shareOf(lateIn(3), (red, green, blue) => red > 200 && blue > 200 && green < 60)).toBeGreaterThan(
    0.003,
  );
  expect(host.windows.all()).toEqual([]);
});

/** The second of a recording at which a name is shown over it. */
const NAME_AT = 4.4;
const NAME_TAG: PlayableEdl['overlays'][number] = {
  id: 'o1',
  t: 'lower_third',
  slots: { name: 'Sara Adel', title: 'Gardener' },
  sourceId: 'v1',
  atMs: NAME_AT * 1000,
  durMs: 1500,
};

/** An export of a recording that is cut and captioned, and the source frame that each of its frames should show. */
function footageExport(
  file: string,
  fps: number,
  seconds: number,
  ranges: [from: number, to: number][],
  isPlain = false,
) {
  const { width, height } = CARD;
  const words = ['Speak', 'and', 'see'].map((w, i) => ({ i, w, s: i * 400, e: i * 400 + 300 }));
  const resolved = resolveEdl(
    {
      sources: [{ id: 'v1', width, height }],
      ranges: ranges.map(([from, to]) => ({ sourceId: 'v1', inMs: from * 1000, outMs: to * 1000 })),
      cuts: [],
      reframe: { mode: 'fill', x: 0.5, y: 0.5 },
      output: { width, height, fps: 30 },
      captions: { enabled: !isPlain, lang: 'en' },
      overlays: !isPlain && ranges.some(([from, to]) => from <= NAME_AT && to > NAME_AT) ? [NAME_TAG] : [],
      audio: { music: null },
    },
    { v1: words },
  );
  const url = grantMedia(file);
  const payload = {
    resolved,
    sources: [{ id: 'v1', url, name: path.basename(file), width, height, fps }],
    style: { preset: 'clean_product', mode: 'light', seed: null },
    lang: 'en',
    dir: 'ltr',
    captions: { enabled: true },
    reframeMode: 'fill',
    name: 'An edit',
    format: `${width}x${height}`,
  };
  const segments = resolved.segments.map(({ recStartMs, inMs, outMs }) => ({
    key: 'v1',
    at: recStartMs / 1000,
    from: inMs / 1000,
    to: outMs / 1000,
  }));
  const request: ExportRequest = {
    ...CARD,
    kind: 'footage',
    payload,
    isPlain,
    totalFrames: resolved.totalFrames,
    outPath: path.join(path.dirname(file), 'edit.mp4'),
    grants: [url],
    audio: { sources: [{ key: 'v1', path: file }], segments },
  };
  const frames = upTo(resolved.totalFrames).map((frame) => {
    const { sourceMs = 0, segment } = recordFrameToSource(resolved.segments, frame, 30) ?? {};
    // A piece begins with no picture of what was cut before it.
    const first = Math.ceil((((segment?.inMs ?? 0) - 0.5) * fps) / 1000);
    return Math.max(first, Math.floor(((sourceMs + 0.5) * fps) / 1000));
  });
  return { request, frames: frames.filter((frame) => frame < seconds * fps) };
}

test('a recording is cut to its exact frames, upright and with its sound in step', async ({
  host,
  folder,
}) => {
  const { width, height } = CARD;
  mkdirSync(folder, { recursive: true });
  const turned = path.join(folder, 'phone.mp4');
  makeRecording(turned, { frames: 150, fps: 25, width, height, isTurned: true });
  // As long as an hour of it would be: nobody may read all that.
  truncateSync(turned, 3 * 1024 ** 3);
  const cut = footageExport(turned, 25, 6, [
    [0.5, 1.5],
    [4, 6],
    [2, 2.5],
  ]);
  const edited = await runExport(cut.request);
  expect(edited.error).toBeUndefined();
  expect(cardNumbers(edited.outputPath ?? '')).toEqual(cut.frames);
  // Nobody speaks while the name is shown, from the 43rd frame on. The recording itself is grey below its bar.
  const { frames, height: rows } = decodeFrames(edited.outputPath ?? '');
  const drawnOver = (frame: number) => {
    const pixels = frames[frame] ?? Buffer.alloc(0);
    const lower = pixels.subarray(Math.round(rows * 0.2) * width * 3);
    return shareOf(
      lower,
      (red, green, blue) => Math.abs(red - 128) + Math.abs(green - 128) + Math.abs(blue - 128) > 90,
    );
  };
  expect([drawnOver(40), edited.stats.sourceErrors]).toEqual([0, []]);
  // Its caption, and then the name.
  for (const frame of [15, 65]) expect(drawnOver(frame)).toBeGreaterThan(0.01);
  // The recording beeps in the first half of each of its seconds.
  const heard = decodeSound(edited.outputPath ?? '');
  const beepAt = (from: number, to: number) => toneLevel(heard, 900, from + 0.03, to - 0.03) > -20;
  expect([0, 0.5, 1, 1.5, 2, 2.5, 3].map((at) => beepAt(at, at + 0.5))).toEqual([
    false,
    true,
    true,
    false,
    true,
    false,
    true,
  ]);

  const webm = path.join(folder, 'screen.webm');
  makeRecording(webm, { frames: 60, fps: 30, width, height, codec: ['-c:v', 'libvpx'], isSilent: true });
  const sought = footageExport(webm, 30, 2, [
    [1, 1.5],
    [0, 0.5],
  ]);
  const fromWebm = await runExport(sought.request);
  expect([fromWebm.error, fromWebm.stats.audio?.voiceSec]).toEqual([undefined, 0]);
  expect(cardNumbers(fromWebm.outputPath ?? '')).toEqual(sought.frames);

  // With nothing over them, the encoding page takes the pictures by itself.
  for (const [file, fps] of [
    [turned, 25],
    [webm, 30],
  ] as const) {
    const plain = footageExport(
      file,
      fps,
      2,
      [
        [0.5, 1.2],
        [0, 0.4],
      ],
      true,
    );
    const made = await runExport(plain.request);
    expect([made.error, made.stats.windows]).toEqual([undefined, 0]);
    expect(cardNumbers(made.outputPath ?? '')).toEqual(plain.frames);
  }

  // Its sound cannot be read, so the video is not passed off as a silent one.
  const damaged = path.join(folder, 'damaged.mp4');
  writeFileSync(damaged, 'not a recording');
  const audio = { sources: [{ key: 'v1', path: damaged }], segments: [{ key: 'v1', at: 0, from: 0, to: 1 }] };
  const failed = await runExport(card(folder, 10, { audio }));
  expect(failed.error).toContain('the sound of damaged.mp4 could not be read');
  expect(host.windows.all()).toEqual([]);
});

test('a stop, a lost page and a quit each leave nothing behind', async ({ host, folder }) => {
  const leftovers = () => readdirSync(folder);
  const untilDrawing = (change: () => void): Partial<Parameters<typeof runExport>[1]> => {
    let isDone = false;
    return {
      onStatus({ frame }) {
        if (frame < 5 || isDone) return;
        isDone = true;
        change();
      },
    };
  };
  const asked = () => card(folder, 3000, { grants: [grantMedia('/etc/hostname')] });

  const stop = new AbortController();
  const stopped = await runExport(asked(), { signal: stop.signal, ...untilDrawing(() => stop.abort()) });
  expect([stopped.state, stopped.message, stopped.error]).toEqual(['cancelled', 'Stopped', undefined]);
  expect(leftovers()).toEqual([]);

  const studio = path.join(host.app.paths.userData, 'chromium-studio');
  const killPages = () => processesUsing(studio).forEach((pid) => process.kill(pid, 'SIGKILL'));
  const began = performance.now();
  const lost = await runExport(asked(), untilDrawing(killPages));
  expect([lost.state, lost.error]).toEqual(['failed', expect.stringContaining('page was lost')]);
  expect(performance.now() - began).toBeLessThan(60_000);
  expect(leftovers()).toEqual([]);
  await expect.poll(() => processesUsing(studio)).toEqual([]);

  const quit = await runExport(
    asked(),
    untilDrawing(() => void stopVideoRender()),
  );
  expect([quit.state, leftovers()]).toEqual(['cancelled', []]);
  await expect.poll(() => processesUsing(studio)).toEqual([]);
  await expect.poll(() => existsSync(studio)).toBe(false);
});
