// Earlier versions kept the detail of runs in plain files, and their plans in files. This removes or seals what they left.
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { isOneOf } from '../../../shared/basics/records.ts';
import { type LogLevel, scrubLogLine } from '../../core/log/scrub.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { canSealFiles } from '../../core/store/sealed.ts';
import { fileNamesIn, removeQuietly } from '../../core/store/upkeep.ts';
import { checkpointFolder, checkpointStore } from './start/agent-task.ts';

const LOG_FILES = ['dorvane.log.1', 'dorvane.log'];
const SCRUBBED_MARKER = 'dorvane.log.scrubbed';
const LOG_LEVELS: readonly LogLevel[] = ['INFO ', 'WARN ', 'ERROR'];
const LOG_LINE = /^(\S+ \S+) (INFO |WARN |ERROR) (.*)$/s;

function removeEndingIn(folder: string, ending: string): void {
  for (const name of fileNamesIn(folder)) if (name.endsWith(ending)) removeQuietly(join(folder, name));
}

function scrubbed(line: string): string {
  const [, time, level, message] = LOG_LINE.exec(line) ?? [];
  return isOneOf(level, LOG_LEVELS) ? `${time} ${level} ${scrubLogLine(message, level)}` : scrubLogLine(line);
}

/** Written in place and not replaced: the running program holds the live log open, and appends to it. */
function scrubLog(file: string): void {
  const before = readFileSync(file, 'utf8');
  const clean = before.split('\n').map(scrubbed).join('\n');
  writeFileSync(file, clean + readFileSync(file, 'utf8').slice(before.length));
}

function scrubLogsOnce(): void {
  const marker = dataPath(SCRUBBED_MARKER);
  if (existsSync(marker)) return;
  try {
    for (const name of LOG_FILES) if (existsSync(dataPath(name))) scrubLog(dataPath(name));
    writeFileSync(marker, new Date().toISOString());
  } catch {
    // Without the marker, the next start tries again.
  }
}

export function sweepPlainDetail(): void {
  removeQuietly(dataPath('agent-logs'));
  for (const ending of ['.plan.md', '.plan.sealed']) removeEndingIn(checkpointFolder(), ending);
  // Listing seals the plain checkpoints, and drops the expired ones.
  if (canSealFiles()) checkpointStore().list();
  else removeEndingIn(checkpointFolder(), '.json');
  removeEndingIn(dataPath('fileindex'), '.json');
  scrubLogsOnce();
}
