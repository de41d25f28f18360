// The words under which people and assistants list what they know, and the group that each stands for.
import type { MemoryGroup } from '../../../../shared/memory/items.ts';

type GroupWords = readonly (readonly [words: string, MemoryGroup])[];

const KEYS: GroupWords = [
  ['work, role, about', 'you'],
  ['projects, project', 'projects'],
  ['people, contacts', 'people'],
  ['tools, sites, accounts, apps', 'sites'],
  ['style, preferences, rules', 'preferences'],
  ['routines, habits', 'routines'],
  ['vocabulary, words, terms, jargon', 'vocabulary'],
];

const HEADINGS: GroupWords = [
  ['bio, biography, about me, about the client, background, summary, overview, who, work', 'you'],
  ['client, clients, team, key contacts, stakeholders', 'people'],
  ['brief, deliverables', 'projects'],
  ["tone, tone of voice, voice, guidelines, do not, do nots, don'ts, avoid", 'preferences'],
  ['glossary, terminology, abbreviations, acronyms', 'vocabulary'],
  ['schedule, cadence, process', 'routines'],
  ['links, urls, platforms, channels', 'sites'],
];

function byWord(lists: GroupWords): ReadonlyMap<string, MemoryGroup> {
  return new Map(lists.flatMap(([words, group]) => words.split(', ').map((word) => [word, group] as const)));
}

/** Keys of a JSON answer. */
export const KEY_TO_GROUP = byWord(KEYS);
export const PROSE_HEADINGS = byWord([...KEYS, ...HEADINGS]);
