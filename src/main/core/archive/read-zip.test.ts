import { execFileSync } from 'node:child_process';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { putFile } from '../../../../test/support/agent/files.ts';
import { findPart, putPart, readArchive } from './read-zip.ts';
import { writeArchive } from './zip.ts';

useFakeHost();

const PARTS = [
  { name: 'ملف.xml', data: Buffer.alloc(5000, 'a') },
  { name: 'empty', data: Buffer.alloc(0) },
  { name: 'b/c', data: Buffer.from('x') },
];

it('writes what it and others read back, with a fixed date', () => {
  const changed = putPart(putPart(PARTS, 'empty', Buffer.from('filled')), 'new', Buffer.from('n'));
  const bytes = writeArchive(changed);
  execFileSync('unzip', ['-tq', putFile('a.zip', bytes)]);
  expect([readArchive(bytes), bytes.readUInt32LE(10)]).toEqual([changed, 0x2821_0000]);
  expect([changed.length, String(findPart(changed, 'empty')), findPart(changed, 'EMPTY')]).toEqual([
    4,
    'filled',
    null,
  ]);
  expect(() => writeArchive(Array.from({ length: 65_535 }, () => PARTS[1]!))).toThrow('needs ZIP64');
});

it('leaves out what is damaged or too large, and never throws', () => {
  const bytes = writeArchive(PARTS);
  expect(readArchive(Buffer.concat([bytes, Buffer.alloc(65_535)]))).toEqual(PARTS);
  expect(readArchive(bytes, 100)).toEqual(PARTS.slice(1));
  expect(readArchive(Buffer.from(bytes).fill(0, 0, 4))).toEqual(PARTS.slice(1));
  for (let at = 0; at < bytes.length; at++) {
    expect(readArchive(bytes.subarray(0, at))).toEqual([]);
    readArchive(Buffer.from(bytes).fill(0xff, at, at + 1));
  }
});
