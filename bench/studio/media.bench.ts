// Long recordings, captions and large PDFs, with the hidden page in real Chromium.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { createCanvas } from '@napi-rs/canvas';
import { stopDocuments } from '../../src/main/abilities/documents/register.ts';
import { contextOutsideRun } from '../../src/main/agent/tools/tool.ts';
import { framesTool } from '../../src/main/studio/media/frames/frames-tool.ts';
import { pdfTool } from '../../src/main/studio/media/pdf-pictures/pdf-tool.ts';
import { AudioSource } from '../../src/main/studio/media/recordings/audio-source.ts';
import { planChunks } from '../../src/main/studio/media/recordings/chunks.ts';
import { renderTranscript, type VideoFacts } from '../../src/main/studio/media/youtube/render.ts';
import { setPlatform } from '../../src/platform/current.ts';
import { HOUR_MS, MINUTE_MS } from '../../src/shared/basics/time.ts';
import { makePdf } from '../../test/support/agent/pdf.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { startChromiumHost } from '../../test/support/e2e/hosts.ts';
import { processesUsing } from '../../test/support/e2e/processes.ts';
import { ffmpeg } from '../../test/support/video/ffmpeg.ts';
import { type Figure, longestHold, median, timeRuns } from '../measure.ts';

const LONG_MS = 90 * MINUTE_MS;
const TEN_HOURS_MS = 10 * HOUR_MS;
const LARGE_PDF_BYTES = 100 * 1024 ** 2;

const FACTS: VideoFacts = {
  videoId: 'dQw4w9WgXcQ',
  title: 'A long talk',
  author: '',
  lengthSeconds: TEN_HOURS_MS / 1000,
  source: 'captions',
  languageName: 'English',
  auto: true,
  translated: false,
};

/** The most that any one process of the hidden pages' browser has had in memory. */
function peakMegabytes(profile: string): number {
  const peaks = processesUsing(profile).map((pid) => {
    const status = readFileSync(`/proc/${pid}/status`, 'utf8');
    return Number(/VmHWM:\s+(\d+)/.exec(status)?.[1] ?? 0) / 1024;
  });
  return Math.max(...peaks);
}

async function longRecording(folder: string, profile: string): Promise<Figure[]> {
  const file = path.join(folder, 'long.mp4');
  const sound = 'aevalsrc=0.1*sin(2*PI*300*t)|0.1*sin(2*PI*500*t):s=44100';
  ffmpeg('-f', 'lavfi', '-i', sound, '-t', String(LONG_MS / 1000), '-c:a', 'aac', file);
  const source = new AudioSource();
  const started = performance.now();
  let firstMs = 0;
  let durationMs = 0;
  const heldByOpening = await longestHold(async () => {
    durationMs = await source.open(file);
  });
  const openMs = performance.now() - started;
  const held = await longestHold(async () => {
    for (const { startMs, endMs } of planChunks(durationMs).slice(0, 8)) {
      await source.wav(startMs, endMs);
      firstMs ||= performance.now() - started;
    }
  });
  const peak = peakMegabytes(profile);
  await source.close();
  return [
    { name: 'opening a 90-minute recording', value: openMs, unit: 'ms' },
    { name: 'first piece of a 90-minute recording', value: firstMs, unit: 'ms', goal: 3000 },
    { name: 'its page, most in memory', value: peak, unit: 'MB', goal: 500 },
    { name: 'event loop held by opening its page, longest', value: heldByOpening, unit: 'ms', goal: 50 },
    { name: 'event loop held by eight pieces, longest', value: held, unit: 'ms', goal: 50 },
  ];
}

async function captions(): Promise<Figure[]> {
  const segments = Array.from({ length: TEN_HOURS_MS / 3000 }, (_, at) => ({
    start: at * 3000,
    dur: 3000,
    text: `these are the words of caption ${at}`,
  }));
  const timed = async (find?: string) =>
    median(await timeRuns(10, () => renderTranscript(FACTS, segments, { find })));
  return [
    { name: 'ten hours of captions, written', value: await timed(), unit: 'ms', goal: 50 },
    { name: 'the same, searched', value: await timed('caption 11999'), unit: 'ms', goal: 50 },
  ];
}

async function keyFrames(folder: string): Promise<Figure> {
  const path720 = path.join(folder, 'minute.mp4');
  ffmpeg('-f', 'lavfi', '-i', 'testsrc2=s=1280x720:r=30:d=60', '-pix_fmt', 'yuv420p', path720);
  const started = performance.now();
  const { ok, text } = await framesTool.run({ path: path720 }, contextOutsideRun());
  if (!ok) throw new Error(text);
  return {
    name: 'eight key frames of a minute of 720p',
    value: performance.now() - started,
    unit: 'ms',
    goal: 15_000,
  };
}

async function largePdf(folder: string): Promise<Figure> {
  const pdf = path.join(folder, 'large.pdf');
  const canvas = createCanvas(4000, 3000);
  canvas.getContext('2d').fillRect(0, 0, 2000, 3000);
  const photo = canvas.toBuffer('image/png');
  const bytes = await makePdf(async (report) => {
    report.addPage().drawImage(await report.embedPng(photo), { x: 0, y: 0, width: 400, height: 300 });
    await report.attach(Buffer.alloc(LARGE_PDF_BYTES, 'no picture '), 'data.bin', {});
  });
  writeFileSync(pdf, bytes);
  const fixed = path.join(folder, 'fixed.png');
  writeFileSync(fixed, photo);
  const context = { ...contextOutsideRun(), confirmFile: async () => true };
  const held = await longestHold(async () => {
    for (const args of [{ pdf }, { pdf, action: 'replace', image: 1, with: fixed }]) {
      const { ok, text } = await pdfTool.run(args, context);
      if (!ok) throw new Error(text);
    }
  });
  return { name: 'event loop held by a PDF of 100 MB, longest', value: held, unit: 'ms', goal: 50 };
}

export default async function (): Promise<Figure[]> {
  const desktop = await Desktop.start();
  const { host, stop } = await startChromiumHost(desktop, { DISPLAY: '' });
  setPlatform(host);
  const folder = path.join(desktop.folder, 'media');
  mkdirSync(folder);
  try {
    const profile = path.join(host.app.paths.userData, 'chromium-studio');
    return [
      ...(await longRecording(folder, profile)),
      ...(await captions()),
      await keyFrames(folder),
      await largePdf(folder),
    ];
  } finally {
    await stopDocuments();
    await stop();
    await desktop.stop();
  }
}
