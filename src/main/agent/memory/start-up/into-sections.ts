// Copies the agent's older facts and the confirmed review items into the Markdown sections, which the agent reads.
// Each half runs at every start until it is done. The old files stay as they are.
import fs from 'node:fs';
import path from 'node:path';
import { asList, asRecord, isOneOf, isRecord } from '../../../../shared/basics/records.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { factsOfItem } from '../items/as-facts.ts';
import { oneLine } from '../text/measures.ts';
import { saveFacts, type MemoryFactInput } from '../sections/save.ts';
import { loadOldFile } from './legacy-facts.ts';
import { decideMigration } from './migration-policy.ts';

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
  return asRecord(item).status === 'confirmed' ? factsOfItem(item) : [];
}

/** Made once, and never overwritten. */
export function keepSafetyCopy(dir: string, file: string): void {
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
