// The one way into the memory: refuses what is never written down, finds each fact its place, and writes once.
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import { localDayKey } from '../../../../shared/basics/time.ts';
import { classify } from '../text/classify.ts';
import { tokeniseOnce } from '../text/measures.ts';
import { addsNothing } from './both-hold.ts';
import { allDocs, docOf, writeDocs, type StoredDoc } from './files.ts';
import { MemoryMap, type NewFact } from './locate.ts';
import {
  addSection,
  addSources,
  cleanLine,
  dropEmptySections,
  isMemoryCategory,
  isProvenance,
  MAX_FACT_CHARS,
  MAX_TITLE_CHARS,
  MIN_FACT_CHARS,
  sameText,
  type MemoryFact,
  type MemorySection,
} from './records.ts';
import { guessCategory, leadingWords, subjectOf } from './subjects.ts';

export interface MemoryFactInput {
  text: string;
  /** Where it came from, such as "typed" or "run:42". */
  source: string;
  category?: string;
  /** A person, a business, a domain. */
  about?: string;
  /** The user said it themselves, so it may be about a sensitive subject. */
  sensitiveOk?: boolean;
}

export interface MemorySaveResult {
  action: 'added' | 'updated' | 'unchanged' | 'refused';
  text: string;
  category: MemoryCategory | null;
  title: string | null;
  section: string | null;
  reason?: string;
  /** Of an update: the fact as it stood. */
  before?: MemoryFact;
}

export function refusal(text: string, reason: string): MemorySaveResult {
  return { action: 'refused', text, category: null, title: null, section: null, reason };
}

function objectionTo(text: string, input: MemoryFactInput): string | null {
  const { source, sensitiveOk } = input;
  if (text.length < MIN_FACT_CHARS) return 'there was nothing to remember';
  if (!isProvenance(source)) return `"${source}" is not a source this store knows`;
  // Of the whole line, since a cut could leave half a credential.
  const { drop, dropped, sensitive } = classify(cleanLine(input.text, Infinity));
  if (drop) return `it looks like ${dropped ?? 'a credential'}, and those are never written down`;
  if (sensitive && sensitiveOk !== true)
    return `it is about ${sensitive}, which is only kept when the user says it themselves`;
  return null;
}

/** A fact takes the place of one that it restates, unless that one says more, and keeps its sources. */
function putInto(
  section: MemorySection,
  { text, sources: [source = ''], at }: MemoryFact,
  replaces?: MemoryFact,
): { action: 'added' | 'updated' | 'unchanged'; fact: MemoryFact; before?: MemoryFact } {
  const isFuller = replaces !== undefined && addsNothing(text, replaces.text);
  const same = section.facts.find((fact) => sameText(fact.text, text)) ?? (isFuller ? replaces : undefined);
  if (same?.sources.includes(source)) return { action: 'unchanged', fact: same };
  const fact = same ?? replaces;
  if (!fact) {
    const added = { text, sources: [source], at };
    section.facts.push(added);
    return { action: 'added', fact: added };
  }
  const before = structuredClone(fact);
  // What says the same keeps its wording.
  if (!same) fact.text = text;
  addSources(fact, [source]);
  fact.at = at;
  // What was noted last stands last.
  section.facts = [...section.facts.filter((other) => other !== fact), fact];
  return { action: 'updated', fact, before };
}

/** A new section, named for what the fact is about. */
function openSection(doc: StoredDoc, { text, subject }: NewFact): MemorySection {
  const title = cleanLine(subject || (subjectOf(text) ?? leadingWords(text)), MAX_TITLE_CHARS);
  return addSection(doc, title);
}

/** One result for each input, in order. A refusal changes nothing; a failure to write reaches the caller. */
export function saveFacts(
  dir: string,
  inputs: readonly MemoryFactInput[],
  now = new Date(),
): MemorySaveResult[] {
  const words = tokeniseOnce();
  const docs = allDocs(dir);
  const texts = inputs.map(({ text }) => cleanLine(text, MAX_FACT_CHARS));
  const map = new MemoryMap(docs, texts, words);
  const changed = new Set<StoredDoc>();
  const at = localDayKey(now);

  const results = inputs.map((input, index): MemorySaveResult => {
    const text = texts[index] ?? '';
    const reason = objectionTo(text, input);
    if (reason) return refusal(text, reason);
    const category = isMemoryCategory(input.category) ? input.category : guessCategory(text);
    const wanted = { text, category, subject: cleanLine(input.about ?? '', MAX_TITLE_CHARS) };
    const place = map.locate(wanted);
    const doc = place?.doc ?? docOf(docs, category);
    const section = place?.section ?? openSection(doc, wanted);
    if (!place) map.addSection(doc, section);
    const { action, fact, before } = putInto(section, { text, sources: [input.source], at }, place?.replaces);
    if (action !== 'unchanged') {
      changed.add(doc);
      map.note({ doc, section, replaces: fact });
    }
    const saved = {
      action,
      text: fact.text,
      category: doc.category,
      title: section.title,
      section: section.id,
    };
    return before ? { ...saved, before } : saved;
  });
  if (changed.size > 0) writeDocs(dir, changed, words);
  return results;
}

/** Takes an update back. False when the fact is no longer there. */
export function undoUpdate(dir: string, { text, section, before }: MemorySaveResult): boolean {
  const doc = allDocs(dir).find(({ sections }) => sections.some(({ id }) => id === section));
  const fact = doc?.sections
    .find(({ id }) => id === section)
    ?.facts.find((candidate) => sameText(candidate.text, text));
  if (!doc || !fact || !before) return false;
  Object.assign(fact, before);
  writeDocs(dir, [doc]);
  return true;
}

/** Removes every fact that reads the same. False when there was none. */
export function removeFact(dir: string, text: string): boolean {
  const changed = allDocs(dir).filter((doc) => {
    let found = false;
    for (const section of doc.sections) {
      const kept = section.facts.filter((fact) => !sameText(fact.text, text));
      found ||= kept.length < section.facts.length;
      section.facts = kept;
    }
    return found;
  });
  changed.forEach(dropEmptySections);
  if (changed.length > 0) writeDocs(dir, changed);
  return changed.length > 0;
}
