import { describe, expect, it, onTestFinished, test, vi } from 'vitest';
import { inEnglish } from '../../../../../test/support/in-english.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { said } from '../../../../shared/language/said.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { somebodySpeaks } from '../../../speech/transcription/voice/somebody-speaks.ts';
import { firstPassModel, secondPass } from './arabic-pass.ts';
import { noiseReason } from './noise.ts';
import { type ChunkFailure, type MeetChunk, transcribeChunk } from './transcribe-chunk.ts';

vi.mock(import('../../../speech/transcription/voice/somebody-speaks.ts'), { spy: true });

const TURBO = 'whisper-large-v3-turbo';

function send(fields: Partial<MeetChunk> = {}, signal?: AbortSignal) {
  const chunk = {
    audio: new Uint8Array([1, 2]),
    mimeType: 'audio/mp4',
    offsetMs: 60_000,
    durationMs: 9000,
    channel: 'system',
    ...fields,
  } as const;
  return transcribeChunk(getSettings(), chunk, TURBO, signal);
}

describe('signed in', () => {
  const api = useLocalApi();
  const speech = () => api().provider.speech;

  it('places what was said on the clock of the meeting', async () => {
    const lines = consoleLines();
    const segments = [
      { start: 1.23, end: 1.25, text: ' Hello ' },
      { start: 2, end: 9, text: 'Thank you.', avg_logprob: -0.7 },
    ];
    speech().next({ body: JSON.stringify({ language: 'Arabic', text: 'x', segments }) });
    const onLanguage = vi.fn<(language: string) => void>();
    expect(await send({ onLanguage, language: 'en' })).toMatchObject([
      { start: 61_230, end: 61_430, channel: 'system', speaker: '', text: 'Hello' },
    ]);
    expect(onLanguage).toHaveBeenCalledWith('ar');
    expect(speech().calls[0]).toMatchObject({
      fileName: 'chunk.m4a',
      fields: { model: TURBO, language: 'en', response_format: 'verbose_json' },
    });
    expect(lines.join()).toContain('kept 1 of 2 segments (dropped 1 stock phrase, poorly scored)');
    speech().next({ body: '{"text":"hello"}' });
    expect(await send({ channel: 'mic' })).toMatchObject([{ start: 60_000, end: 62_000, speaker: 'You' }]);
  });

  it('tries three times, and then says what was lost', async () => {
    consoleLines();
    speech().always({ status: 503 });
    const onFailure = vi.fn<(failure: ChunkFailure) => void>();
    expect(await send({ onFailure })).toEqual([]);
    expect(speech().calls).toHaveLength(3);
    const failure = {
      message: 'Some words of this meeting are missing: the transcription service is down (503).',
      reason: 'the transcription service is down (503)',
      retryable: true,
    };
    expect(inEnglish(onFailure.mock.calls)).toEqual([[failure]]);
    speech().always({ status: 400 });
    await send({ onFailure });
    expect(speech().calls).toHaveLength(4);
    expect(onFailure).toHaveBeenCalledTimes(2);
  });

  it('believes the second empty answer for a piece in which somebody only laughs', async () => {
    consoleLines();
    vi.mocked(somebodySpeaks).mockResolvedValue(true);
    onTestFinished(() => void vi.mocked(somebodySpeaks).mockReset());
    speech().always({ body: '{"text":""}' });
    const onFailure = vi.fn<(failure: ChunkFailure) => void>();
    expect(await send({ onFailure })).toEqual([]);
    expect([speech().calls.length, onFailure.mock.calls]).toEqual([2, []]);
  });

  it('is silent when cancelled', async () => {
    const lines = consoleLines();
    const cancel = new AbortController();
    speech().always(() => {
      cancel.abort();
      return { ending: 'stall' };
    });
    const onFailure = vi.fn<(failure: ChunkFailure) => void>();
    expect(await send({ onFailure }, cancel.signal)).toEqual([]);
    expect([lines, onFailure.mock.calls]).toEqual([[], []]);
  });
});

describe('without a speech provider', () => {
  useLocalApi({ speech: false });

  it("gives the server's own words", async () => {
    consoleLines();
    const onFailure = vi.fn<(failure: ChunkFailure) => void>();
    expect(await send({ onFailure })).toEqual([]);
    const sentence = said('No speech provider is set. Choose one in Settings, then Agent.');
    expect(onFailure).toHaveBeenCalledExactlyOnceWith({
      message: sentence,
      reason: sentence,
      retryable: true,
    });
  });
});

describe('signed out', () => {
  useLocalApi({ signedIn: false });

  it('refuses in a sentence for the user', async () => {
    await expect(send()).rejects.toMatchObject({
      name: 'MeetAuthError',
      message: expect.stringContaining('Sign in'),
    });
  });
});

test.each([
  [{ text: 'Thank you.', avg_logprob: -0.2, no_speech_prob: 0.1 }, null],
  [{ text: 'Thank you.' }, 'stock phrase, unscored'],
  [{ text: 'Subtitles by the Amara.org community' }, 'stock phrase, unscored'],
  [{ text: 'Bye', no_speech_prob: 0.3 }, 'stock phrase over near-silence'],
  [{ text: '...' }, 'punctuation only'],
  [{ text: 'yes yes yes yes' }, 'one word repeated'],
  [{ text: 'yes yes yes' }, null],
  [{ text: 'mumble', avg_logprob: -1.1 }, 'guesswork'],
])('%o is %s', (segment, reason) => expect(noiseReason(segment, true)).toBe(reason));

test('what may be misheard Arabic is read again', () => {
  const context = (fields = {}) => ({
    pinned: null,
    tally: new Map(),
    userLanguages: ['en', 'ar'],
    liveModel: TURBO,
    ...fields,
  });
  const full = 'whisper-large-v3';
  expect(secondPass('urdu', TURBO, context())?.model).toBe(full);
  expect(secondPass('ur', TURBO, context({ userLanguages: ['ur', 'ar'] }))).toBeNull();
  expect(secondPass('fa', TURBO, context({ userLanguages: [], tally: new Map([['ar', 2]]) }))).not.toBeNull();
  expect(secondPass('ar', full, context())).toBeNull();
  expect(secondPass('ar', TURBO, context({ pinned: 'en' }))).toBeNull();
  expect(secondPass('fr', TURBO, context())).toBeNull();
  const tie = new Map([
    ['en', 3],
    ['ar', 3],
  ]);
  expect([firstPassModel(context({ tally: tie })), firstPassModel(context({ pinned: 'ar' }))]).toEqual([
    TURBO,
    full,
  ]);
});
