import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../../test/support/fake-host/use-fake-host.ts';
import { machineWith, useModelHub } from '../../../../../../test/support/speech/model-hub.ts';
import { MINUTE_MS } from '../../../../../shared/basics/time.ts';
import { BASE_MODEL, TINY_MODEL } from '../../../../../shared/transcription/local-models.ts';
import { getSettings, setSettings } from '../../../../core/store/settings.ts';
import { registerTranscription, startTranscription, stopTranscription } from '../../register.ts';
import { holdLocalDownloads } from '../download/holds.ts';
import { downloadedModels } from '../model-folder.ts';
import { loadedLocalModel } from '../recogniser.ts';
import { localStatus } from '../service.ts';
import { startOfflineProvisioning } from './provisioner.ts';
import { provisionStatus } from './status.ts';
import { readAloudVoices, type ReadAloudVoices } from './voices.ts';

const host = useFakeHost();
const hub = useModelHub();
beforeEach(registerTranscription);
afterEach(async () => {
  vi.useRealTimers();
  await stopTranscription();
});

function offerVoices(overrides: Partial<ReadAloudVoices> = {}) {
  const voices = {
    engineFor: (code: string) => (code === 'en' ? ('kokoro' as const) : ('piper' as const)),
    piperReady: () => null,
    piperFilesFor: vi.fn(async () => ({})),
    voiceStatus: () => ({ state: 'missing' as const }),
    warmVoice: vi.fn(async () => ({ ok: true })),
    ...overrides,
  };
  onTestFinished(readAloudVoices.fill(voices));
  return voices;
}

it('picks the model that fits, pauses for a dictation, and tells the pages', async () => {
  machineWith({ ramGib: 6 });
  const { local } = host().openPage();
  const labels: string[] = [];
  local.onProvision(({ label }) => labels.push(label));
  const release = holdLocalDownloads();
  expect(await local.startProvisioning()).toMatchObject({ state: 'paused', percent: 0 });
  const shared = startOfflineProvisioning('launch');
  release();
  expect((await local.provisionStatus()).label).toBe('Downloading offline dictation… 0%');
  await shared;

  expect(labels.filter((label) => !label.includes('%'))).toEqual([
    'Getting offline dictation ready…',
    'Offline download paused while you dictate.',
    'Dictation works offline.',
  ]);
  expect([getSettings().localModel, downloadedModels()]).toEqual([BASE_MODEL, [BASE_MODEL]]);
});

it('is ready with a model that has no download list only once all of it is here', async () => {
  setSettings({ localModel: TINY_MODEL });
  await startOfflineProvisioning('launch');
  expect([provisionStatus().state, downloadedModels()]).toEqual(['ready', [TINY_MODEL]]);
});

it('reports a full disk', async () => {
  machineWith({ freeGib: 3 });
  await startOfflineProvisioning('launch');
  expect(provisionStatus().label).toBe('Not enough free space on this computer for offline dictation.');
  expect(hub().requests).toEqual([]);
});

it('loads the model for a user without a provider when it arrives at a later try', async () => {
  setSettings({ transcription: 'local', localModel: BASE_MODEL });
  hub().nextDecoder = (response) => response.writeHead(500).end();
  startTranscription();
  await startOfflineProvisioning('launch');
  expect([provisionStatus().state, localStatus().error]).toEqual(['failed', expect.stringContaining('500')]);
  await startOfflineProvisioning('retry');
  await expect.poll(loadedLocalModel).toBe(BASE_MODEL);
});

it('looks again every minute while offline, and backs off after failures', async () => {
  vi.useFakeTimers();
  setSettings({ transcription: 'cloud' });
  const minutes: number[] = [];
  const startedAt = Date.now();
  offerVoices({ warmVoice: async () => ({ ok: minutes.push((Date.now() - startedAt) / MINUTE_MS) > 5 }) });
  host().network.online = false;
  await startOfflineProvisioning('launch');
  await vi.advanceTimersByTimeAsync(2 * MINUTE_MS);
  host().network.online = true;
  await vi.advanceTimersByTimeAsync(600 * MINUTE_MS);
  expect(minutes).toEqual([3, 5, 15, 45, 105, 165]);
  expect(provisionStatus().state).toBe('ready');
});

it('fetches the voices that fit, and goes on after one that fails', async () => {
  const lines = consoleLines();
  machineWith({ freeGib: 3.25 });
  setSettings({ transcription: 'cloud', language: { languages: ['en', 'ar', 'fr'] } });
  const piperFilesFor = vi.fn<ReadAloudVoices['piperFilesFor']>().mockRejectedValueOnce(new Error('gone'));
  offerVoices({ piperFilesFor });
  await startOfflineProvisioning('launch');
  expect(piperFilesFor.mock.calls).toEqual([['ar'], ['fr']]);
  expect(lines).toContain('[offline] skipping the kokoro voice — not enough free space');
  expect(provisionStatus().state).toBe('failed');

  // Whoever wants no speech gets no voice.
  setSettings({ agentVoice: false });
  await startOfflineProvisioning('launch');
  expect(piperFilesFor).toHaveBeenCalledTimes(2);
});
