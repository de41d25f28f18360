// Finds the facts in an assistant's answer, by its headings, bullets and bold subjects.
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { SAME_FACT } from '../../../agent/memory/items/follow-facts.ts';
import type { MemoryFactInput } from '../../../agent/memory/sections/save.ts';
import { overlap, wordSet } from '../../../agent/memory/text/measures.ts';

const HEADING_TO_CATEGORY = new Map<string, MemoryCategory>(
  Object.entries({
    profile: 'profile',
    'about me': 'profile',
    about: 'profile',
    me: 'profile',
    work: 'business',
    'my work': 'business',
    business: 'business',
    company: 'business',
    people: 'people',
    'my people': 'people',
    contacts: 'people',
    projects: 'projects',
    'my projects': 'projects',
    tools: 'tools',
    'my tools': 'tools',
    'tools and accounts': 'tools',
    preferences: 'preferences',
    'my preferences': 'preferences',
    personal: 'personal',
    'personal life': 'personal',
  }),
);

const HEADING = /^(#{1,6})\s+(.*?)[\s#]*$/;
const BULLET = /^(?:[-*•]|\d+[.)])\s+(.+)$/;
const BOLD_SUBJECT = /^\*\*([^*]{1,60})\*\*\s*[:—–-]?\s*(.*)$/;
const NOTHING = /^(?:nothing|none|n\/a|no information|nothing known|i don['’]?t know)\.?$/i;

function saysNothing(text: string): boolean {
  const colon = text.indexOf(':');
  return NOTHING.test(text) || (colon > 0 && NOTHING.test(text.slice(colon + 1).trimStart()));
}

function factOf(bullet: string, subject: string): { text: string; about: string } {
  const [, bold, rest = ''] = BOLD_SUBJECT.exec(bullet) ?? [];
  const about = bold?.trim().replace(/:$/, '');
  if (!about) return { text: bullet, about: subject };
  return { text: rest ? `${about}: ${rest}` : about, about };
}

export function parseExport(markdown: string, provenance: string): MemoryFactInput[] {
  const facts: MemoryFactInput[] = [];
  let category: MemoryCategory | undefined;
  let subject = '';
  for (const line of markdown.split('\n').map((raw) => raw.trim())) {
    const [, level, heading = ''] = HEADING.exec(line) ?? [];
    if (level) {
      const title = heading.replaceAll('**', '').trim().replace(/:$/, '').trim();
      const named = HEADING_TO_CATEGORY.get(title.toLowerCase());
      // A deeper heading names what the bullets below it are about.
      subject = named || level.length <= 2 ? '' : title;
      if (named || level.length <= 2) category = named;
      continue;
    }
    const bullet = BULLET.exec(line)?.[1];
    if (bullet === undefined) continue;
    const { text, about } = factOf(bullet, subject);
    if (saysNothing(text)) continue;
    facts.push({
      text,
      source: provenance,
      ...(category && { category }),
      ...(about && { about }),
      sensitiveOk: false,
    });
  }
  return facts;
}

/** What two facts are compared by. */
interface Gist {
  text: string;
  about: string;
  /** Without those of the subject. */
  words: ReadonlySet<string>;
}

function gistOf({ text, about = '' }: MemoryFactInput): Gist {
  return {
    text: plainWords(text),
    about: plainWords(about),
    words: wordSet(text).difference(wordSet(about)),
  };
}

function sameGist(one: Gist, other: Gist): boolean {
  if (one.text === other.text) return true;
  if (one.about !== other.about || one.words.intersection(other.words).size < 2) return false;
  return overlap(one.words, other.words) >= SAME_FACT;
}

/** The facts of one import, each of them once. */
export class FreshFacts {
  readonly #known: Gist[] = [];

  /** Takes those that say something new, and gives them back. */
  take(candidates: readonly MemoryFactInput[]): MemoryFactInput[] {
    return candidates.filter((candidate) => {
      const gist = gistOf(candidate);
      if (this.#known.some((known) => sameGist(known, gist))) return false;
      this.#known.push(gist);
      return true;
    });
  }
}
