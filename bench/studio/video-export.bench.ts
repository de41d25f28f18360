// Exports in real Chromium, at the size of a phone's screen and without a graphics card.
import { mkdirSync, truncateSync } from 'node:fs';
import path from 'node:path';
import type { ExportRequest, ExportResult } from '../../src/main/studio/video-render/export/request.ts';
import { runExport } from '../../src/main/studio/video-render/export/run-export.ts';
import { grantMedia } from '../../src/main/studio/video-render/media/grants.ts';
import { renderVideo, type VideoToRender } from '../../src/main/studio/video-render/render-video.ts';
import { validateSchema } from '../../src/main/studio/video/storyboard/schema.ts';
import { fitTimeline } from '../../src/main/studio/video/timing/fit-timeline.ts';
import { resolveEdl } from '../../src/shared/video/footage/resolve-edl.ts';
import type { VideoAsset, VideoProject } from '../../src/shared/video/project.ts';
import { setPlatform } from '../../src/platform/current.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { startChromiumHost } from '../../test/support/e2e/hosts.ts';
import { ffmpeg } from '../../test/support/video/ffmpeg.ts';
import { makeRecording } from '../../test/support/video/recording.ts';
import { type Figure, longestHold } from '../measure.ts';

const FRAMES = 90;
const MINUTE = 60;
const LARGE_FILE = 2 * 1024 ** 3;

/** Scenes as they are planned, which cost more to draw than a test card. The user's own clip comes third. */
function plannedVideo(outPath: string, clip?: string): VideoToRender {
  const assets: VideoAsset[] = clip
    ? [{ id: 'a1', kind: 'video', path: clip, label: 'A clip', durationSec: 4 }]
    : [];
  const scenes = [
    { id: 's1', t: 'hook_headline', slots: { headline: 'Speak, and it is written' } },
    { id: 's2', t: 'stat', slots: { value: 42, suffix: '%', label: 'less time spent on typing' } },
    ...assets.map(({ id }) => ({ id: 's3', t: 'clip', slots: { video: id, from: 0.4, to: 3.4 } })),
  ];
  const meta = { title: 'Typing', lang: 'en', target_sec: clip ? 8 : 5 };
  const { storyboard } = validateSchema({ meta, scenes }, { assets });
  const project: VideoProject = {
    id: 'v1234567',
    createdAt: 0,
    request: '',
    storyboard,
    facts: [],
    assets,
    source: { kind: 'prompt', digested: false },
    brand: null,
    dir: '',
  };
  const timeline = fitTimeline(storyboard, { projectId: project.id });
  return { project, timeline, outPath, audio: { sfx: true, voiceover: false } };
}

/** A recording over which nothing is drawn. */
function plainRecording(file: string): Partial<ExportRequest> {
  const size = { width: 1920, height: 1080 };
  const resolved = resolveEdl({
    sources: [{ id: 'v1', ...size }],
    ranges: [{ sourceId: 'v1', inMs: 0, outMs: (FRAMES * 1000) / 30 }],
    cuts: [],
    reframe: { mode: 'fill', x: 0.5, y: 0.5 },
    output: { ...size, fps: 30 },
    captions: { enabled: false, lang: 'en' },
    overlays: [],
    audio: { music: null },
  });
  const payload = {
    resolved,
    sources: [{ id: 'v1', url: grantMedia(file), name: path.basename(file), ...size, fps: 30 }],
    style: { preset: 'clean_product', mode: 'light', seed: null },
    lang: 'en',
    dir: 'ltr',
    captions: { enabled: false },
    reframeMode: 'fill',
    name: 'An edit',
    format: '16:9',
  };
  return { kind: 'footage', payload, isPlain: true, totalFrames: FRAMES, ...size };
}

export default async function (): Promise<Figure[]> {
  const desktop = await Desktop.start();
  const { host, stop } = await startChromiumHost(desktop, { DISPLAY: '' });
  setPlatform(host);
  const folder = path.join(desktop.folder, 'videos');
  mkdirSync(folder);
  const exported = async (request: Partial<ExportRequest>): Promise<ExportResult> => {
    const card = { kind: 'testcard', payload: { totalFrames: FRAMES }, width: 1080, height: 1920 } as const;
    const result = await runExport({ ...card, fps: 30, outPath: path.join(folder, 'video.mp4'), ...request });
    if (result.error) throw new Error(result.error);
    return result;
  };
  try {
    const music = path.join(folder, 'music.mp3');
    ffmpeg('-f', 'lavfi', '-i', 'sine=300:d=60', music);
    const line = path.join(folder, 'line.wav');
    ffmpeg('-f', 'lavfi', '-i', 'sine=900:d=2', line);
    const recording = path.join(folder, 'long.mp4');
    makeRecording(recording, { frames: 250, fps: 25, width: 240, height: 240 });
    truncateSync(recording, LARGE_FILE);

    const small = { width: 240, height: 240, windows: 4 };
    const four: ExportResult[] = [];
    const held = await longestHold(async () => {
      four.push(await exported({ windows: 4 }));
    });
    const one = await exported({ windows: 1 });
    const planned = await renderVideo(plannedVideo(path.join(folder, 'planned.mp4')), { windows: 4 });
    if (planned.error) throw new Error(planned.error);
    const clip = path.join(folder, 'clip.mp4');
    ffmpeg('-f', 'lavfi', '-i', 'testsrc2=s=1920x1080:r=30:d=4', '-pix_fmt', 'yuv420p', clip);
    const withClip = await renderVideo(plannedVideo(path.join(folder, 'clipped.mp4'), clip), { windows: 4 });
    if (withClip.error) throw new Error(withClip.error);
    const plain = await exported(plainRecording(clip));
    const events = Array.from({ length: 40 }, (_, at) => ({ f: at * 45, type: 'pop' }));
    const voice = Array.from({ length: 10 }, (_, at) => ({ at: at * 6, path: line }));
    const mixed = await exported({
      ...small,
      totalFrames: MINUTE * 10,
      fps: 10,
      audio: { tracks: [{ path: music }], sfx: true, events, voice },
    });
    const heldByLarge = await longestHold(() =>
      exported({
        ...small,
        audio: {
          sources: [{ key: 'a', path: recording }],
          segments: [{ key: 'a', at: 0, from: 5, to: 8 }],
        },
      }),
    );
    const onFour = four[0]?.stats.msPerFrame ?? NaN;
    return [
      { name: 'a frame on four pages', value: onFour, unit: 'ms', goal: 200 },
      {
        name: 'a frame of a planned video on four pages',
        value: planned.stats.msPerFrame,
        unit: 'ms',
        goal: 200,
      },
      {
        name: 'a frame of a planned video whose clip comes third, on four pages',
        value: withClip.stats.msPerFrame,
        unit: 'ms',
        goal: 200,
      },
      {
        name: 'a frame of a recording with nothing over it',
        value: plain.stats.msPerFrame,
        unit: 'ms',
        goal: 100,
      },
      {
        name: 'four pages’ time, as a share of one’s',
        value: onFour / one.stats.msPerFrame,
        unit: '',
        goal: 0.59,
      },
      { name: 'a frame on one page', value: one.stats.msPerFrame, unit: 'ms' },
      { name: 'mixing a minute of sound', value: mixed.stats.audio?.mixMs ?? NaN, unit: 'ms', goal: 5000 },
      { name: 'event loop held, longest', value: held, unit: 'ms', goal: 50 },
      { name: 'event loop held with a 2 GB recording, longest', value: heldByLarge, unit: 'ms', goal: 50 },
    ];
  } finally {
    await stop();
    await desktop.stop();
  }
}
