// Readies the memory folder when the program starts, before any page or run can ask for it.
import fs from 'node:fs';
import path from 'node:path';
import { logger } from '../../../core/log/logger.ts';
import { guardFolder } from '../../../core/files/guard.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { memoryDir } from '../folder.ts';
import { memoryFilePath } from '../items/memory-file.ts';
import { ensureIndex } from '../sections/files.ts';
import { addConfirmedItems } from './confirmed-items.ts';
import { migrateIntoSections } from './into-sections.ts';
import { legacyElsewhere, migrateLegacyFacts } from './legacy-facts.ts';

const log = logger('memory');

const GUARDED =
  "is Dorvane's own memory. Use memory.search to look something up and memory.save to remember it; the files are not read or written directly.";

function migrateMarkdown(dir: string): void {
  const { ran, moved, skipped, agentDone, memoryDone } = migrateIntoSections({
    dir,
    agentFile: dataPath('agent.json'),
    memoryFile: memoryFilePath(),
    legacyElsewhere: legacyElsewhere(),
  });
  const retry = agentDone && memoryDone ? '' : ' — NOT marked done, will retry next launch';
  if (ran) log.info(`markdown migration: moved ${moved}, skipped ${skipped}${retry}`);
}

/** A step that fails stops neither the others nor the start. */
function tryTo(what: string, step: () => void): void {
  try {
    step();
  } catch (error) {
    log.error(`could not ${what}:`, error);
  }
}

export function prepareMemory(): void {
  const dir = memoryDir();
  // What other assistants answered is kept where the agent may read it.
  guardFolder(dir, GUARDED, [path.join(dir, 'imports')]);
  tryTo('prepare the memory folder', () => fs.mkdirSync(dir, { recursive: true }));
  tryTo('move what is known into the memory folder', () => migrateMarkdown(dir));
  tryTo('add the confirmed items to the memory folder', addConfirmedItems);
  tryTo('bring the index of the memory folder up to date', () => ensureIndex(dir));
}

export function moveOlderFacts(): void {
  tryTo('move the older facts', migrateLegacyFacts);
}
