import { describe, expect, it } from 'vitest';
import { lookedUpInSource, lookedUpTexts } from '../../../../test/support/looked-up-texts.ts';
import { MASCOT_TIERS } from '../../../shared/mascot/looks.ts';
import { AGENT_MOOD_LINES, MOOD_LINES } from '../../../shared/mascot/moods.ts';
import { PAGES } from '../../../shared/settings/pages.ts';
import { ARABIC_STRINGS, AREA_TABLES } from './arabic-table.ts';
import { translateFor } from './ui-language.ts';

/** Texts that screens look up out of shared tables, where reading the screens' source cannot find them. */
const SHARED_TEXTS = [
  ...PAGES.flatMap(({ label, summary }) => [label, summary]),
  ...MASCOT_TIERS.map(({ name }) => name),
  ...Object.values(MOOD_LINES),
  ...Object.values(AGENT_MOOD_LINES),
];

const placeholdersOf = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort().join();

describe('the Arabic table', () => {
  it('has a row for every text that is looked up', () => {
    const texts = [...lookedUpTexts(), ...SHARED_TEXTS.map((text) => ({ file: 'shared', text }))];
    const missing = texts.filter(({ text }) => !ARABIC_STRINGS.has(text));
    expect(missing.map(({ file, text }) => `${file}: ${text}`)).toEqual([]);
  });

  it('keeps the placeholders of every key', () => {
    expect(
      [...ARABIC_STRINGS].filter(([key, value]) => placeholdersOf(key) !== placeholdersOf(value)),
    ).toEqual([]);
  });

  it('gives one English text one Arabic text', () => {
    const overruled = Object.entries(AREA_TABLES).flatMap(([file, rows]) =>
      Object.entries(rows)
        .filter(([key, value]) => ARABIC_STRINGS.get(key) !== value)
        .map(([key]) => `${file}: "${key}" is ${ARABIC_STRINGS.get(key)} elsewhere`),
    );
    expect(overruled).toEqual([]);
  });

  it('is checked against calls, marked phrases and the components that translate', () => {
    const source = `const rows = [phrase('A'), t(on ? 'B' : name || 'C'), translateFor(code, \`D\`), other('no')];
      const view = <ChoiceRow title="E" options={[{ value: 'no', label: 'F' }]}><Button title="no" /></ChoiceRow>;`;
    expect(lookedUpInSource('sample.tsx', source)).toEqual(['A', 'B', 'C', 'D', 'E', 'F']);
  });
});

it.each([
  ['ar', 'Open {app}', { app: 'Notepad' }, 'افتح Notepad'],
  ['AR', 'Open {app}', { app: 'Notepad' }, 'Open Notepad'],
  ['ar', '{n} steps', {}, '{n} خطوات'],
  ['ar', 'Settings ', undefined, 'Settings '],
  ['ar', 'constructor', undefined, 'constructor'],
  ['en', '{a} {b} {toString}', { a: '{b}', b: '$&' }, '{b} $& {toString}'],
])('in %s, %j with %j reads %j', (code, text, values, shown) => {
  expect(translateFor(code, text, values)).toBe(shown);
});
