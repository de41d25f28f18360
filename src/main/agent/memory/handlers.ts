// Bridge handlers of the agent's memory and of the review items.
import { asRecord, asString, asStrings, isOneOf, toText } from '../../../shared/basics/records.ts';
import { isMemoryGroup, type MemoryItemPatch } from '../../../shared/memory/items.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { handle } from '../../core/bridge/handle.ts';
import { readOnlyInIncognito } from '../../core/store/incognito.ts';
import { exportJson, exportMarkdown } from './items/export.ts';
import {
  confirmItems,
  deleteAllMemory,
  deleteItem,
  itemsByGroup,
  listImports,
  listItems,
  pendingItems,
  rejectItems,
  resolveReview,
  searchItems,
  updateItem,
} from './items/store.ts';
import { MEMORY_READ_ONLY } from './read-only.ts';
import { lifeViews } from './service/lives.ts';
import {
  addMemoryFact,
  correctMemoryFact,
  forgetMemoryFact,
  memoryFacts,
  moveMemorySection,
  restoreMemoryFact,
} from './service/page-facts.ts';

const MAX_NAME_CHARS = 120;

const nameOf = (value: unknown) => cutText(asString(value), MAX_NAME_CHARS);

/** Absent means every import; anything that is no text means none. */
const importIdOf = (value: unknown) => (value == null ? null : asString(value));

/** Only what a page may change, where it has the right type. */
function patchOf(value: unknown): MemoryItemPatch {
  const { text, group, tags } = asRecord(value);
  return {
    ...(typeof text === 'string' && { text }),
    ...(isMemoryGroup(group) && { group }),
    ...(Array.isArray(tags) && { tags: asStrings(tags) }),
  };
}

function change<Args extends unknown[], Result>(work: (...args: Args) => Result) {
  return readOnlyInIncognito(MEMORY_READ_ONLY, work);
}

function registerFactHandlers(): void {
  handle('agent:memory', memoryFacts);
  handle(
    'agent:memory-add',
    change((text: unknown) => addMemoryFact(asString(text))),
  );
  handle(
    'agent:memory-correct',
    change((id: unknown, text: unknown) => correctMemoryFact(toText(id), asString(text))),
  );
  handle(
    'agent:memory-forget',
    change((id: unknown) => forgetMemoryFact(toText(id))),
  );
  handle(
    'agent:memory-restore',
    change((id: unknown) => restoreMemoryFact(toText(id))),
  );
  handle('agent:memory-lives', lifeViews);
  handle(
    'agent:memory-move',
    change((section: unknown, life: unknown) => moveMemorySection(nameOf(section), nameOf(life))),
  );
}

function registerItemHandlers(): void {
  handle('memory:list', listItems);
  handle('memory:by-group', (status: unknown) =>
    itemsByGroup(isOneOf(status, ['pending', 'rejected']) ? status : 'confirmed'),
  );
  handle('memory:pending', (importId: unknown) => pendingItems(importIdOf(importId)));
  handle('memory:search', (query: unknown) => searchItems(asString(query)));
  handle(
    'memory:update',
    change((id: unknown, patch: unknown) => updateItem(toText(id), patchOf(patch))),
  );
  handle(
    'memory:delete',
    change((id: unknown) => deleteItem(toText(id))),
  );
  handle(
    'memory:delete-all',
    change(() => {
      deleteAllMemory();
      return listItems();
    }),
  );
  handle(
    'memory:resolve-review',
    change((importId: unknown, kept: unknown) => resolveReview(importIdOf(importId), asStrings(kept))),
  );
  handle(
    'memory:decide',
    change((id: unknown, keep: unknown) => {
      if (typeof keep === 'boolean') (keep ? confirmItems : rejectItems)([toText(id)]);
      return pendingItems();
    }),
  );
  handle('memory:imports', listImports);
  handle('memory:export', (format: unknown) => (format === 'markdown' ? exportMarkdown() : exportJson()));
}

export function registerMemoryHandlers(): void {
  registerFactHandlers();
  registerItemHandlers();
}
