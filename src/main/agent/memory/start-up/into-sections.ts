// Copies the agent's older facts and the confirmed review items into the Markdown sections, which the agent reads.
// Each half runs at every start until it is done. The old files stay as they are.
import fs from 'node:fs';
import path from 'node:path';
import { asList, isOneOf, isRecord } from '../../../../shared/basics/records.ts';
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import {
  isMemoryGroup,
  isMemorySource,
  type MemoryGroup,
  type MemorySource,
} from '../../../../shared/memory/items.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { oneLine } from '../text/measures.ts';
import { saveFacts, type MemoryFactInput } from '../sections/save.ts';
import { loadOldFile } from './legacy-facts.ts';
import { decideMigration } from './migration-policy.ts';

const CATEGORY_OF_GROUP: Readonly<Record<MemoryGroup, MemoryCategory>> = {
  you: 'profile',
  projects: 'projects',
  people: 'people',
  vocabulary: 'preferences',
  sites: 'tools',
  preferences: 'preferences',
  phrases: 'preferences',
  routines: 'business',
};

/** A fact from both assistants lists them both. */
const PROVENANCE_OF_SOURCE: Readonly<Record<MemorySource, readonly string[]>> = {
  import_chatgpt: ['import:chatgpt'],
  import_claude: ['import:claude'],
  import_both: ['import:chatgpt', 'import:claude'],
  user_told: ['dictation'],
  learned_job: ['learned'],
  learned_meeting: ['learned'],
  file_import: ['import:file'],
};

export interface SectionsMigration {
  /** The memory folder. */
  dir: string;
  agentFile: string;
  memoryFile: string;
  /** The data folder of the program's earlier name still holds an agent.json. */
  legacyElsewhere: boolean;
}

export interface MigrationReport {
  ran: boolean;
  moved: number;
  skipped: number;
  agentDone: boolean;
  memoryDone: boolean;
}

/** When each half was done. */
interface Marker {
  agent?: string;
  memory?: string;
}

function agentFactInputs(fact: unknown): MemoryFactInput[] {
  if (!isRecord(fact) || typeof fact.text !== 'string' || fact.forgotten === true) return [];
  const typed = asList(fact.tags).includes('manual') ? 'typed' : 'dictation';
  return [{ text: fact.text, source: fact.source === 'learned' ? 'learned' : typed, sensitiveOk: true }];
}

function memoryItemInputs(item: unknown): MemoryFactInput[] {
  if (!isRecord(item) || typeof item.text !== 'string' || item.status !== 'confirmed') return [];
  const { text, group } = item;
  const category = isMemoryGroup(group) ? CATEGORY_OF_GROUP[group] : undefined;
  const sources = PROVENANCE_OF_SOURCE[isMemorySource(item.source) ? item.source : 'user_told'];
  return sources.map((source) => ({ text, source, category, sensitiveOk: true }));
}

/** Made once, and never overwritten. */
function keepSafetyCopy(dir: string, file: string): void {
  const copy = path.join(dir, 'backup', `${path.basename(file)}.bak`);
  if (fs.existsSync(copy)) return;
  fs.mkdirSync(path.dirname(copy), { recursive: true });
  fs.copyFileSync(file, copy);
}

export function migrateIntoSections(plan: SectionsMigration, now = new Date()): MigrationReport {
  const { dir, agentFile, memoryFile } = plan;
  const markerFile = path.join(dir, 'migration.json');
  const before: Marker = readStoredJson(markerFile, isRecord) ?? {};
  const after: Marker = { ...before };
  const inputs: MemoryFactInput[] = [];
  let skipped = 0;
  function gather(file: string, list: unknown, inputsOf: (entry: unknown) => MemoryFactInput[]): void {
    const entries = asList(list);
    if (entries.length > 0) keepSafetyCopy(dir, file);
    for (const found of entries.map(inputsOf)) {
      if (found.length === 0) skipped++;
      inputs.push(...found);
    }
  }

  if (!before.agent) {
    const { state, content } = loadOldFile(agentFile);
    gather(agentFile, content.memory, agentFactInputs);
    if (decideMigration(state, plan.legacyElsewhere).recordDone) after.agent = now.toISOString();
  }
  if (!before.memory) {
    const { state, content } = loadOldFile(memoryFile);
    gather(memoryFile, content.items, memoryItemInputs);
    if (state !== 'unreadable') after.memory = now.toISOString();
  }
  // A review item may be the cut copy of a fact that is moved here whole. It must not take that one's place.
  const whole = new Map(inputs.toReversed().map(({ text }) => [oneLine(text), text]));
  for (const input of inputs) input.text = whole.get(input.text) ?? input.text;
  const results = inputs.length > 0 ? saveFacts(dir, inputs, now) : [];
  if (after.agent !== before.agent || after.memory !== before.memory)
    writeStoredJson(markerFile, after, { indent: 2, endLine: true });
  return {
    ran: !before.agent || !before.memory,
    moved: results.filter(({ action }) => isOneOf(action, ['added', 'updated'])).length,
    skipped: skipped + results.filter(({ action }) => action === 'refused').length,
    agentDone: Boolean(after.agent),
    memoryDone: Boolean(after.memory),
  };
}
