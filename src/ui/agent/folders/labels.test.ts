import { globSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { translateFor } from '../../kit/language/ui-language.ts';
import { reasonText } from './labels.ts';
import REASONS from './reasons.ar.ts';

it('has a row only for a reason that is given', () => {
  const source = globSync('src/main/abilities/{folders,documents}/**/*.ts', { exclude: ['**/*.test.ts'] })
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
  // One of them is put together from these.
  const joints = /\{\w+\}|(?= is not a kind of file)|(?=a folder can read yet)/;
  const pieces = Object.keys(REASONS).flatMap((text) => text.split(joints));
  expect(pieces.filter((piece) => !source.includes(piece))).toEqual([]);
});

it('puts reasons into the language of the interface, with what they name', () => {
  const said = (code: string, reason: string) => reasonText(reason, (...text) => translateFor(code, ...text));
  expect(said('ar', 'There is already a folder called "Acme"')).toBe('يوجد مجلد باسم «Acme» من قبل');
  expect(said('ar', 'this file is not text')).toBe('هذا الملف ليس نصًا');
  for (const reason of ['The page answered 500', 'this file is not text', 'Invalid PDF structure.'])
    expect(said('en', reason)).toBe(reason);
});
