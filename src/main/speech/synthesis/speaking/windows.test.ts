// On Windows: other programs' media make way for the agent, and the system's voice speaks what no local voice can.
import { expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { playingTime, setSpeechRate, voicePlayer } from './player.ts';
import { isSpeaking, speak, stopSpeaking } from './queue.ts';
import { speakable, trimForDetail } from './speakable.ts';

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

it.each([
  ['Done.', ' I also saved the file to your desktop.'],
  ['All done now!', ''],
  ['The total is $1,234.50.', ' It is due on Friday.'],
  ['Your flight leaves at 10.45.', ' Be at gate B by then.'],
  ['Dr. Ali confirmed invoice No. 5 at 4 p.m. on Monday.', ' He pays this week.'],
  ['أكد د. علي الموعد.', ' سيكون يوم الثلاثاء.'],
])('says only the headline "%s" when that is wanted', (headline, rest) => {
  expect(trimForDetail(headline + rest, 'brief')).toBe(headline);
  expect(
    trimForDetail(
      `# Result\n\n| A | B |\n|---|---|\n| 1 | 2 |\n\n**${headline}**${rest}\n\n- One more line`,
      'brief',
    ),
  ).toBe(headline);
  expect(trimForDetail(headline + rest, 'full')).toBe(headline + rest);
});

it('pauses at the end of each line, and reads a table without its lines', () => {
  expect(speakable('| City | Sky |\n|---|---|\n| Cairo | clear |')).toBe('City, Sky. Cairo, clear');
  expect(speakable('## Today:\n1. Standup at 9\n2. Lunch with Omar\n\nShall I *remind* you?\n')).toBe(
    'Today: 1. Standup at 9. 2. Lunch with Omar. Shall I remind you?',
  );
  expect(speakable('Run this:\n```sh\nnpm start\n```\nThat is all.')).toBe(
    'Run this: npm start. That is all.',
  );
});

it('waits for a clip as long as it plays, also when its speed changes', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ended = vi.fn();
  setSettings({ agentVoiceSpeed: 2 });
  void playingTime(10, new AbortController().signal).then(ended);
  await vi.advanceTimersByTimeAsync(2000);
  setSettings({ agentVoiceSpeed: 1 });
  setSpeechRate(1);
  await vi.advanceTimersByTimeAsync(5900);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(200);
  expect(ended).toHaveBeenCalled();
});
