import { readdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';
import { splitWords } from '../../text/strings.ts';
import { resolveIconName } from './icon-names.ts';
import { ICON_NAMES } from './icon-table.ts';

const iconSet = join(
  dirname(fileURLToPath(import.meta.resolve('lucide-react/dynamicIconImports'))),
  'dist/esm/icons',
);

test('every name in the table can be drawn by the installed icon set', () => {
  const drawable = new Set(readdirSync(iconSet).map((file) => file.replace('.mjs', '')));
  expect(splitWords(ICON_NAMES).filter((name) => !drawable.has(name))).toEqual([]);
});

test.each([
  ['TrendingUp', 'trending-up'],
  ['lucide-trending-up', 'trending-up'],
  ['lucide:check circle', 'circle-check-big'],
  ['BarChart3', 'chart-column'],
  [' Alert_Triangle ', 'triangle-exclamation-point'],
  ['dragon with hat', null],
  [undefined, null],
])('%j is the icon %j', (written, name) => {
  expect(resolveIconName(written)).toBe(name);
});
