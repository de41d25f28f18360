// Channels of the personal memory, the writing style and the persona.
import type { ImportProgress, PastePreview } from '../../memory/import-progress.ts';
import type {
  Assistant,
  FactInsertResult,
  ImportRecord,
  MemoryGroup,
  MemoryItem,
  MemoryItemPatch,
  MemoryStatus,
} from '../../memory/items.ts';
import type { AssistantImportResult } from '../../memory/assistant-import.ts';
import type { WritingVoiceStatus } from '../../style/interview.ts';
import type { PersonaStatus, PersonaTrait, PersonaValue } from '../../style/persona.ts';
import { call, ifNullish, subscription } from '../member.ts';

export const memory = {
  list: call('memory:list').typed<[], MemoryItem[]>(),
  byGroup: call('memory:by-group', ifNullish('status', 'confirmed')).typed<
    [status: MemoryStatus],
    Record<MemoryGroup, MemoryItem[]>
  >(),
  pending: call('memory:pending', 'importId').typed<[importId?: string | null], MemoryItem[]>(),
  search: call('memory:search', 'query').typed<[query: string], MemoryItem[]>(),
  update: call('memory:update', 'itemId', 'patch').typed<
    [id: string, patch: MemoryItemPatch],
    MemoryItem[]
  >(),
  forget: call('memory:delete', 'itemId').typed<[id: string], MemoryItem[]>(),
  /** Keeps what waits for the user, or forgets it. Gives what is still waiting. */
  decide: call('memory:decide', 'itemId', 'keep').typed<[id: string, keep: boolean], MemoryItem[]>(),
  resolveReview: call('memory:resolve-review', 'reviewId', 'decisions').typed<
    [importId: string | null, keptIds: string[]],
    { kept: number; rejected: number }
  >(),
  imports: call('memory:imports').typed<[], ImportRecord[]>(),
  export: call('memory:export', 'format').typed<[format: 'markdown' | 'json'], string>(),
  deleteAll: call('memory:delete-all').typed<[], MemoryItem[]>(),
  addFact: call('memory:add-fact', 'text').typed<[text: string], FactInsertResult>(),
  parseText: call('memory:parse-text', 'pastedText').typed<[text: string], PastePreview>(),
  importStart: call('memory:import-start', 'source').typed<[source: Assistant], ImportRecord>(),
  importPaste: call('memory:import-paste', 'source', 'pastedText').typed<
    [source: Assistant | null, text: string],
    ImportRecord
  >(),
  /** Without a path, the user picks the file. Null when they pick none. */
  importFile: call('memory:import-file', 'source', 'filePath').typed<
    [source?: Assistant | null, path?: string],
    ImportRecord | null
  >(),
  importState: call('memory:import-state').typed<[], ImportProgress | null>(),
  importCancel: call('memory:import-cancel').typed<[], null>(),
  onImportProgress: subscription('memory:import-progress').typed<[progress: ImportProgress]>(),
  importFromAssistants: call('memory:import').typed<[], AssistantImportResult>(),
};

export const writingVoice = {
  status: call('voice-style:status').typed<[], WritingVoiceStatus>(),
  answer: call('voice-style:answer', 'questionId', 'answer').typed<
    [questionId: string, answer: string],
    WritingVoiceStatus
  >(),
  forget: call('voice-style:forget').typed<[], WritingVoiceStatus>(),
};

export const persona = {
  status: call('persona:status').typed<[], PersonaStatus>(),
  /** Null goes back to what was learned. */
  set: call('persona:set', 'traitId', 'value').typed<
    [trait: PersonaTrait, value: PersonaValue | null],
    PersonaStatus
  >(),
  reset: call('persona:reset').typed<[], PersonaStatus>(),
};
