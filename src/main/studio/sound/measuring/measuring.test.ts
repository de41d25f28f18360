// Real files, decoded and measured in a real Chromium, and judged against ffmpeg.
import { spawnSync } from 'node:child_process';
import { truncateSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useMeasuringPages } from '../../../../../test/support/sound/measuring-pages.ts';
import { ffmpeg } from '../../../../../test/support/video/ffmpeg.ts';
import { measureFile } from './measure-file.ts';
import { motionPeaks, probeMotion } from './motion.ts';
import { closeMeasuringWindows, runJob } from './windows.ts';

const host = useFakeHost();
useMeasuringPages(host);
afterEach(closeMeasuringWindows);

const fileAt = (name: string) => path.join(host().app.paths.temp, name);
const open = () => host().studio.windows.filter((window) => !window.isClosed());

test('every format that a page decodes measures the same', { timeout: 120_000 }, async () => {
  const names = ['a.wav', 'a.mp3', 'a.flac', 'a.ogg', 'a.opus', 'a.m4a', 'a.aac'];
  const tone = ['-f', 'lavfi', '-i', 'aevalsrc=0.5*sin(2*PI*1000*t):d=3:s=48000'];
  ffmpeg(...tone, ...names.map(fileAt));
  const measured = await Promise.all(names.map((name) => measureFile(fileAt(name))));
  for (const [index, { lufs, durationSec, channels }] of measured.entries()) {
    expect(Math.abs(lufs + 9), names[index]).toBeLessThanOrEqual(0.5);
    expect([Math.round(durationSec), channels], names[index]).toEqual([3, 1]);
  }
  expect(host().studio.windows).toHaveLength(2);

  writeFileSync(fileAt('broken.wav'), 'no sound');
  await expect(measureFile(fileAt('broken.wav'))).rejects.toThrow("this audio format can't be read here");
  writeFileSync(fileAt('large.wav'), '');
  truncateSync(fileAt('large.wav'), 250 * 1024 * 1024 + 1);
  await expect(measureFile(fileAt('large.wav'))).rejects.toThrow('this file is too large to measure');
  expect(open()).toHaveLength(2);
});

test('the loudness and its range agree with ffmpeg', { timeout: 120_000 }, async () => {
  const noise = fileAt('steps.wav');
  const steps = 'volume=0.05:enable=lt(mod(t\\,20)\\,10),lowpass=f=4000,lowpass=f=4000';
  ffmpeg('-f', 'lavfi', '-i', 'anoisesrc=d=40:c=pink:r=48000:a=0.5:seed=7', '-af', steps, noise);
  const { stderr } = spawnSync('ffmpeg', ['-nostats', '-i', noise, '-af', 'ebur128', '-f', 'null', '-'], {
    encoding: 'utf8',
  });
  const summary = stderr.slice(stderr.lastIndexOf('Summary:'));
  const read = (name: string) => Number(new RegExp(`${name}:\\s+(-?[\\d.]+)`).exec(summary)?.[1]);
  const { lufs, lra } = await measureFile(noise);
  expect(Math.abs(lufs - read('I'))).toBeLessThanOrEqual(0.3);
  expect(Math.abs(lra - read('LRA'))).toBeLessThanOrEqual(1);
});

test('a flash in a video is a peak of motion', { timeout: 120_000 }, async () => {
  const video = fileAt('flash.mp4');
  const flash = 'drawbox=c=white:t=fill:enable=between(t\\,3\\,3.3)';
  ffmpeg('-f', 'lavfi', '-i', 'color=gray:s=64x36:r=12:d=5', '-vf', flash, '-pix_fmt', 'yuv420p', video);
  const samples = await probeMotion(video, 5);
  const [peak] = motionPeaks(samples);
  expect(Math.abs(peak!.t - 3)).toBeLessThan(0.5);
  await expect(probeMotion(fileAt('missing.mp4'), 5)).rejects.toThrow("this video can't be read here");
});

test('a lone jump is a peak', () => {
  const samples = [0, 0, 0, 0, 50, 0].map((m, t) => ({ t, m }));
  expect(motionPeaks(samples)).toEqual([{ t: 4, strength: 2.2 }]);
  expect(motionPeaks(samples.slice(0, 4))).toEqual([]);
});

test('a lost or stopped page fails only its own job, and no window outstays its work', async () => {
  const answers = [Promise.withResolvers<unknown>(), Promise.withResolvers<unknown>()];
  const { studio } = host();
  const { openWindow } = studio;
  let opened = 0;
  studio.openWindow = (options) => {
    const window = openWindow(options);
    const answer = answers[opened++]?.promise;
    window.evaluate = async (script) => (script.startsWith('quick') ? { value: 1 } : answer);
    return window;
  };
  const stop = new AbortController();
  const crashing = runJob('a.wav', () => 'slow');
  const stopped = runJob('b.wav', () => 'slow', { signal: stop.signal });
  const next = runJob('c.wav', () => 'quick');
  const late = runJob('d.wav', () => 'quick', { signal: stop.signal });
  await vi.waitFor(() =>
    expect(studio.windows.filter((window) => window.page && !window.isLoading())).toHaveLength(2),
  );
  stop.abort();
  await expect(stopped).rejects.toThrow('stopped');
  await expect(late).rejects.toThrow('stopped');
  expect(await next).toBe(1);
  studio.windows[0]!.crash('it crashed');
  await expect(crashing).rejects.toThrow('it crashed');

  vi.useFakeTimers();
  try {
    await runJob('e.wav', () => 'quick');
    expect(open()).toHaveLength(1);
    vi.advanceTimersByTime(20_000);
    expect(open()).toEqual([]);
  } finally {
    vi.useRealTimers();
  }
});

test('a long video has the time that it takes to play', async () => {
  const { studio } = host();
  const { openWindow } = studio;
  studio.openWindow = (options) => {
    const window = openWindow(options);
    window.evaluate = () => new Promise(() => {});
    return window;
  };
  vi.useFakeTimers();
  try {
    const ended = vi.fn();
    const probing = probeMotion('long.mp4', 600).catch(ended);
    await vi.advanceTimersByTimeAsync(300_000);
    expect(ended).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(60_000);
    await probing;
    expect(ended).toHaveBeenCalledWith(new Error('measuring took too long'));
  } finally {
    vi.useRealTimers();
  }
});
