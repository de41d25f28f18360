// A short list of sentences about the user beside the memory proper. Its main use today are tombstones: what the
// user had forgotten stays here, so that the agent does not learn it again.
import { randomUUID } from 'node:crypto';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { AgentFact } from '../../store/agent-file.ts';
import { listFacts, writeFacts } from '../../store/facts.ts';
import { overlap } from '../text/measures.ts';
import {
  estimateTokens,
  isSameSubject,
  RECALL_EVERYTHING_UNDER_TOKENS,
  subjectWords,
  tokenise,
} from './policy.ts';

const LEARNED = 'learned';
const MIN_SCORE = 0.15;
const DEFAULT_RECALLED = 8;
const RECENCY = { weight: 0.08, halfAfterDays: 180 };
const USE = { weight: 0.05, enough: 10 };

const nowText = () => new Date().toISOString();

/** The first fact with this very text or, when it has words, on its subject. */
function findSame(facts: readonly AgentFact[], text: string): AgentFact | undefined {
  const words = subjectWords(text);
  return facts.find((fact) => fact.text === text || isSameSubject(words, [subjectWords(fact.text)]));
}

function newFact(text: string, tags: string[]): AgentFact {
  const now = nowText();
  return { id: randomUUID(), text, tags, createdAt: now, updatedAt: now, hits: 0 };
}

function scoreFact(fact: AgentFact, queryWords: ReadonlySet<string>, now: number): number {
  const words = new Set([...tokenise(fact.text), ...fact.tags.map((tag) => tag.toLowerCase())]);
  const shared = overlap(words, queryWords);
  if (shared === 0) return 0;
  const days = Math.max(0, (now - Date.parse(fact.updatedAt || fact.createdAt)) / DAY_MS);
  const recency = 1 / (1 + days / RECENCY.halfAfterDays);
  return shared + RECENCY.weight * recency + USE.weight * (clamp(fact.hits, 0, USE.enough) / USE.enough);
}

/**
 * A short list is recalled whole, in an order that no query changes, so that the model's prompt cache keeps hitting.
 * @public Nothing calls it yet
 */
export function recallFacts(query: string, limit = DEFAULT_RECALLED): AgentFact[] {
  const live = listFacts().filter(({ forgotten }) => !forgotten);
  if (live.length > 0 && estimateTokens(live) <= RECALL_EVERYTHING_UNDER_TOKENS)
    return live.toSorted((first, second) => (first.id < second.id ? -1 : 1));
  const words = subjectWords(query);
  const now = Date.now();
  return live
    .map((fact) => ({ fact, score: scoreFact(fact, words, now) }))
    .filter(({ score }) => score > MIN_SCORE)
    .toSorted((first, second) => second.score - first.score)
    .slice(0, limit)
    .map(({ fact }) => fact);
}

/** @public Nothing calls it yet */
export function markRecalled(recalled: readonly AgentFact[]): void {
  if (recalled.length === 0) return;
  const ids = new Set(recalled.map(({ id }) => id));
  writeFacts(listFacts().map((fact) => (ids.has(fact.id) ? { ...fact, hits: fact.hits + 1 } : fact)));
}

/** @public Nothing calls it yet */
export function memoryBlock(facts: readonly AgentFact[]): string {
  if (facts.length === 0) return '';
  return ['\n\nWhat you already know about this user:', ...facts.map(({ text }) => `- ${text}`)].join('\n');
}

function remember(text: string, tags: readonly string[], source?: string): AgentFact {
  const facts = listFacts();
  const line = collapseSpaces(text);
  const words = subjectWords(line);
  const known = facts.find((fact) => isSameSubject(words, [subjectWords(fact.text)]));
  const written: AgentFact = known
    ? {
        ...known,
        text: line,
        tags: [...new Set([...known.tags, ...tags])],
        updatedAt: nowText(),
        hits: known.hits + 1,
      }
    : newFact(line, [...tags]);
  delete written.forgotten;
  if (source) written.source = source;
  writeFacts(known ? facts.map((fact) => (fact === known ? written : fact)) : [...facts, written]);
  return written;
}

/**
 * Also brings back a subject that had been forgotten.
 * @public Nothing calls it yet
 */
export function rememberFact(text: string, tags: readonly string[] = []): AgentFact {
  return remember(text, tags);
}

/** @public Nothing calls it yet */
export function saveLearned(texts: readonly string[]): AgentFact[] {
  return texts.map((text) => remember(text, [LEARNED], LEARNED));
}

/**
 * What was learned leaves a tombstone; what the user said is simply deleted.
 * @public Nothing calls it yet
 */
export function forgetFact(id: string): AgentFact[] {
  const facts = listFacts();
  const known = facts.find((fact) => fact.id === id);
  if (!known) return facts;
  if (known.source !== LEARNED) return writeFacts(facts.filter((fact) => fact !== known));
  const tombstone: AgentFact = { ...known, forgotten: true, updatedAt: nowText() };
  return writeFacts(facts.map((fact) => (fact === known ? tombstone : fact)));
}

/** @public Nothing calls it yet */
export function restoreFact(id: string): AgentFact[] {
  return writeFacts(
    listFacts().map((fact) => {
      if (fact.id !== id || !fact.forgotten) return fact;
      const { forgotten: _, ...live } = fact;
      return { ...live, updatedAt: nowText() };
    }),
  );
}

/** Keeps what the user had forgotten from being learned again. */
export function tombstoneFact(text: string, id?: string, tags: readonly string[] = []): AgentFact {
  const facts = listFacts();
  const line = collapseSpaces(text);
  const known = findSame(facts, line);
  const fresh = newFact(line, []);
  const tombstone: AgentFact = {
    ...(known ?? fresh),
    id: id ?? known?.id ?? fresh.id,
    text: line,
    tags: [...tags],
    updatedAt: fresh.updatedAt,
    source: LEARNED,
    forgotten: true,
  };
  writeFacts([...facts.filter((fact) => fact !== known), tombstone]);
  return tombstone;
}

/** Takes a tombstone out of the list, for bringing back what it stands for. */
export function takeTombstone(id: string): AgentFact | null {
  const facts = listFacts();
  const tombstone = facts.find((fact) => fact.id === id && fact.forgotten);
  if (!tombstone) return null;
  writeFacts(facts.filter((fact) => fact !== tombstone));
  return tombstone;
}

/** The user has told the agent again what it had forgotten. */
export function clearTombstone(text: string): void {
  const facts = listFacts();
  const words = subjectWords(text);
  const kept = facts.filter((fact) => !fact.forgotten || !isSameSubject(words, [subjectWords(fact.text)]));
  if (kept.length < facts.length) writeFacts(kept);
}

export function tombstones(): AgentFact[] {
  return listFacts().filter(({ forgotten }) => forgotten);
}
