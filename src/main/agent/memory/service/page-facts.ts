// The flat list of facts that the pages show, and what a page does to it. In incognito the list stays as it is.
import type { MemoryFactView } from '../../../../shared/memory/fact-view.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { clearTombstone, takeTombstone, tombstoneFact, tombstones } from '../facts/agent-facts.ts';
import { memoryDir } from '../folder.ts';
import { SHARED_ID } from '../lives/ventures.ts';
import { editMemory } from '../sections/edit.ts';
import { learnedSource, listAllFacts } from '../sections/overview.ts';
import { removeFact } from '../sections/save.ts';
import { lifeContexts, moveSectionToLife } from './lives.ts';
import { saveMemory } from './save.ts';

const log = logger('memory');

/** Newest first. Never throws. */
export function memoryFacts(): MemoryFactView[] {
  try {
    const lives = lifeContexts().filter(({ id }) => id !== SHARED_ID);
    const lifeOf = new Map(lives.flatMap(({ id, sections }) => sections.map((section) => [section.id, id])));
    return listAllFacts(memoryDir()).map(({ id, text, category, title, at, section, sources }) => {
      const life = lifeOf.get(section);
      return {
        id,
        text,
        tags: [category, title],
        createdAt: at,
        updatedAt: at,
        hits: 0,
        section,
        ...(life !== undefined && { life }),
        ...(learnedSource(sources) && { source: 'learned' }),
      };
    });
  } catch (error) {
    log.error('could not list the memory:', error);
    return [];
  }
}

const NOT_KEPT = 'That was not remembered. Passwords, keys and payment details are never written down.';

/** Throws for what is never kept. */
export function addMemoryFact(text: string): MemoryFactView[] {
  const fact = text.trim();
  if (fact && !isIncognito()) {
    const [result] = saveMemory([{ text: fact, source: 'typed', sensitiveOk: true }]);
    if (result?.action === 'refused') throw new Error(NOT_KEPT);
    clearTombstone(fact);
  }
  return memoryFacts();
}

/** Throws for what is never kept. */
export function correctMemoryFact(id: string, text: string): MemoryFactView[] {
  const fact = isIncognito() ? undefined : listAllFacts(memoryDir()).find((listed) => listed.id === id);
  if (fact && text.trim()) {
    const { refused } = editMemory(memoryDir(), [{ op: 'edit', fact: fact.text, text }], { source: 'typed' });
    if (refused.length > 0) throw new Error(NOT_KEPT);
  }
  return memoryFacts();
}

/** Files a section, with all its facts, under a life. */
export function moveMemorySection(section: string, life: string): MemoryFactView[] {
  if (section && !isIncognito()) moveSectionToLife(section, life);
  return memoryFacts();
}

/** Leaves what it takes to bring the fact back, which also keeps it from being learned again. */
export function forgetMemoryFact(id: string): MemoryFactView[] {
  const fact = isIncognito() ? undefined : listAllFacts(memoryDir()).find((listed) => listed.id === id);
  if (fact) {
    removeFact(memoryDir(), fact.text);
    const sources = fact.sources.map((source) => `source:${source}`);
    tombstoneFact(fact.text, id, [`category:${fact.category}`, `about:${fact.title}`, ...sources]);
  }
  return memoryFacts();
}

export function restoreMemoryFact(id: string): MemoryFactView[] {
  const forgotten = isIncognito() ? undefined : tombstones().find((tombstone) => tombstone.id === id);
  if (forgotten) {
    const tagged = (prefix: string) =>
      forgotten.tags.find((tag) => tag.startsWith(prefix))?.slice(prefix.length) ?? '';
    const [result] = saveMemory([
      {
        text: forgotten.text,
        source: tagged('source:') || 'undo',
        category: tagged('category:'),
        about: tagged('about:'),
        sensitiveOk: true,
      },
    ]);
    // Until it is back, the tombstone is all that is left of it.
    if (result?.action !== 'refused') takeTombstone(id);
  }
  return memoryFacts();
}
