import { mkdirSync } from 'node:fs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { CRASH, GARBLED } from '../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../test/support/helper-peer/use-helper-peer.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { markLegacyUnmuted, needsLegacyUnmute } from '../../core/store/data/markers.ts';
import { setSettings } from '../../core/store/settings.ts';
import { helperQuery } from '../../core/win32/helper.ts';
import { hasMuteRecord, writeMuteRecord } from './mute-record.ts';
import { watchForStrandedMute } from './mute-watch.ts';
import { mediaHeldPaused, muteState, pauseMedia, resumeMedia } from './quiet.ts';
import { startMedia, stopMedia } from './register.ts';

useFakeHost();
const peer = useHelperPeer();

beforeEach(() => void setSettings({ dictationAudio: 'pause-and-mute' }));
afterEach(async () => {
  await stopMedia();
  vi.useRealTimers();
});

it('asks nothing when it is switched off', async () => {
  await pauseMedia(false);
  setSettings({ dictationAudio: 'off' });
  await pauseMedia(true);
  expect([peer().requests, muteState().holders]).toEqual([[], []]);
});

it('stays quiet until the last holder lets go, however the calls overlap', async () => {
  const lines = consoleLines();
  peer().next('mediapause', () => ({ paused: hasMuteRecord() ? ['Spotify~1', 'bad\nid~3'] : [] }), {
    paused: 'VLC~2',
    wasMuted: true,
  });
  peer().next('mediaresume', { resumed: ['Spotify'] });
  await Promise.all([pauseMedia(true), pauseMedia(true, 'agent'), resumeMedia(true)]);
  expect([peer().sent('mediapause'), peer().sent('mediaresume'), mediaHeldPaused()]).toEqual([
    ['mute', ''],
    [],
    true,
  ]);
  await resumeMedia(false, 'agent');
  expect(peer().sent('mediaresume')).toEqual(['unmute|Spotify~1|VLC~2']);
  expect(lines.at(-1)).toBe(
    '[media] resumed Spotify · left alone VLC (no longer paused, or now holds something else)',
  );
  expect(hasMuteRecord()).toBe(false);
});

it("does not undo the user's own mute", async () => {
  peer().next('mediapause', { wasMuted: true });
  await pauseMedia(true);
  expect(hasMuteRecord()).toBe(false);
  await resumeMedia(true);
  expect(peer().sent('mediaresume')).toEqual([]);
});

it('takes no mute that it cannot record', async () => {
  mkdirSync(dataPath('mute-held.json/in-the-way'), { recursive: true });
  await pauseMedia(true);
  expect([peer().sent('mediapause'), muteState().holding]).toEqual([[''], false]);
});

it.each([CRASH, { error: 'no speakers' }])(
  'keeps an unconfirmed mute for the watch to undo: %j',
  async (answer) => {
    peer().next('mediaresume', answer);
    await pauseMedia(true);
    await resumeMedia(true);
    expect([hasMuteRecord(), muteState().holding]).toEqual([true, true]);

    await helperQuery('fg', '', 20_000);
    vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
    watchForStrandedMute();
    vi.advanceTimersByTime(35_000);
    await expect.poll(hasMuteRecord).toBe(false);
    expect(peer().sent('mediaresume')).toEqual(['unmute', 'unmute']);
  },
);

it('undoes the mute of a crashed run at the first start that the helper answers', async () => {
  markLegacyUnmuted();
  writeMuteRecord();
  peer().next('mediaresume', GARBLED);
  await startMedia();
  expect([hasMuteRecord(), muteState().holding]).toEqual([true, true]);
  await startMedia();
  expect([hasMuteRecord(), peer().sent('mediaresume')]).toEqual([false, ['unmute', 'unmute']]);
});

it('clears a leftover mute once in the life of a data file', async () => {
  await startMedia();
  await startMedia();
  expect([needsLegacyUnmute(), peer().sent('mediaresume')]).toEqual([false, ['unmute']]);
});
