import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { type LoopbackServer, serveOnLoopback } from '../../../../test/support/local-api/loopback-server.ts';
import { installToyVoices, toyVoiceFiles } from '../../../../test/support/speech/toy-voices.ts';
import { sleep } from '../../../shared/basics/time.ts';
import { fillPlaceholders, said } from '../../../shared/language/said.ts';
import { loadKokoro, voiceStatus, warmVoice } from './models/kokoro-model.ts';
import { fetchOwnVoices, ownVoiceStatus, spareVoices } from './models/own-voices.ts';
import { piperFilesComplete, piperFilesFor, piperReady, removeVoice } from './models/piper-files.ts';
import {
  KOKORO_MODEL,
  kokoroCache,
  kokoroModelFile,
  leastBytes,
  sweepVoiceCaches,
  voicePath,
} from './models/voice-cache.ts';
import { voiceProcessId } from './models/voice-process.ts';
import { onVoiceProgress } from './models/voice-progress.ts';
import { setSettings } from '../../core/store/settings.ts';
import { shutdownVoice } from './register.ts';
import { previewVoice, readerClip, voiceNoteClips } from './speaking/clips.ts';
import { voicePlayer } from './speaking/player.ts';
import { isSpeaking, speak, stopSpeaking } from './speaking/queue.ts';

const host = useFakeHost();
const real = { ...leastBytes };

let hub: LoopbackServer;
let files: Map<string, Buffer>;
let requests: string[];
/** Answers in place of the hub, by the end of an address. */
let scripted: Record<string, (response: ServerResponse, bytes: Buffer) => unknown>;
let told: string[];
let played: { wav: Buffer; at: number }[];
let controls: string[];
let stopListening: () => void;

beforeEach(async () => {
  Object.assign(leastBytes, { kokoro: 10, piper: 10 });
  [files, requests, scripted, told, played, controls] = [toyVoiceFiles('ar', 'de'), [], {}, [], [], []];
  hub = await serveOnLoopback(({ url = '' }, response) => {
    requests.push(url);
    const [, answer] = Object.entries(scripted).find(([ending]) => url.endsWith(ending)) ?? [];
    const bytes = files.get(url.slice(1)) ?? (answer && Buffer.alloc(0));
    if (!bytes) return response.writeHead(404).end();
    return answer
      ? answer(response, bytes)
      : response.writeHead(200, { 'content-length': bytes.length }).end(bytes);
  });
  vi.stubEnv('DORVANE_ADDRESS_MODEL_HUB', hub.origin);
  vi.stubEnv('DORVANE_ADDRESS_TASHKEEL_MODEL', hub.origin);
  stopListening = onVoiceProgress((text) => told.push(fillPlaceholders(text)));
  voicePlayer.fill({
    play: (wav) => played.push({ wav: Buffer.from(wav, 'base64'), at: Date.now() }),
    control: ({ type }) => controls.push(type),
  });
});

afterEach(async () => {
  stopListening();
  await shutdownVoice();
  await expect.poll(isSpeaking).toBe(false);
  await hub.close();
  Object.assign(leastBytes, real);
});

const rates = () => played.map(({ wav }) => wav.readUInt32LE(24));

it('fetches the voice once, speaks each language with its own, and then needs no network', async () => {
  expect(voiceStatus()).toMatchObject({ state: 'missing', megabytes: 0 });
  expect(await warmVoice()).toEqual({ ok: true, message: said('Voice ready.') });
  expect(told).toContain('Downloading the voice…');
  expect(voiceStatus()).toMatchObject({ state: 'ready', loaded: true });
  await piperFilesFor('ar');

  speak('It is *done*. See [the list](https://a.com/list). مرحبا بكم في البيت. Bye 🎉', undefined, {
    priority: true,
  });
  speak('A status line.', undefined, { drop: true });
  await expect.poll(isSpeaking).toBe(false);
  expect(rates()).toEqual([24_000, 24_000, 22_050, 24_000]);
  // The name of the file alone would say nothing.
  await removeVoice('ar');
  speak('النص جاهز في الملف notes.txt في مجلدك.', undefined, { priority: true });
  await expect.poll(isSpeaking).toBe(false);
  expect(played).toHaveLength(4);
  expect(await voiceNoteClips('您的清单已经保存在 notes.txt 文件里了。')).toEqual([]);
  const [first] = played;
  expect(first?.wav.length).toBe(44 + (first?.wav.readUInt32LE(40) ?? 0));

  await shutdownVoice();
  [requests, told] = [[], []];
  expect(await loadKokoro(true)).toBe(true);
  // What the Arabic words above have set off may still arrive.
  expect(requests.filter((url) => url.includes(KOKORO_MODEL))).toEqual([]);
  expect(told).toEqual(['Starting…', 'Voice ready.']);
});

it('is silent at once after a hush, and speaks the next line without waiting for the old ones', async () => {
  await loadKokoro(true);
  speak(`${'This is one long sentence of an answer that nobody wants to hear any more today. '.repeat(40)}`);
  speak('And another.');
  await expect.poll(() => played.length).toBe(1);
  stopSpeaking();
  expect(controls).toEqual(['stop']);
  speak('New.');
  await expect.poll(isSpeaking).toBe(false);
  expect(played).toHaveLength(2);
});

it('outlives its process, during a load and during synthesis', async () => {
  scripted['model.onnx'] = () => {};
  const loading = loadKokoro(true);
  await expect.poll(() => requests.some((url) => url.endsWith('model.onnx'))).toBe(true);
  scripted = {};
  process.kill(voiceProcessId() ?? 0, 'SIGKILL');
  expect(await loading).toBe(true);
  expect(told).toContain('The download was interrupted. Trying again…');

  const clip = readerClip('word '.repeat(100_000), 'af_heart', 1);
  await sleep(50);
  process.kill(voiceProcessId() ?? 0, 'SIGKILL');
  await expect(clip).rejects.toThrow('the voice process exited');
  expect((await readerClip('It speaks again.', 'af_heart', 1)).seconds).toBeGreaterThan(0.1);
});

it('keeps no part of a voice that was cut off, nor a model of the wrong digest', async () => {
  scripted['.onnx'] = (response, bytes) =>
    response
      .writeHead(200, { 'content-length': bytes.length })
      .write(bytes.subarray(0, 999), () => response.destroy());
  await expect(piperFilesFor('de')).rejects.toThrow(
    'The German voice is not downloaded yet, and cannot be now: the connection was cut part way through.',
  );
  expect(existsSync(voicePath('piper', 'de_DE-thorsten-medium'))).toBe(false);

  scripted = {};
  files.set(
    '5fb45ee6729334c56c16809607b34f8ea15f3000/crates/core/data/ort/model.onnx',
    Buffer.alloc(4_788_213),
  );
  const arabic = await piperFilesComplete('ar');
  expect([arabic?.diacritiser, existsSync(voicePath('tashkeel/model.onnx'))]).toEqual([undefined, false]);
  expect((await readerClip('مرحبا بكم', 'af_heart', 1)).seconds).toBeGreaterThan(0.1);

  setSettings({ language: { languages: ['ar'] } });
  expect(spareVoices(), 'it would be fetched again').toEqual([]);
  setSettings({ language: { languages: ['en'] } });
  expect(spareVoices()).toEqual([{ code: 'ar', label: 'Arabic', megabytes: 63 }]);
  await removeVoice('ar');
  expect(spareVoices()).toEqual([]);
});

it('says why there is no voice, and does without', async () => {
  leastBytes.kokoro = Number.MAX_SAFE_INTEGER;
  expect(fillPlaceholders((await warmVoice()).message ?? '')).toMatch(
    /^There is not enough disk space for the voice/,
  );
  expect(requests).toEqual([]);
  leastBytes.kokoro = 10;

  const whole = files;
  // As the network of a hotel answers, until its guest has signed in.
  files = new Map();
  scripted[''] = (response) => response.writeHead(200, { 'content-type': 'text/html' }).end('<p>Sign in</p>');
  expect(fillPlaceholders((await warmVoice()).message ?? '')).toMatch(
    /^Could not download the voice — check the connection/,
  );
  await expect(readerClip('مرحبا بكم', 'af_heart', 1)).rejects.toThrow(
    'A web page came in place of the file',
  );
  expect(told.filter((text) => text === 'The download was interrupted. Trying again…')).toHaveLength(2);
  expect(voiceProcessId()).toBeUndefined();
  speak('Off Windows this is silent.');
  await expect.poll(isSpeaking).toBe(false);
  expect([played, voiceProcessId()]).toEqual([[], undefined]);
  await expect(readerClip('こんにちは', 'af_heart', 1)).rejects.toThrow(
    'Reading Japanese aloud is not supported yet.',
  );
  expect(await voiceNoteClips('你好')).toEqual([]);

  [files, scripted] = [whole, {}];
  expect(await previewVoice('af_heart')).toMatchObject({ ok: true });
});

it('counts as ready once each language of the user has its voice, and fetches what is missing', async () => {
  setSettings({ language: { languages: ['ar', 'en'] } });
  const message = () => fillPlaceholders(ownVoiceStatus().message);
  await warmVoice();
  expect(ownVoiceStatus().state).toBe('missing');
  expect(message()).toBe(
    'The voice for Arabic is not downloaded yet — about 63 MB, once. Until then Arabic is not read aloud.',
  );
  const whole = files;
  files = new Map();
  expect(await fetchOwnVoices()).toMatchObject({ ok: false });
  files = whole;
  expect(await fetchOwnVoices()).toMatchObject({ ok: true });
  expect(ownVoiceStatus().state).toBe('ready');
});

describe('a model on disk', () => {
  function put(bytes: string): void {
    mkdirSync(path.dirname(kokoroModelFile()), { recursive: true });
    writeFileSync(kokoroModelFile(), bytes);
  }

  it('is fetched again when it is too small, damaged, or not what it was', async () => {
    leastBytes.kokoro = 100;
    put('short');
    expect(fillPlaceholders(voiceStatus().message)).toBe(
      'The download did not finish. It will try again by itself.',
    );
    expect(await loadKokoro(true)).toBe(true);
    expect(told).toContain('The downloaded voice was incomplete. Fetching it again…');

    await shutdownVoice();
    writeFileSync(kokoroModelFile(), 'x'.repeat(2_000_000));
    expect(voiceStatus()).toMatchObject({ state: 'damaged', megabytes: 2 });
    writeFileSync(path.join(kokoroCache(), 'dorvane-voice.json'), '{}');
    expect(voiceStatus().state).toBe('ready');
    expect(await loadKokoro(true)).toBe(true);
    expect(told).toContain('The downloaded voice was damaged. Fetching it again…');
  });

  it('is taken as whole at the size that the program expects', async () => {
    Object.assign(leastBytes, real);
    installToyVoices(host().app.paths.userData, 'de');
    expect([voiceStatus().state, piperReady('de') !== null]).toEqual(['ready', true]);
  });

  it('leaves no abandoned cache for long', async () => {
    for (const name of ['voice-cache.corrupt-a1', 'voice-cache.2', 'voice-cache.old']) {
      mkdirSync(path.join(host().app.paths.userData, name));
    }
    await sweepVoiceCaches();
    const left = ['voice-cache.corrupt-a1', 'voice-cache.2', 'voice-cache.old'].map((name) =>
      existsSync(path.join(host().app.paths.userData, name)),
    );
    expect(left).toEqual([false, false, true]);
  });
});
