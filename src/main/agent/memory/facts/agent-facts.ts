// A short list of sentences about the user beside the memory proper. Its main use today are tombstones: what the
// user had forgotten stays here, so that the agent does not learn it again.
import { randomUUID } from 'node:crypto';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { AgentFact } from '../../store/agent-file.ts';
import { listFacts, writeFacts } from '../../store/facts.ts';
import { isSameSubject, subjectWords } from './policy.ts';

const LEARNED = 'learned';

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
