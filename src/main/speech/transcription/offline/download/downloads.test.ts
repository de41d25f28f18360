import fs from 'node:fs';
import type { ServerResponse } from 'node:http';
import { afterEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../../test/support/fake-host/use-fake-host.ts';
import { DECODER_FILE, useModelHub } from '../../../../../../test/support/speech/model-hub.ts';
import { MINUTE_MS } from '../../../../../shared/basics/time.ts';
import { BASE_MODEL, BEST_MODEL, TINY_MODEL } from '../../../../../shared/transcription/local-models.ts';
import { sizeOf } from '../../../../core/store/file-facts.ts';
import { downloadedModels, modelFilePath } from '../model-folder.ts';
import { cancelDownloads, downloadLocalModel, fetchingModel } from './downloads.ts';
import { holdLocalDownloads } from './holds.ts';

const HEAD = 100;
const CHUNKED = { 'transfer-encoding': 'chunked' };

useFakeHost();
const hub = useModelHub();
afterEach(async () => {
  vi.useRealTimers();
  await cancelDownloads();
});

const decoder = () => modelFilePath(BASE_MODEL, DECODER_FILE);
const part = () => `${decoder()}.part`;
const decoderRanges = () =>
  hub()
    .requests.filter(({ file }) => file === DECODER_FILE)
    .map(({ range }) => range);

/** Starts a download, and resolves when the head of its last file is on disk and the hub has gone quiet. */
async function downloadHead(): Promise<{ failure: Promise<unknown>; response: ServerResponse }> {
  const answering = Promise.withResolvers<ServerResponse>();
  hub().nextDecoder = (response, bytes) => {
    response.writeHead(200, { 'content-length': bytes.length }).write(bytes.subarray(0, HEAD));
    answering.resolve(response);
  };
  const failure = downloadLocalModel(BASE_MODEL).catch((error: unknown) => error);
  await expect.poll(() => sizeOf(part())).toBe(HEAD);
  return { failure, response: await answering.promise };
}

async function killMidway(): Promise<void> {
  const { failure, response } = await downloadHead();
  response.destroy();
  expect(await failure).toBeInstanceOf(Error);
  expect(downloadedModels()).toEqual([]);
}

it('resumes a killed download by Range, from the pinned revision, and fetches no finished file again', async () => {
  await killMidway();
  hub().requests.length = 0;
  await downloadLocalModel(BASE_MODEL);
  const url = `/Xenova/whisper-base/resolve/64da57285918e20ea79ea5c88eed7197933abaa8/${DECODER_FILE}`;
  expect(hub().requests).toMatchObject([{ url, range: `bytes=${HEAD}-` }]);
  expect(fs.readFileSync(decoder())).toEqual(hub().files.get(DECODER_FILE));
  expect(downloadedModels()).toEqual([BASE_MODEL]);
});

it.each<[string, () => unknown, (string | undefined)[]]>([
  [
    'the hub ignores the range',
    () => (hub().nextDecoder = (response, bytes) => response.end(bytes)),
    ['bytes=100-'],
  ],
  ['the part file is too long', () => fs.appendFileSync(part(), Buffer.alloc(9000)), [undefined]],
  ['the part file is whole already', () => fs.writeFileSync(part(), hub().files.get(DECODER_FILE)!), []],
])('ends with the right file when %s', async (_, arrange, ranges) => {
  await killMidway();
  arrange();
  await downloadLocalModel(BASE_MODEL);
  expect(decoderRanges().slice(1)).toEqual(ranges);
  expect(fs.readFileSync(decoder())).toEqual(hub().files.get(DECODER_FILE));
});

it.each<[string, (response: ServerResponse, bytes: Buffer) => unknown, number]>([
  ['did not match its checksum and was deleted', (response, bytes) => response.end(bytes.toReversed()), 0],
  [
    'stopped at 100 of',
    (response, bytes) => response.writeHead(200, CHUNKED).end(bytes.subarray(0, HEAD)),
    HEAD,
  ],
  ['(error 503)', (response) => response.writeHead(503).end(), 0],
])('fails with "%s", and gives no file its name', async (message, answer, keptBytes) => {
  hub().nextDecoder = answer;
  await expect(downloadLocalModel(BASE_MODEL)).rejects.toThrow(message);
  expect([fs.existsSync(decoder()), fs.existsSync(part()), sizeOf(part())]).toEqual([
    false,
    keptBytes > 0,
    keptBytes,
  ]);
});

it.each<[string, (response: ServerResponse) => unknown]>([
  ['A web page came', (response) => response.writeHead(200, { 'content-type': 'text/html' }).end('<p>Hi')],
  ['7 bytes came for', (response) => response.end('Sign in')],
])('keeps what it has when something else comes in its place: "%s"', async (message, answer) => {
  await killMidway();
  hub().nextDecoder = answer;
  await expect(downloadLocalModel(BASE_MODEL)).rejects.toThrow(message);
  expect(sizeOf(part())).toBe(HEAD);
  await downloadLocalModel(BASE_MODEL);
  expect(decoderRanges().at(-1)).toBe(`bytes=${HEAD}-`);
});

it('gives up on a silent hub after a minute, not counting time on hold', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  const { failure } = await downloadHead();
  const release = holdLocalDownloads();
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS);
  release();
  await vi.advanceTimersByTimeAsync(MINUTE_MS / 2);
  expect(fetchingModel()).toBe(BASE_MODEL);
  await vi.advanceTimersByTimeAsync(MINUTE_MS);
  expect(await failure).toBeInstanceOf(Error);
  expect(sizeOf(part())).toBe(HEAD);
});

it('shares one download between callers, and makes another model wait its turn', async () => {
  await Promise.all([BASE_MODEL, BEST_MODEL, BASE_MODEL].map(downloadLocalModel));
  const fromBase = hub().requests.map(({ url }) => url.includes(BASE_MODEL));
  expect(fromBase).toEqual([...Array(7).fill(true), ...Array(7).fill(false)]);
});

it('has the runtime fetch a model without a download list, and succeeds only with all of it', async () => {
  const bytes = hub().files.get(DECODER_FILE)!;
  hub().files.delete(DECODER_FILE);
  await expect(downloadLocalModel(TINY_MODEL)).rejects.toThrow('decoder');
  expect(downloadedModels()).toEqual([]);
  hub().files.set(DECODER_FILE, bytes);
  await downloadLocalModel(TINY_MODEL);
  expect(downloadedModels()).toEqual([TINY_MODEL]);
});
