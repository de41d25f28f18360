// The model cannot be given every tool in full. It gets one line for each, and the details of a few at a time.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { promptPlaceholder } from '../../../core/routes/server-prompts.ts';
import { str } from '../arguments.ts';
import type { ToolSpec } from '../tool.ts';

type Described = Pick<ToolSpec, 'name' | 'args' | 'summary'>;

/** Described in full in every index. */
export const CORE_TOOLS: readonly string[] = [
  'page.read',
  'page.state',
  'page.click',
  'page.type',
  'keys.press',
  'screen.capture',
  'tools.describe',
];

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

export function renderIndex(specs: readonly Described[], core = CORE_TOOLS): string {
  const grouped = Map.groupBy(
    specs.filter((spec) => !core.includes(spec.name)),
    (spec) => groupOf(spec.name),
  );
  const sections = [...GROUPS.map(([title]) => title), OTHER_GROUP].flatMap((title) => {
    const lines = grouped
      .get(title)
      ?.map(({ name, args }) => `${name} ${argNames(args)} — ${lineSentinel(name)}`);
    return lines ? [`## ${title}`, ...lines, ''] : [];
  });
  const inFull = core.flatMap((name) => specs.filter((spec) => spec.name === name).map(fullEntry));
  return [...sections, '## Described in full', ...inFull].join('\n');
}

function groupOf(name: string): string {
  const [family = ''] = name.split('.');
  return GROUPS.find(([, families]) => splitWords(families).includes(family))?.[0] ?? OTHER_GROUP;
}

/** The tools that a call of tools.describe asks for. */
export function namesOf(args: UnknownRecord): string[] {
  const asked = args.names ?? args.name ?? args.tools ?? args.tool;
  const items = typeof asked === 'string' ? asked.split(/[\s,]+/) : asked;
  const names = Array.isArray(items) ? items.map((item) => str(item).trim()).filter(Boolean) : [];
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

export function detailsNote(entries: readonly string[]): string {
  if (entries.length === 0) return '';
  return ['TOOL DETAILS, for the tools this part of the job uses:', ...entries].join('\n');
}
