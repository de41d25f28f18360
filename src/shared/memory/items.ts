// The memory's review items: what was imported, told or learned, for the user to confirm or reject.
import { isOneOf } from '../basics/records.ts';
import type { SensitiveCategory } from './sensitive.ts';

export const MEMORY_GROUPS = [
  'you',
  'projects',
  'people',
  'vocabulary',
  'sites',
  'preferences',
  'phrases',
  'routines',
] as const;

export type MemoryGroup = (typeof MEMORY_GROUPS)[number];

export const GROUP_LABELS: Readonly<Record<MemoryGroup, string>> = {
  you: 'You',
  projects: 'Projects',
  people: 'People',
  vocabulary: 'Your words',
  sites: 'Sites and accounts',
  preferences: 'How you like things',
  phrases: 'Phrase meanings',
  routines: 'Routines',
};

export const SOURCE_LABELS = {
  import_chatgpt: 'From ChatGPT',
  import_claude: 'From Claude',
  import_both: 'From both',
  user_told: 'You told me',
  learned_job: 'Learned from a job',
  learned_meeting: 'Learned in a meeting',
  file_import: 'From a file',
} as const;

export type MemorySource = keyof typeof SOURCE_LABELS;

export const ASSISTANT_LABELS = { chatgpt: 'ChatGPT', claude: 'Claude' } as const;

export type Assistant = keyof typeof ASSISTANT_LABELS;

export type MemoryStatus = 'pending' | 'confirmed' | 'rejected';

export interface MemoryEvidence {
  type: 'told' | 'import' | 'job' | 'meeting';
  /** "typed", an import's id, or what a job or a meeting is known by. */
  ref: string;
}

export interface MemoryItem {
  id: string;
  group: MemoryGroup;
  /** One line. */
  text: string;
  source: MemorySource;
  status: MemoryStatus;
  /** From 0 to 1. */
  confidence: number;
  sensitiveCategory: SensitiveCategory | null;
  createdAt: string;
  updatedAt: string;
  /** When it was first confirmed. */
  confirmedAt: string | null;
  /** Oldest first. */
  evidence: MemoryEvidence[];
  tags: string[];
  /** How often it was used in a prompt. */
  hits: number;
}

/** What a page may change of an item. */
export type MemoryItemPatch = Partial<Pick<MemoryItem, 'text' | 'group' | 'tags'>>;

export interface FactInsertResult {
  items: MemoryItem[];
  /** The new item, or the one that absorbed the fact. */
  added: MemoryItem | null;
  /** Why nothing was stored. */
  blocked: string | null;
  sensitive: SensitiveCategory | null;
  duplicate: boolean;
}

/** One import that ends in review. */
export interface ImportRecord {
  id: string;
  sources: string[];
  method: Partial<Record<string, 'guided' | 'paste' | 'file'>>;
  itemsFound: number;
  itemsKept: number;
  status: 'running' | 'completed' | 'failed' | 'cancelled';
  startedAt: string | null;
  finishedAt: string | null;
  errors: Partial<Record<string, string>>;
}

export function isMemoryGroup(value: unknown): value is MemoryGroup {
  return isOneOf(value, MEMORY_GROUPS);
}

export function isMemorySource(value: unknown): value is MemorySource {
  return typeof value === 'string' && Object.hasOwn(SOURCE_LABELS, value);
}

export function sourceForAssistant(assistant: string): MemorySource {
  return assistant === 'chatgpt' ? 'import_chatgpt' : 'import_claude';
}
