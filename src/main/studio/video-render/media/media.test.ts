import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { answerMedia } from './answer.ts';
import { grantMedia, revokeMedia } from './grants.ts';

const host = useFakeHost();
const BYTES = Buffer.from(Array.from({ length: 1000 }, (_, index) => index % 256));
let file: string;

beforeEach(() => {
  file = path.join(host().app.paths.temp, 'clip.MP4');
  writeFileSync(file, BYTES);
});

async function ask(address: string, range?: string) {
  const answer = await answerMedia(new Request(address, { headers: range ? { range } : {} }));
  const body = Buffer.from(await answer.arrayBuffer());
  return { status: answer.status, body, header: (name: string) => answer.headers.get(name) };
}

it('answers one range of bytes, and anything else with the whole file', async () => {
  const address = grantMedia(file);
  for (const [range, start, end] of [
    ['bytes=0-', 0, 999],
    ['bytes=-100', 900, 999],
    ['bytes=-5000', 0, 999],
    ['bytes=0-5000', 0, 999],
    ['bytes=7-7', 7, 7],
  ] as const) {
    const { status, body, header } = await ask(address, range);
    expect([status, header('content-range')], range).toEqual([206, `bytes ${start}-${end}/1000`]);
    expect(header('content-length')).toBe(String(end - start + 1));
    expect(body.equals(BYTES.subarray(start, end + 1))).toBe(true);
  }
  for (const range of ['bytes=500-100', 'bytes=1000-', 'bytes=-0']) {
    const { status, body, header } = await ask(address, range);
    expect([status, body.length, header('content-range')], range).toEqual([416, 0, 'bytes */1000']);
  }
  for (const range of [undefined, 'bytes=0-1,5-9', 'bytes=-', 'items=0-1']) {
    const { status, body, header } = await ask(address, range);
    expect([status, body.equals(BYTES), header('accept-ranges')], range).toEqual([200, true, 'bytes']);
    expect(header('content-type')).toBe('video/mp4');
  }
  revokeMedia([address]);
});

it('answers an empty file, and refuses what is not granted or not there', async () => {
  const empty = path.join(host().app.paths.temp, 'empty.bin');
  writeFileSync(empty, '');
  const address = grantMedia(empty);
  const whole = await ask(address);
  expect([whole.status, whole.header('content-length')]).toEqual([200, '0']);
  expect((await ask(address, 'bytes=0-')).status).toBe(416);

  const missing = grantMedia(path.join(host().app.paths.temp, 'missing.mp4'));
  const folder = grantMedia(host().app.paths.temp);
  const elsewhere = address.replace('//file/', '//other/');
  for (const refused of [missing, folder, elsewhere, 'dorvane-media://file/unknown']) {
    const { status, body, header } = await ask(refused);
    expect([status, String(body), header('access-control-allow-origin')]).toEqual([404, 'not found', '*']);
  }
  revokeMedia([address, missing, folder]);
});

it('gives the users of one file one address, which works until the last has given it back', async () => {
  const address = grantMedia(file);
  expect(grantMedia(path.relative('.', file))).toBe(address);
  revokeMedia([address]);
  expect((await ask(address)).status).toBe(200);
  revokeMedia([address, 'dorvane-media://file/unknown']);
  expect((await ask(address)).status).toBe(404);
  revokeMedia([address]);
  expect(grantMedia(file)).not.toBe(address);
});
