// Ranks notes against a query. A note never changes in place, so its terms are kept for as long as it lives.
import { roundTo, sum } from '../../../shared/basics/numbers.ts';
import { joinedForms } from '../../../shared/language/arabic.ts';
import { type Search, searchFor, searchForm } from '../../../shared/language/search.ts';
import type { Note, NoteHit } from '../../../shared/notes/note.ts';
import { pieceAround } from '../../../shared/text/cut.ts';
import { plainWords } from '../../../shared/text/letters.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { tokenise } from '../../agent/memory/text/measures.ts';
import { pacer } from '../../core/process/pacer.ts';

const TITLE_WEIGHT = 4;
/** Also for what the note is linked to. */
const TAG_WEIGHT = 3;
const BODY_WEIGHT = 1;
/** "meet" finds "meeting", for less. */
const PREFIX_DISCOUNT = 0.4;
const SNIPPET_CHARS = 140;
const MAX_HITS = 50;

/** A note's terms by what they weigh, each list as " term term ". Long lists of small things would fill the memory. */
type Terms = readonly { weight: number; list: string }[];

const termsOf = new WeakMap<Note, Terms>();

const listed = (words: string) => ['', ...tokenise(words), ''].join(' ');

function keptTerms(note: Note): Terms {
  const known = termsOf.get(note);
  if (known) return known;
  const { title, tags, text, links } = note;
  const terms = [
    { weight: TITLE_WEIGHT, list: listed(title) },
    { weight: TAG_WEIGHT, list: listed([...tags, ...links.map(({ label }) => label ?? '')].join(' ')) },
    { weight: BODY_WEIGHT, list: listed(text) },
  ].filter(({ list }) => list.trim());
  termsOf.set(note, terms);
  return terms;
}

function weightOf(terms: Terms, term: string): number {
  const beginning = ` ${term}`;
  let total = 0;
  for (const { weight, list } of terms) {
    for (let at = list.indexOf(beginning); at >= 0; at = list.indexOf(beginning, at + 1))
      total += list[at + beginning.length] === ' ' ? weight : PREFIX_DISCOUNT * weight;
  }
  return total;
}

/** A note that holds only some of the terms counts much less. */
function scoreOf(note: Note, terms: readonly string[]): number {
  const held = keptTerms(note);
  let score = 0;
  let matched = 0;
  for (const term of terms) {
    const weight = sum(joinedForms(term).map((form) => weightOf(held, form)));
    if (weight <= 0) continue;
    score += 1 + Math.log(1 + weight);
    matched++;
  }
  return roundTo(score * (matched / terms.length) ** 2, 4);
}

/** The text around the first hit. */
export function snippetFor(text: string, wanted: Search): string {
  const line = collapseSpaces(text);
  return pieceAround(line, wanted.placeIn(line), SNIPPET_CHARS);
}

/** For a query of nothing but small words, such as "to do". */
function phraseScore({ title, text }: Note, phrase: string): number {
  const holds = (words: string) => ` ${plainWords(searchForm(words))} `.includes(` ${phrase} `);
  return holds(title) ? TITLE_WEIGHT : holds(text) ? BODY_WEIGHT : 0;
}

/** Best first; equally good ones by their last change. Thousands of notes are read a few at a time. */
export async function searchNotes(
  notes: readonly Note[],
  query: string,
  limit = MAX_HITS,
): Promise<NoteHit[]> {
  const phrase = plainWords(searchForm(query));
  if (!phrase) return [];
  const content = tokenise(query);
  const wanted = searchFor(content.length > 0 ? content.join(' ') : phrase);
  const matchesBy = async (scoreFor: (note: Note) => number) => {
    const matches: { note: Note; score: number }[] = [];
    const pace = pacer();
    for (const note of notes) {
      const score = scoreFor(note);
      if (score > 0) matches.push({ note, score });
      await pace();
    }
    return matches;
  };
  let matches = await matchesBy((note) =>
    content.length > 0 ? scoreOf(note, content) : phraseScore(note, phrase),
  );
  // "Wi-Fi" is two terms, and "wifi" one.
  if (matches.length === 0 && content.length > 0)
    matches = await matchesBy(({ title, text }) =>
      wanted.isIn(searchForm(`${title} ${text}`)) ? BODY_WEIGHT : 0,
    );
  return matches
    .toSorted((first, second) => second.score - first.score || second.note.updatedAt - first.note.updatedAt)
    .slice(0, limit)
    .map((hit) => ({ ...hit, snippet: snippetFor(hit.note.text, wanted) }));
}
