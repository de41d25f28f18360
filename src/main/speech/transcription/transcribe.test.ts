import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { setServerVariables } from '../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { clipOf, heard, silence } from '../../../../test/support/speech/clips.ts';
import { installToyWhisper, TOY_TRANSCRIPT } from '../../../../test/support/speech/toy-whisper.ts';
import { said } from '../../../shared/language/said.ts';
import { SMALL_MODEL, TINY_MODEL } from '../../../shared/transcription/local-models.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { cloudFailureCount, noteCloudOutcome, standbyAfterMs } from './cloud/health.ts';
import { describeTranscribeFailure } from './failure.ts';
import { localDownloadsHeld } from './offline/download/holds.ts';
import { whenLocalReady } from './offline/recogniser.ts';
import { warmLocal } from './offline/service.ts';
import { stopTranscription } from './register.ts';
import { decodeRecording } from './slots.ts';
import { onRouteDegraded, transcribe } from './transcribe.ts';

const api = useLocalApi();
const speech = () => api().provider.speech;
afterEach(stopTranscription);

/** Too large to be sent twice. */
const largeClip = (localStandbyMs = 60_000) =>
  clipOf({ audioBuffer: new Uint8Array(100 * 1024), pcm: silence(1), localStandbyMs });

function install(model: string): void {
  installToyWhisper(api().host.app.paths.userData, model);
  setSettings({ localModel: model });
}

async function warm(model = TINY_MODEL): Promise<void> {
  install(model);
  warmLocal(model);
  expect(await whenLocalReady(60_000)).toBe(true);
}

describe('in the cloud', () => {
  it('doubles a silent request, closes the loser, and reports only the winner’s language', async () => {
    speech().next({ ending: 'stall' }, heard('english', 'The second one.'));
    const onLanguage = vi.fn();
    const result = await transcribe(getSettings(), clipOf({ onLanguage }));
    expect(result).toMatchObject({
      text: 'The second one.',
      route: 'cloud',
      degraded: false,
      language: 'en',
    });
    expect(onLanguage.mock.calls).toEqual([['en']]);
    await expect.poll(() => speech().calls.map(({ aborted }) => aborted)).toEqual([true, false]);
  });

  it("sends a short clip to the user's busy model again only when it said so", async () => {
    setServerVariables(dataPath(), { DORVANE_ASR_MODEL: 'mine' });
    const times: number[] = [];
    speech().always(() => {
      times.push(Date.now());
      return { status: 429, headers: { 'retry-after': '2' } };
    });
    await expect(transcribe(getSettings(), clipOf())).rejects.toMatchObject({ status: 429 });
    expect(times).toHaveLength(2);
    expect(times[1]! - times[0]!).toBeGreaterThan(1900);
  });

  it('neither retries, rescues nor counts a cancelled call, and lets downloads go on', async () => {
    await warm();
    const cancel = new AbortController();
    speech().next(() => {
      expect(localDownloadsHeld()).toBe(true);
      cancel.abort(new Error('any reason'));
      return { ending: 'stall' };
    });
    await expect(transcribe(getSettings(), largeClip(), cancel.signal)).rejects.toMatchObject({
      name: 'AbortError',
    });
    await expect.poll(() => speech().calls.map(({ aborted }) => aborted)).toEqual([true]);
    expect([cloudFailureCount(), localDownloadsHeld()]).toEqual([0, false]);
  });
});

describe('with an offline model', () => {
  it('covers for a silent and then a failing cloud, stays local after two, and announces each change once', async () => {
    await warm();
    const announced: boolean[] = [];
    onTestFinished(onRouteDegraded((degraded) => announced.push(degraded)));
    const local = { text: TOY_TRANSCRIPT, route: 'local', degraded: true };

    speech().always({ ending: 'stall' });
    expect(await transcribe(getSettings(), largeClip(0))).toMatchObject(local);
    speech().always({ status: 400 });
    expect(await transcribe(getSettings(), largeClip())).toMatchObject(local);
    expect(standbyAfterMs()).toBe(900);
    speech().always('Back again.');
    expect(await transcribe(getSettings(), largeClip())).toMatchObject(local);

    expect(await transcribe(getSettings(), clipOf())).toMatchObject({ route: 'cloud' });
    expect(await transcribe(getSettings(), largeClip())).toMatchObject({ route: 'cloud' });
    expect(announced).toEqual([true, false]);
  });

  it('asks a provider that has failed again after a minute, and covers for it while it is still away', async () => {
    await warm(SMALL_MODEL);
    onTestFinished(decodeRecording.override(async () => silence(1)));
    const recording = () => clipOf({ audioBuffer: new Uint8Array(100 * 1024) });
    // Whole milliseconds: with a fraction, a minute later can come out a hair under a minute.
    const start = Math.ceil(performance.now());
    const clock = vi.spyOn(performance, 'now');
    const minutesLater = (minutes: number) => clock.mockReturnValue(start + minutes * 60_000);
    minutesLater(0);
    noteCloudOutcome(false);
    noteCloudOutcome(false);
    const asked = async () => {
      const before = speech().calls.length;
      const { route } = await transcribe(getSettings(), recording());
      return speech().calls.length > before ? `asked, ${route}` : route;
    };
    speech().always({ status: 400 });
    expect(await asked()).toBe('local');
    minutesLater(1);
    expect([await asked(), await asked()]).toEqual(['asked, local', 'local']);
    speech().always('Back again.');
    minutesLater(2);
    expect([await asked(), await asked()]).toEqual(['asked, cloud', 'asked, cloud']);
  });

  it.each([
    ['cloud', TINY_MODEL],
    ['auto', SMALL_MODEL],
  ] as const)('does not rescue in mode %s with %s', async (transcription, model) => {
    await warm(model);
    await expect(transcribe({ ...getSettings(), transcription }, largeClip(0))).rejects.toMatchObject({
      status: 400,
    });
  });

  it('rescues with a model that became ready while the cloud was being asked', async () => {
    speech().next(() => ({ status: 400, after: warm() }));
    // So long an upload is given the time that the model takes to load.
    const clip = { ...largeClip(), audioBuffer: new Uint8Array(4 * 1024 ** 2) };
    expect(await transcribe(getSettings(), clip)).toMatchObject({
      text: TOY_TRANSCRIPT,
      degraded: true,
    });
  });

  it('loads it when there is no connection', async () => {
    install(TINY_MODEL);
    vi.stubEnv('DORVANE_ASR_URL', 'https://speech.example');
    api().host.network.online = false;
    expect(await transcribe(getSettings(), largeClip())).toMatchObject({ route: 'local', degraded: true });
    expect(speech().calls).toEqual([]);
  });

  it("lets the recogniser's language settle the dictation's, and keeps to it", async () => {
    await warm();
    api().host.network.online = false;
    const settled: string[] = [];
    const clip = largeClip();
    clip.onSessionLanguage = (code) => settled.push(code);
    clip.sessionLanguageNow = () => settled[0];
    const answers = await Promise.all([transcribe(getSettings(), clip), transcribe(getSettings(), clip)]);
    expect(answers.map(({ language }) => language)).toEqual([settled[0], settled[0]]);
    expect(settled[0]).toMatch(/en|ar/);
  });
});

describe('kept on this computer', () => {
  const settings = () => ({ ...getSettings(), transcription: 'local' as const });

  it('fails the jobs of a killed worker, and starts a new one for the next clip', async () => {
    await warm();
    const { pid } = api().host.workers.spawned.at(-1)!;
    process.kill(pid!, 'SIGSTOP');
    const pending = Promise.allSettled([
      transcribe(settings(), largeClip()),
      transcribe(settings(), largeClip()),
    ]);
    process.kill(pid!, 'SIGKILL');
    expect(await pending).toMatchObject(
      Array(2).fill({ reason: { message: 'the local recogniser stopped' } }),
    );
    expect(await transcribe(settings(), largeClip())).toMatchObject({
      text: TOY_TRANSCRIPT,
      degraded: false,
    });
    expect(api().host.workers.spawned.at(-1)?.pid).not.toBe(pid);
  });

  it('uploads nothing, and keeps the dictation, while the model has not arrived or the clip has no samples', async () => {
    const early = await transcribe(settings(), largeClip()).catch((error: unknown) => error);
    expect(describeTranscribeFailure(early)).toMatchObject({
      reason: said('it did not transcribe'),
      retryable: true,
    });
    await warm();
    await expect(transcribe(settings(), clipOf())).rejects.toThrow('no samples');
    expect(speech().calls).toEqual([]);
  });

  it('decodes the recording of a microphone that sends no samples', async () => {
    await warm();
    onTestFinished(decodeRecording.fill(async () => largeClip().pcm ?? null));
    expect(await transcribe(settings(), clipOf())).toMatchObject({ text: TOY_TRANSCRIPT, route: 'local' });
    expect(speech().calls).toEqual([]);
  });
});
