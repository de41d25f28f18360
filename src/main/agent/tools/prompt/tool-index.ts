// The model cannot be given every tool in full. Its index has a line for each, and one for a whole family that few
// requests need. Details follow when they come to matter.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { promptPlaceholder } from '../../../core/routes/server-prompts.ts';
import { str } from '../arguments.ts';
import type { Tool } from '../tool.ts';

type Described = Pick<Tool, 'name' | 'args' | 'summary' | 'tabScoped'>;

/** The most tools that are described in full at one time. */
const MAX_DESCRIBED = 12;

const MAX_ARG_NAMES = 8;

const GROUPS: readonly [title: string, families: string][] = [
  ["The user's Chrome tab", 'page tabs url history signin web'],
  ["Dorvane's own background browser", 'background'],
  ['Windows apps, the screen, the keyboard and the pointer', 'app screen cursor keys text media clipboard'],
  ['Files and documents', 'files docs doc sheet gdocs video footage sound youtube clip read folders'],
  ['Word, Excel and Outlook', 'office outlook'],
  ['Commands and code', 'shell code'],
  ['Memory, notes, time and this run', 'memory note notes run time wait job skills tools'],
  ['Dorvane itself', 'dorvane'],
];
const OTHER_GROUP = 'Everything else';

/** A bracket, or a quoted text with a look at whether a colon (or "?:") comes next. */
const EXAMPLE_TOKEN = /[{}[\]]|"((?:\\.|[^"\\])*)"(?=( {0,2}\?? {0,2}:)?)/g;

/** The top-level keys of an example, over all its alternatives: "{action, path?}". */
export function argNames(example: string): string {
  const keys = new Map<string, string>();
  let depth = 0;
  for (const [token, key, colon] of example.matchAll(EXAMPLE_TOKEN)) {
    if (key === undefined) depth = '{['.includes(token) ? depth + 1 : Math.max(0, depth - 1);
    else if (colon && depth === 1 && /^[a-z_]\w*$/i.test(key) && !keys.has(key)) {
      keys.set(key, colon.includes('?') ? `${key}?` : key);
    }
  }
  const shown = [...keys.values()].slice(0, MAX_ARG_NAMES);
  if (keys.size > MAX_ARG_NAMES) shown.push('…');
  return `{${shown.join(', ')}}`;
}

/** The placeholder of a tool's one-line summary. */
export function lineSentinel(name: string): string {
  return promptPlaceholder({ key: `tool.line.${name.toLowerCase()}`, version: 1 });
}

export function fullEntry({ name, args, summary }: Described): string {
  return `${name} ${args}\n    ${summary}`;
}

export function familyOf(name: string): string {
  return name.split('.')[0] ?? '';
}

export function toolLine({ name, args, tabScoped }: Omit<Described, 'summary'>): string {
  const names = argNames(args);
  const isTabMissing = tabScoped && !/\btabId\b/.test(names);
  const shown = isTabMissing ? names.replace(/}$/, names === '{}' ? 'tabId?}' : ', tabId?}') : names;
  return `${name} ${shown} — ${lineSentinel(name)}`;
}

/** Each of the `rare` families has one line, where its first tool would stand. */
export function renderIndex(specs: readonly Described[], rare: ReadonlySet<string>): string {
  const lineOf = (spec: Described) => {
    const family = familyOf(spec.name);
    return rare.has(family) ? `${family}.* — ${lineSentinel(family)}` : toolLine(spec);
  };
  const grouped = Map.groupBy(specs, (spec) => groupOf(spec.name));
  return [...GROUPS.map(([title]) => title), OTHER_GROUP]
    .flatMap((title) => {
      const lines = new Set(grouped.get(title)?.map(lineOf));
      return lines.size > 0 ? [[`## ${title}`, ...lines].join('\n')] : [];
    })
    .join('\n\n');
}

function groupOf(name: string): string {
  return GROUPS.find(([, families]) => splitWords(families).includes(familyOf(name)))?.[0] ?? OTHER_GROUP;
}

/** The tools, and families of tools, that a call of tools.describe asks for. */
export function namesOf(args: UnknownRecord): string[] {
  const asked = args.names ?? args.name ?? args.tools ?? args.tool;
  const items = typeof asked === 'string' ? asked.split(/[\s,]+/) : asked;
  const names = Array.isArray(items)
    ? items
        .map((item) =>
          str(item)
            .trim()
            .replace(/\.\*?$/, ''),
        )
        .filter(Boolean)
    : [];
  return [...new Set(names)].slice(0, MAX_DESCRIBED);
}

/** Those of `names` whose details the model should be sent now. */
export function toDescribe(
  names: Iterable<string>,
  described: ReadonlySet<string>,
  isIndexed: (name: string) => boolean,
): string[] {
  return [...new Set(names)]
    .filter((name) => !described.has(name) && isIndexed(name))
    .slice(0, MAX_DESCRIBED);
}

const DETAILS_HEADING = 'TOOL DETAILS, for the tools this part of the job uses:';

export function detailsNote(entries: readonly string[]): string {
  if (entries.length === 0) return '';
  return [DETAILS_HEADING, ...entries].join('\n');
}

/** A turn without the details that end it. */
export function withoutDetails(turn: string): string {
  const start = turn.lastIndexOf(DETAILS_HEADING);
  return start < 0 ? turn : turn.slice(0, start).trimEnd();
}
