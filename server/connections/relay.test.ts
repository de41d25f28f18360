import * as fc from 'fast-check';
import { expect, test } from 'vitest';
import { Refused } from '../http/route.ts';
import { addressBelow } from './relay.ts';

const BASE = 'https://service.test/api';

test('a path is sent below its base, with its query', () => {
  const address = addressBelow(BASE, '/files/a%2Fb:read', {
    q: 'x & y',
    ids: [1, 2],
    none: undefined,
    all: true,
  });
  expect(address.href).toBe(`${BASE}/files/a%2Fb:read?q=x+%26+y&ids=1&ids=2&all=true`);
});

test.for([
  '',
  'files',
  '@stranger.test/x',
  '.stranger.test/x',
  '/..',
  '/a/../../x',
  '/%2e%2e/x',
  '/a/.%2E/%2e./x',
  '/%252e%252e/x',
  '/a%2f..%2f..%2fx',
  '/a\\..\\..\\x',
  '/.\t./x',
  '/..?x=1',
])('the path "%s" is refused', (path) => {
  expect(() => addressBelow(BASE, path, {})).toThrow(Refused);
});

test('no path takes a call out of its base, however often it is decoded on the way', async () => {
  const pieces = String.raw`/ \ . .. %2e %2E%2e %252e %2f %5c %25 ? # @ : ; a stranger.test // http: %c0%ae`;
  const piece = fc.constantFrom(...pieces.split(' '), ' ', '\t', '\n');
  const path = fc.array(piece, { maxLength: 8 }).map((chosen) => `/${chosen.join('')}`);
  await fc.assert(
    fc.property(path, (text) => {
      let address: URL;
      try {
        address = addressBelow(BASE, text, {});
      } catch (error) {
        return error instanceof Refused;
      }
      for (let round = 0; round < 4; round++) {
        if (!address.href.startsWith(`${BASE}/`)) return false;
        address = new URL(address.origin + address.pathname.replace(/%(25|2e|2f|5c)/gi, unescapeByte));
      }
      return true;
    }),
    { numRuns: 5000 },
  );
});

function unescapeByte(_code: string, hex: string): string {
  return String.fromCharCode(parseInt(hex, 16));
}
