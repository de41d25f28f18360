import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import { buffer } from 'node:stream/consumers';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { decode } from '../../../../../test/support/e2e/sound.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import type { ScriptedReply } from '../../../../../test/support/local-api/scripted-reply.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { clipOf, heard, silence } from '../../../../../test/support/speech/clips.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { resetTransfers } from '../../../core/net/transfer-budget.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { classifyLogLine } from '../../../core/telemetry/signals/log-patterns.ts';
import type { DictationClip } from '../clip.ts';
import { describeTranscribeFailure } from '../failure.ts';
import { decodePinned } from '../language/pinned-reading.ts';
import { stopVoiceCheck } from '../voice/somebody-speaks.ts';
import { transcribeWithGroq } from './client.ts';
import { cloudRestMs, noteCloudOutcome, speechProviderMissing } from './health.ts';

const TURBO = 'whisper-large-v3-turbo';
const FULL = 'whisper-large-v3';
const AT_ONCE = { 'retry-after': '0' };

/** A parser that shares nothing with the encoder under test. Prints the parts, and saves the file. */
const READ_FORM = `
import email, email.policy, json, sys
parts = list(email.message_from_binary_file(sys.stdin.buffer, policy=email.policy.HTTP).iter_parts())
open(sys.argv[1], "wb").write(parts[0].get_payload(decode=True))
print(json.dumps([[part.get_param("name", header="content-disposition"),
  part.get_filename() or part.get_payload(decode=True).decode()] for part in parts]))`;

const send = (clip = clipOf(), signal?: AbortSignal) => transcribeWithGroq(getSettings(), clip, signal);

/** Takes the product API's place, to see the request as it leaves the program. Another may open the connection anew. */
async function productApi(handler: Parameters<typeof serveOnLoopback>[0]): Promise<void> {
  const { origin, close } = await serveOnLoopback((request, response) =>
    request.method === 'POST' ? handler(request, response) : response.end(),
  );
  onTestFinished(close);
  vi.stubEnv('DORVANE_API_ORIGIN', origin);
}

afterEach(() => {
  vi.useRealTimers();
  resetTransfers();
});

describe('signed in', () => {
  const api = useLocalApi();
  const speech = () => api().provider.speech;

  it('sends an Opus clip again after a 503, in a form that other programs can read', async () => {
    const [recorded, received] = ['in.webm', 'out'].map((name) =>
      path.join(api().host.app.paths.userData, name),
    ) as [string, string];
    execFileSync('ffmpeg', [
      '-v',
      'error',
      '-f',
      'lavfi',
      '-i',
      'sine=duration=4',
      '-c:a',
      'libopus',
      recorded,
    ]);
    const audioBuffer = fs.readFileSync(recorded);
    const requests: { headers: Record<string, unknown>; body: Buffer }[] = [];
    await productApi(async (request, response) => {
      const count = requests.push({ headers: request.headers, body: await buffer(request) });
      response.writeHead(count === 1 ? 503 : 200).end('{"text":" Deploy it. "}');
    });
    const lines = consoleLines();

    const clip = clipOf({
      audioBuffer,
      mimeType: '',
      durationMs: 4000,
      keyterms: ['Grafana'],
      meterTag: 'd1/0',
      forceLanguage: 'en',
    });
    expect(await send(clip)).toBe('Deploy it.');
    expect(lines).toContain(`[transcribe] recovered on ${TURBO} (attempt 2)`);
    const { headers, body } = requests[1]!;
    expect(headers).toMatchObject({
      authorization: expect.stringMatching(/^Bearer ./),
      'x-dorvane-audio-ms': '4000',
      'x-dorvane-dictation': 'd1/0',
    });
    const input = Buffer.concat([
      Buffer.from(`Content-Type: ${String(headers['content-type'])}\r\n\r\n`),
      body,
    ]);
    expect(
      JSON.parse(execFileSync('python3', ['-c', READ_FORM, received], { input, encoding: 'utf8' })),
    ).toEqual([
      ['file', 'dictation.webm'],
      ['model', TURBO],
      ['response_format', 'verbose_json'],
      ['language', 'en'],
      ['temperature', '0'],
      ['prompt', 'Grafana.'],
    ]);
    const probe = [
      '-v',
      'error',
      '-show_entries',
      'stream=codec_name:format=duration',
      '-of',
      'csv=p=0',
      received,
    ];
    expect(execFileSync('ffprobe', probe, { encoding: 'utf8' })).toMatch(/^opus\s+4\.0/);
  });

  it.each<[string, ScriptedReply, string[]]>([
    ['a rejection', { status: 400 }, [TURBO, FULL]],
    ['a rate limit', { status: 429, headers: AT_ONCE }, [TURBO, TURBO, FULL, FULL]],
  ])('goes down the chain of models after %s', async (_, reply, models) => {
    speech().always(reply);
    await expect(send()).rejects.toMatchObject({ status: reply.status });
    expect(speech().calls.map(({ model }) => model)).toEqual(models);
  });

  it('remembers for how long the provider asked to be left alone', async () => {
    speech().always({ status: 429, headers: { 'retry-after': '600' } });
    await expect(send()).rejects.toMatchObject({ status: 429 });
    expect(speech().calls.map(({ model }) => model)).toEqual([TURBO, FULL]);
    expect(cloudRestMs()).toBeGreaterThan(500_000);
    noteCloudOutcome(true);
    expect(cloudRestMs()).toBe(0);
  });

  it('takes no words for silence only where nobody speaks', async () => {
    onTestFinished(stopVoiceCheck);
    const recorded = new URL(
      '../../../../../test/support/speech/wake/talk-without-phrase.flac',
      import.meta.url,
    );
    const pcm = decode(fs.readFileSync(recorded));
    speech().always('');
    expect(await send(clipOf({ pcm: silence(3) }))).toBe('');
    const error = await send(clipOf({ pcm })).catch((failure: unknown) => failure);
    expect(describeTranscribeFailure(error)).toMatchObject({
      reason: said('it did not transcribe'),
      retryable: true,
    });
    speech().next('', 'Call the bank.');
    expect(await send(clipOf({ pcm }))).toBe('Call the bank.');
  });

  it('makes one attempt for the live preview, and none for an empty clip', async () => {
    speech().always({ status: 503 });
    await expect(transcribeWithGroq(getSettings(), clipOf(), undefined, { live: true })).rejects.toThrow(
      '503',
    );
    expect(await send(clipOf({ audioBuffer: new Uint8Array() }))).toBe('');
    expect(speech().calls).toHaveLength(1);
  });

  it.each<[string, Parameters<typeof productApi>[0]]>([
    ['http_503', (_, response) => response.writeHead(503, AT_ONCE).end()],
    ['rejected_400', (_, response) => response.writeHead(400).end()],
    ['network', (_, response) => response.destroy()],
  ])('logs a failure so that it counts as "%s"', async (code, handler) => {
    const lines = consoleLines();
    await productApi(handler);
    await send().catch(() => {});
    expect(lines.map(classifyLogLine)).toContainEqual({ category: 'asr', code });
  });

  it('stops at once when its credentials are refused', async () => {
    const handler = vi.fn<Parameters<typeof productApi>[0]>((_, response) => response.writeHead(403).end());
    await productApi(handler);
    await expect(send()).rejects.toMatchObject({
      name: 'GroqAuthError',
      message: expect.stringContaining('(403)'),
    });
    expect(handler).toHaveBeenCalledOnce();
  });

  it('ends at the deadline when two attempts stall', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    speech().always(() => {
      setImmediate(() => void vi.advanceTimersByTimeAsync(speech().calls.length === 1 ? 6000 : 9000));
      return { ending: 'stall' };
    });
    const lines = consoleLines();
    const failure = send().catch((error: unknown) => error);
    await expect.poll(() => speech().calls.length).toBe(2);
    expect(await failure).toMatchObject({
      problem: { text: 'The speech provider at {host} does not answer.' },
    });
    expect(lines.map(classifyLogLine)).toContainEqual({ category: 'asr', code: 'stalled' });
  });

  it('gives up a second reading, pinned to a language, that is never answered', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    speech().always(() => {
      setImmediate(() => vi.advanceTimersByTime(15_000));
      return { ending: 'stall' };
    });
    expect(await decodePinned(clipOf(), FULL, 'ar', undefined)).toBeNull();
  });

  it('tries again when an answer stops half-way', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    const halves = ['{"text":"Send the', '{"text":"Send the report by Friday."}'];
    await productApi((_request, response) => {
      const half = halves.shift();
      response.write(half);
      if (halves.length === 0) response.end();
    });
    const realFetch = fetch;
    function passTheStall(): void {
      vi.advanceTimersByTime(6000);
      vi.useRealTimers();
    }
    vi.spyOn(globalThis, 'fetch').mockImplementationOnce((...args) =>
      realFetch(...args).finally(() => setImmediate(passTheStall)),
    );
    expect(await send()).toBe('Send the report by Friday.');
  });

  it.each<[string, ScriptedReply, string]>([
    ['an error', { body: '{"error":{"message":"overloaded","code":503}}' }, 'is down (503)'],
    ['no text', { body: '{"language":"english"}' }, 'is down (502)'],
    [
      'a web page',
      { body: '<html>Sign in', headers: { 'content-type': 'text/html' } },
      'A web page answered',
    ],
    ['a bill', { status: 429, body: '{"error":{"type":"insufficient_quota","message":"Pay."}}' }, '“Pay.”'],
  ])('takes %s for a failure, and not for silence', async (_what, reply, reason) => {
    speech().always({ ...reply, headers: { ...AT_ONCE, ...reply.headers } });
    const failure = await send().catch((error: unknown) => error);
    const described = describeTranscribeFailure(failure);
    expect(fillPlaceholders(described.reason)).toContain(reason);
    expect(described.retryable).toBe(true);
  });

  it.each([
    ['while it waits to retry', 503],
    ['while the body is still coming', 200],
  ])('can be cancelled %s', async (_, status) => {
    const cancel = new AbortController();
    const handler = vi.fn<Parameters<typeof productApi>[0]>((_request, response) => {
      response.writeHead(status, { 'retry-after': '10' }).write('{');
      if (status !== 200) response.end();
    });
    await productApi(handler);
    const realFetch = fetch;
    vi.spyOn(globalThis, 'fetch').mockImplementation((...args) =>
      realFetch(...args).finally(() => setImmediate(() => cancel.abort())),
    );
    await expect(send(clipOf(), cancel.signal)).rejects.toMatchObject({ name: 'AbortError' });
    expect(handler).toHaveBeenCalledOnce();
  });

  it.each<[string, Partial<DictationClip>, string]>([
    ['Это совсем не английский текст', {}, ''],
    ['Send the report by Friday. Thanks for watching', {}, 'Send the report by Friday.'],
    ['one word too many here', { durationMs: 400 }, ''],
    ['Thank you.', { durationMs: 1200, heardSpeech: false }, ''],
    ['A.I.', { durationMs: 1000 }, 'AI'],
    ['The code is 5 5 5 5', {}, 'The code is 5 5 5 5'],
  ])('filters "%s"', async (text, fields, expected) => {
    speech().next(heard('english', text));
    expect(await send(clipOf(fields))).toBe(expected);
  });
});

describe('without a speech provider', () => {
  useLocalApi({ speech: false });

  it('is known to be missing before it is asked, does not retry, and counts the recording as worth keeping', async () => {
    const lines = consoleLines();
    expect(speechProviderMissing()).toBe(true);
    const error = await send().catch((failure: unknown) => failure);
    expect(describeTranscribeFailure(error)).toMatchObject({
      reason: { text: expect.stringContaining('No speech provider is set') },
      retryable: true,
    });
    expect(lines.join()).not.toContain('retrying');
  });
});

describe('signed out', () => {
  useLocalApi({ signedIn: false });

  it('asks the user to sign in', async () => {
    await expect(send()).rejects.toMatchObject({
      name: 'GroqAuthError',
      message: expect.stringContaining('Sign in'),
    });
  });
});
