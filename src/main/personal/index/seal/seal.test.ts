import { expect, test } from 'vitest';
import { indexKeys } from '../../../../../test/support/index/index-keys.ts';
import { Blinder, matchAny } from './blinder.ts';
import { keyFingerprint, reviveKeys } from './keys.ts';
import { openJson, openTsMany, sealJson, sealTs } from './sealed-row.ts';

const keys = indexKeys();
const other = indexKeys('other');

test('a row opens under its own key alone, and not once it is damaged', () => {
  for (const value of ['short', { text: 'long enough to be packed '.repeat(20) }]) {
    const sealed = sealJson(keys, value);
    expect(sealed).not.toEqual(sealJson(keys, value));
    expect(openJson(keys, sealed)).toEqual(value);
    const changed = Buffer.from(sealed);
    changed[changed.length - 1]! ^= 1;
    const broken = [sealed.subarray(0, 32), changed, Buffer.concat([Buffer.from('x'), sealed]), null];
    expect([openJson(other, sealed), ...broken.map((row) => openJson(keys, row))]).toEqual(
      Array(5).fill(null),
    );
  }
  expect(sealJson(keys, 'a'.repeat(5000)).length).toBeLessThan(200);
});

test('times are opened many at a time, and equal ones do not look alike', () => {
  const sealed = sealTs(keys, 1_234_567);
  expect(sealed).not.toEqual(sealTs(keys, 1_234_567));
  expect(openTsMany(keys, [sealed, null, Buffer.alloc(8), sealTs(keys, Number.NaN), sealed])).toEqual([
    1_234_567, 0, 0, 0, 1_234_567,
  ]);
});

test('words are blinded alike in a text and in a question, and otherwise under another key', () => {
  const blinder = new Blinder(keys.token);
  const text = blinder.indexText('Invoices, الفواتير and an invoice');
  expect(text).toMatch(/^[a-z2-7]{12}( [a-z2-7]{12}){2}$/);
  expect(blinder.queryTerms('the invoice, invoices')).toEqual([text.slice(0, 12)]);
  expect(new Blinder(other.token).indexText('invoice')).not.toBe(text.slice(0, 12));
  expect(blinder.queryTerms('one two three', 2)).toHaveLength(2);
  expect(matchAny(['a', 'b'])).toBe('"a" OR "b"');
});

test('keys that are cut short or missing are none', () => {
  expect(keyFingerprint(reviveKeys({ ...keys })!)).toBe(keyFingerprint(keys));
  expect([reviveKeys({ ...keys, ts: Buffer.alloc(31) }), reviveKeys(null)]).toEqual([null, null]);
});
