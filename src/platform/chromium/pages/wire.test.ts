import * as fc from 'fast-check';
import { expect, test } from 'vitest';
import { decodeMessage, encodeMessage } from './wire.ts';

const roundTrip = (value: unknown) => decodeMessage(encodeMessage(['push', 'channel', [value]]));

test('plain data comes back as it went in', async () => {
  const values = fc.anything({
    withDate: true,
    withMap: true,
    withSet: true,
    withTypedArray: true,
    withSparseArray: true,
  });
  await fc.assert(
    fc.property(fc.oneof(values, fc.jsonValue()), (value) => {
      expect(roundTrip(value)).toEqual(['push', 'channel', [value]]);
    }),
  );
});

test('a list that looks like a tag, a Buffer and a key named __proto__ stay harmless data', () => {
  const value = [['bytes', 'Uint8Array', 1], JSON.parse('{"__proto__":{"admin":true}}'), Buffer.from('ab')];
  const [, , [back]] = roundTrip(value) as [string, string, [unknown[]]];
  expect(back[0]).toEqual(value[0]);
  expect(Object.getPrototypeOf(back[1])).toBe(Object.prototype);
  expect(back[2]).toStrictEqual(Uint8Array.of(97, 98));
});

test('a message that is cut short is refused', () => {
  const frame = encodeMessage(['push', 'channel', [new Float32Array(4)]]);
  for (const length of [0, 3, 10, frame.length - 1])
    expect(() => decodeMessage(frame.subarray(0, length))).toThrow();
});
