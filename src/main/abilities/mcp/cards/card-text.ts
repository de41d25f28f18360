// Writes a connector card: what a server is for, which of its tools read and which change things, and when the
// person's own browser serves better.
import { shortenText } from '../../../../shared/text/cut.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { PROMPT_TOOL, RESOURCE_TOOL } from '../servers/offers.ts';
import type { OfferedTool, ServerOffer } from './server-offer.ts';

export const CARD_MAX_CHARS = 1400;

const MAX_GIST = 220;
const MAX_NOUN = 30;

const verb = (words: string) => new RegExp(`^${anyPhrase(splitWords(words))}(?:[_-]|$)`, 'i');

const READ_VERB = verb(`
  get list search find read fetch query lookup look_up retrieve view show describe count download export check browse
  resolve`);
const CHANGE_VERB = verb(`
  create add post send update edit set delete remove archive move upload publish reply comment assign close merge
  cancel invite write insert patch put run execute trigger start stop deploy`);

export interface ConnectorCard {
  slug: string;
  name: string;
  /** Changes when the server offers something else. */
  fingerprint: string;
  exploredAt: number;
  docsFrom: string | null;
  counts: { tools: number; resources: number; prompts: number };
  text: string;
}

export interface Docs {
  text: string;
  from: string | null;
}

/** The first sentence, when it fits in the limit; otherwise as much of the text as does. */
export function oneLine(text: string, limit: number): string {
  const line = collapseSpaces(text);
  const sentence = /^.{20,}?[.!?](?= |$)/.exec(line)?.[0] ?? line;
  const chosen = sentence.length <= limit ? sentence : line;
  return shortenText(chosen, limit);
}

export function toolKind({
  name,
  readOnly,
  destructive,
}: Pick<OfferedTool, 'name' | 'readOnly' | 'destructive'>): 'read' | 'change' | 'other' {
  if (readOnly) return 'read';
  if (destructive) return 'change';
  if (READ_VERB.test(name)) return 'read';
  return CHANGE_VERB.test(name) ? 'change' : 'other';
}

/** What a tool works on: "issue" for get_issue. */
export function toolNoun(name: string): string {
  const words = name
    .replace(/([a-z\d])([A-Z])/g, '$1_$2')
    .toLowerCase()
    .split(/[\s_.-]+/)
    .filter(Boolean);
  const [first = ''] = words;
  const beginsWithVerb = words.length > 1 && (READ_VERB.test(first) || CHANGE_VERB.test(first));
  return words.slice(beginsWithVerb ? 1 : 0).join(' ');
}

/** The first `max` items, and how many more there are. */
function listed(items: readonly string[], max: number): string {
  const more = items.length - max;
  return items.slice(0, max).join(', ') + (more > 0 ? ` and ${more} more` : '');
}

function useFor(nouns: readonly string[], reads: boolean, changes: boolean): string {
  const purpose = !changes
    ? 'find and read them'
    : reads
      ? 'find and read them, and make changes'
      : 'make changes';
  return `Use it for ${listed(nouns, 8)} — ${purpose}.`;
}

/** One line for its resources or prompts, which says how to get one unless the server has a tool of its own for that. */
function holdings(begin: string, noun: string, how: string, names: readonly string[]): string {
  return `${begin} ${names.length} ${noun}${names.length === 1 ? '' : 's'}${how}: ${listed(names, 6)}.`;
}

export function buildCard(offer: ServerOffer, docs: Docs, now: number): ConnectorCard {
  const { slug, name, site, tools, resources, prompts } = offer;
  const prefix = `mcp.${slug}.`;
  const kinds = Object.groupBy(tools, toolKind);
  const named = (kind: 'read' | 'change' | 'other') => (kinds[kind] ?? []).map((tool) => prefix + tool.name);
  const [read, change, other] = [named('read'), named('change'), named('other')];
  const nouns = [...new Set(tools.map((tool) => toolNoun(tool.name)))].filter(
    (noun) => noun && noun.length <= MAX_NOUN,
  );
  const gist =
    [offer.instructions, offer.description, docs.text]
      .map((source) => oneLine(source ?? '', MAX_GIST))
      .find(Boolean) ?? `the tools ${name} offers`;
  const where = site ? ` (${site.replace(/^https:\/\//, '').replace(/\/$/, '')})` : '';
  const calls = [
    read.length > 0 && `to read: ${listed(read, 8)}`,
    change.length > 0 && `to change: ${listed(change, 8)}`,
    other.length > 0 && `other: ${listed(other, 6)}`,
  ].filter(Boolean);
  const hasOwn = (tool: string) => tools.some((offered) => offered.name === tool);
  const readOne = hasOwn(RESOURCE_TOOL) ? '' : ` (read one with ${prefix}${RESOURCE_TOOL} {uri})`;
  const useOne = hasOwn(PROMPT_TOOL) ? '' : ` (use one with ${prefix}${PROMPT_TOOL} {name})`;

  const lines = [
    `[${name} card] This is ${name}${where}: ${gist.replace(/\.$/, '')}.`,
    nouns.length > 0 && useFor(nouns, read.length > 0, change.length > 0),
    calls.length > 0 && `What to call — ${calls.join('; ')}.`,
    resources.length > 0 &&
      holdings(
        'It also holds',
        'resource',
        readOne,
        resources.map((resource) => resource.name || resource.uri),
      ),
    prompts.length > 0 &&
      holdings(
        'And',
        'ready-made prompt',
        useOne,
        prompts.map((prompt) => prompt.name),
      ),
    `Use Chrome instead when the job needs something no call above covers (a setting, a screen, what the person sees), when ${name} needs signing in again, or when the same call fails twice: open ${site ?? `${name}'s website`} in the person's browser with the page.* and tabs.* tools.`,
    'Mix them: find and read with the calls first (exact and cheap), then use Chrome only to show or check the result; never redo in Chrome a change a call already made.',
    docs.text && `From its docs: ${docs.text}`,
  ];
  return {
    slug,
    name,
    fingerprint: fingerprintOf(offer),
    exploredAt: now,
    docsFrom: docs.text ? docs.from : null,
    counts: { tools: tools.length, resources: resources.length, prompts: prompts.length },
    text: shortenText(lines.filter(Boolean).join('\n'), CARD_MAX_CHARS),
  };
}

/** The same for as long as the server offers the same. Descriptions take no part. */
export function fingerprintOf({ tools, resources, prompts, instructions }: ServerOffer): string {
  const entries = [
    ...tools.map((tool) => `t:${tool.name}`),
    ...resources.map((resource) => `r:${resource.uri}`),
    ...prompts.map((prompt) => `p:${prompt.name}`),
    `i:${(instructions ?? '').slice(0, 400)}`,
  ];
  return sha256Hex(entries.toSorted().join('\n')).slice(0, 16);
}
