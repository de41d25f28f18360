import { existsSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it, vi } from 'vitest';
import { runTool, toolText, useDesktopTools } from '../../../../../test/support/agent/desktop-tools.ts';
import { FakeWindow } from '../../../../../test/support/fake-host/fake-window.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { recordingState, startRecording, stopRecording, whenRecordingEnds } from './recorder.ts';
import { webmDurationMs } from './webm-duration.ts';

const hex = (...pieces: string[]) => Buffer.from(pieces.join('').replaceAll(' ', ''), 'hex');
const HEAD = '1a45dfa3 80  18538067 01ffffffffffffff';
const OPEN_CLUSTER = '1f43b675 ff';
/** Blocks at 40 ms, and at 4,000 + 967 ms. */
const LIVE = hex(
  HEAD,
  OPEN_CLUSTER,
  'e7 81 00  a3 85 81 0028 0000',
  OPEN_CLUSTER,
  'e7 82 0fa0  a3 85 81 03c7 0000',
);

it.each([
  ['a live file', LIVE, 4967],
  ['a file cut off in its last block', LIVE.subarray(0, -1), 40],
  [
    'a stated duration at twice the scale',
    hex(HEAD, '1549a966 8e  2ad7b1 83 1e8480  4489 84 459c4000'),
    10_000,
  ],
  ['a block with a length', hex(HEAD, OPEN_CLUSTER, 'a0 89  a1 84 81 0064 00  9b 81 21'), 133],
  ['no block', hex(HEAD), null],
  ['another kind of file', Buffer.from('RIFF....WAVE'), null],
])('measures %s', (_what, bytes, ms) => {
  const read = (position: number, count: number) => bytes.subarray(position, position + count);
  expect(webmDurationMs(read, bytes.length)).toBe(ms);
});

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
    expect(first).toMatchObject({ ok: true, durationMs: 4967, reason: 'asked to stop' });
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
