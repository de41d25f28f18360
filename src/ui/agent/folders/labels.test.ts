import { globSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { said } from '../../../shared/language/said.ts';
import { translateFor } from '../../kit/language/ui-language.ts';
import { partLabel, reasonText } from './labels.ts';
import REASONS from './reasons.ar.ts';

it('has a row only for a reason that is given', () => {
  const source = globSync('src/main/abilities/{folders,documents}/**/*.ts', { exclude: ['**/*.test.ts'] })
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
  expect(Object.keys(REASONS).filter((text) => !source.includes(text))).toEqual([]);
});

it('begins a reason that stands alone with a capital', () => {
  const reason = said('there is already a folder called "{name}"', { name: 'a folder by that name' });
  const shown = (code: string) => reasonText(reason, (...text) => translateFor(code, ...text));
  expect(shown('ar')).toBe('يوجد مجلد باسم «a folder by that name» من قبل');
  expect(shown('en')).toBe('There is already a folder called "a folder by that name"');
});

it("names a table's part without calling it a table", () => {
  const shown = (code: string) =>
    [said('table, rows {from}-{to}', { from: 2, to: 41 }), said('table, columns'), 'whole file'].map(
      (label) => partLabel(label, (...text) => translateFor(code, ...text)),
    );
  expect(shown('en')).toEqual(['rows 2-41', 'columns', 'whole file']);
  expect(shown('ar').slice(0, 2)).toEqual(['الصفوف 2-41', 'الأعمدة']);
});
