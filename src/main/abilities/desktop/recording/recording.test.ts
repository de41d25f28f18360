import { existsSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it, vi } from 'vitest';
import { runTool, toolText, useDesktopTools } from '../../../../../test/support/agent/desktop-tools.ts';
import { FakeWindow } from '../../../../../test/support/fake-host/fake-window.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { ffmpeg } from '../../../../../test/support/video/ffmpeg.ts';
import { recordingState, startRecording, stopRecording, whenRecordingEnds } from './recorder.ts';

/** Written as it came, as a page's recorder does: it does not say how long it is. */
const LIVE = ffmpeg('-f', 'lavfi', '-i', 'color=s=64x36:r=25:d=5', '-f', 'webm', 'pipe:1');

describe('the recorder', () => {
  const host = useFakeHost();
  useDesktopTools();
  const SCREEN = { path: '', app: '', seconds: null, audio: false };

  /** The capture page hands over `data` once it has been stopped. */
  function capturePage(data: Buffer, started: unknown = { ok: true }) {
    let ended = false;
    vi.spyOn(FakeWindow.prototype, 'evaluate').mockImplementation(async (script) => {
      if (script.includes('getUserMedia')) return started;
      if (script.includes('btoa')) return { data: ended ? data.toString('base64') : '', ended };
      ended ||= script.includes('recorder.stop()');
      return undefined;
    });
  }

  it('records one at a time, beside a file of that name, and gives every stop the same result', async () => {
    capturePage(LIVE);
    const path = join(host().app.paths.desktop, 'clip.webm');
    writeFileSync(path, 'older');
    const starts = await Promise.all([
      startRecording({ ...SCREEN, path, audio: true }),
      startRecording(SCREEN),
    ]);
    expect(starts).toMatchObject([
      { path: expect.stringContaining('clip (2).webm'), note: expect.stringContaining('picture only') },
      { error: expect.stringContaining('already running') },
    ]);
    expect(await toolText('screen.record', { action: 'status' })).toMatch(
      /^recording the whole screen to .* so far/,
    );

    const [first, ...others] = await Promise.all([
      whenRecordingEnds(9000),
      stopRecording(),
      stopRecording('again'),
    ]);
    expect(first).toMatchObject({ ok: true, durationMs: 5000, reason: 'asked to stop' });
    expect(others).toEqual([first, first]);
    expect([recordingState().phase, host().windows.all()]).toEqual(['saved', []]);
    expect(await toolText('screen.record', { action: 'stop' })).toMatch(
      /0:05 of the whole screen.*before this stop/,
    );
  });

  it('ends with the run that waits for it, and keeps no empty file', async () => {
    capturePage(Buffer.alloc(0));
    const { text } = await runTool(
      'screen.record',
      { seconds: 60, path: '~/new/' },
      { signal: AbortSignal.abort() },
    );
    expect(text).toMatch(/^FAILED: .*the recording is empty.*No file was kept/);
    expect(readdirSync(join(host().app.paths.home, 'new'))).toEqual([]);
  });

  it('leaves nothing behind when the capture or the path is refused', async () => {
    capturePage(LIVE, { ok: false, error: 'Permission denied' });
    expect(await toolText('screen.record')).toBe(
      'FAILED: the screen could not be recorded — Permission denied.',
    );
    expect(await toolText('screen.record', { path: '~/.ssh/clip' })).toContain('never reads');
    expect(await toolText('screen.record', { app: 'Figma' })).toContain('has no window open to record');
    expect([readdirSync(host().app.paths.desktop), host().windows.all()]).toEqual([[], []]);
  });

  it('can be stopped while it is still starting', async () => {
    const capture = Promise.withResolvers();
    capturePage(Buffer.alloc(0), capture.promise);
    const starting = startRecording(SCREEN);
    await vi.waitUntil(() => recordingState().phase === 'starting');
    const stopped = await stopRecording();
    expect(await starting).toEqual({ ok: false, error: 'the recording was stopped before it began' });
    expect(existsSync(stopped!.path)).toBe(false);
  });
});
