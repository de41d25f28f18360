// Turns whatever a model wrote into the name of an icon that can be drawn.
import { lazy } from '../../basics/lazy.ts';
import { toText } from '../../basics/records.ts';
import { splitWords } from '../../text/strings.ts';
import { wordSet } from '../../text/word-sets.ts';
import { ICON_ALIASES, ICON_NAMES } from './icon-table.ts';

const table = lazy(() => {
  const aliases = splitWords(ICON_ALIASES).map((entry) => entry.split('>'));
  return {
    names: wordSet(ICON_NAMES),
    aliases: new Map(aliases.map(([alias = '', name = '']) => [alias, name])),
  };
});

/** "lucide:BarChart3" gives "bar-chart-3". */
function normalizeIconName(value: unknown): string {
  return toText(value)
    .trim()
    .replace(/^lucide[-_:]?/i, '')
    .replace(/([a-z])(?=[A-Z\d])/g, '$1-')
    .replace(/(\d)(?=[a-z])/gi, '$1-')
    .replace(/[\s_]+/g, '-')
    .toLowerCase()
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '');
}

export function resolveIconName(value: unknown): string | null {
  const { names, aliases } = table();
  for (const name of [toText(value).trim().toLowerCase(), normalizeIconName(value)]) {
    const found = names.has(name) ? name : aliases.get(name);
    if (found) return found;
  }
  return null;
}
