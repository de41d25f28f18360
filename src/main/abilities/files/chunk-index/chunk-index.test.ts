import { cpSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as fc from 'fast-check';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { readSealedText } from '../../../core/store/sealed.ts';
import { buildIndex, type BuildOptions } from './build.ts';
import { indexCacheDir } from './cache.ts';
import { Chunker } from './chunker.ts';
import { queryFile, searchFiles } from './query.ts';
import { questionTerms } from './words.ts';

useFakeHost();

async function built(path: string, options?: BuildOptions) {
  const result = await buildIndex(path, options);
  if (!result.ok) throw new Error(result.reason);
  return result;
}

it('cuts at line ends, and a long line into pieces of its own', async () => {
  const { index } = await built(
    putFile('a.txt', `${`${'x'.repeat(99)}\n`.repeat(41)}${'y'.repeat(9999)}\nend`),
  );
  expect(index.chunks.map(({ firstLine, lastLine, chars }) => [firstLine, lastLine, chars])).toEqual([
    [1, 40, 4000],
    [41, 41, 100],
    [42, 42, 4000],
    [42, 42, 4000],
    [42, 42, 2000],
    [43, 43, 3],
  ]);
  expect(index).toMatchObject({ lines: 43, exact: true });
});

it('chunks tile the bytes however they are sliced, and split no character of valid text', async () => {
  const pieces = fc.array(
    fc.constantFrom<string | number>('a', 'word ', '\n', '\r\n', 'ع', '😀', '\uFEFF', 0xe9),
    { minLength: 1, maxLength: 80, size: 'max' },
  );
  await fc.assert(
    fc.property(pieces, fc.integer({ min: 1, max: 60 }), (content, sliceBytes) => {
      const bytes = Buffer.concat(
        content.map((piece) => (typeof piece === 'string' ? Buffer.from(piece) : Buffer.of(piece))),
      );
      const chunker = new Chunker(8);
      const chunks = [];
      for (let at = 0; at < bytes.length; at += sliceBytes)
        chunks.push(...chunker.push(bytes.subarray(at, at + sliceBytes)));
      chunks.push(...chunker.push(null));
      const ranges = chunks.map(({ startByte, endByte }) => bytes.subarray(startByte, endByte));
      expect(Buffer.concat(ranges)).toEqual(bytes);
      expect(ranges.map((range) => range.toString().length)).toEqual(chunks.map(({ chars }) => chars));
      expect(content.includes(0xe9) || !ranges.join('').includes('\uFFFD')).toBe(true);
    }),
  );
});

it('keeps the index sealed, as JSON, until the file changes', async () => {
  const path = putFile('a.txt', 'confidential words\n'.repeat(500));
  const { index } = await built(path);
  const file = join(indexCacheDir(), readdirSync(indexCacheDir())[0]!);
  expect(readFileSync(file, 'latin1')).not.toContain('confidential');
  const chunks = index.chunks.map((chunk) => ({
    ...chunk,
    terms: { confidential: chunk.chars / 19, words: chunk.chars / 19 },
  }));
  expect(JSON.parse(readSealedText(file)!)).toEqual({ ...index, chunks });
  // Nothing is in memory for another folder, so this one is read from the disk.
  cpSync(indexCacheDir(), inHome('copy'), { recursive: true });
  expect(await built(path, { cacheDir: inHome('copy') })).toEqual({ ok: true, index, cached: true });
  expect((await built(putFile(path, 'changed'))).cached).toBe(false);
});

it('finds a passage by its terms, and by its text when no term has it', async () => {
  const filler = 'ordinary filler sentence here\n'.repeat(300);
  const path = putFile(
    'a.txt',
    `${filler}invoice invoice وقعنا والكتاب\nalpha beta gamma\ndelta zeta theta\nsubcontractor\n${filler}`,
  );
  const found = async (question: string) => {
    const result = await queryFile(path, question);
    return result.ok && result.quotes.map(({ chunk, score }) => [chunk.index, score]);
  };
  expect(await found('the invoice')).toEqual([[2, 7]]);
  expect(await found('invoic')).toEqual([[2, 4]]);
  expect(await found('الكتاب')).toEqual([[2, 5]]);
  expect(await found('contract')).toEqual([[2, 1]]);
  expect(await found('constructor')).toEqual([]);
  expect(questionTerms('what is this المبنى')).toEqual(['مبني']);
});

it('finds a number that stands in one row of a long table', async () => {
  const rows = Array.from({ length: 2000 }, (_, row) => `${10_000 + row},Customer,${row}`);
  const result = await queryFile(putFile('a.csv', rows.join('\n')), 'what did customer 11987 pay');
  expect(result.ok && result.quotes[0]?.text).toContain('11987,Customer,1987');
});

it('searches several files, and names those that it could not', async () => {
  const paths = [
    putFile('a.txt', 'rent rent'),
    putFile('b.txt', 'rent'),
    putFile('empty.txt', ''),
    putFile('c.bin', '\0'),
  ];
  const { hits, refused } = await searchFiles(paths, 'rent', {
    boost: (path) => (path === paths[1] ? 3 : 0),
  });
  expect(hits.map(({ path }) => path)).toEqual([paths[1], paths[0]]);
  expect(refused).toEqual([{ path: paths[3], reason: expect.stringContaining('binary data') }]);
});
