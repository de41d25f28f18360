// On Windows: other programs' media make way for the agent, and the system's voice speaks what no local voice can.
import { expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';
import { voicePlayer } from './player.ts';
import { isSpeaking, speak, stopSpeaking } from './queue.ts';
import { trimForDetail } from './speakable.ts';

vi.mock('../../../core/process/powershell.ts', async (original) => ({
  ...(await original<object>()),
  runPowerShell: vi.fn(),
}));

useFakeHost();
const peer = useHelperPeer();

it('pauses what plays until the last line is over, and lets a hush end it at once', async () => {
  const running: AbortSignal[] = [];
  vi.mocked(runPowerShell).mockImplementation(async (_script, { signal }) => {
    if (signal) running.push(signal);
    await new Promise((resolve) => signal?.addEventListener('abort', resolve));
    return { ok: false } as Awaited<ReturnType<typeof runPowerShell>>;
  });
  peer().always('mediapause', { paused: ['Spotify~1'] });
  peer().always('mediaresume', { resumed: ['Spotify'] });
  speak('🎉 **');
  expect(isSpeaking()).toBe(false);
  speak('No page can play this, so Windows says it.');
  speak('Nor this.');
  await vi.waitFor(() => expect(running).toHaveLength(1));
  expect([peer().sent('mediapause'), peer().sent('mediaresume')]).toEqual([[''], []]);
  stopSpeaking();
  await vi.waitFor(() => expect(isSpeaking()).toBe(false));
  expect(running).toHaveLength(1);
  await vi.waitFor(() => expect(peer().sent('mediaresume')).toEqual(['Spotify~1']));
});

it('leaves Japanese to the Windows voice', async () => {
  vi.mocked(runPowerShell).mockResolvedValue({ ok: true } as Awaited<ReturnType<typeof runPowerShell>>);
  onTestFinished(voicePlayer.fill({ play: expect.unreachable, control() {} }));
  speak('こんにちは。');
  await vi.waitFor(() => expect(isSpeaking()).toBe(false));
  expect(runPowerShell).toHaveBeenCalledOnce();
});

it('says only the headline when that is wanted', () => {
  const say = (text: string) => trimForDetail(text, 'brief');
  expect([say('Done. I also saved the file to your desktop.'), say('All done now!')]).toEqual([
    'Done.',
    'All done now!',
  ]);
  expect(trimForDetail('One. Two and three.', 'full')).toBe('One. Two and three.');
});
