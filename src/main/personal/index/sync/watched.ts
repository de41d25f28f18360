// Which source a changed file belongs to. The dictations and the runs tell of their changes themselves.
import { watch } from 'node:fs';
import { basename } from 'node:path';
import { combinedUndo, type Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { indexCacheDir } from '../../../abilities/files/chunk-index/cache.ts';
import { memoryDir } from '../../../agent/memory/folder.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { lateFileOf } from '../../../core/store/late-changes.ts';
import type { Source } from './sources.ts';

const log = logger('graph');

const LATE_ENDING = lateFileOf('');
const DEBOUNCE_MS = 2500;
/** The agent reads many files in a row. */
const FILES_DEBOUNCE_MS = 10 * SECOND_MS;

interface Watched {
  folder: () => string;
  sourceOf(file: string): Source | undefined;
  debounceMs: number;
}

const IN_DATA_FOLDER = new Map<string, Source>([
  ['notes.json', 'note'],
  ['reminders.json', 'reminder'],
  ['meet.json', 'meeting'],
]);

const WATCHED: readonly Watched[] = [
  {
    folder: () => dataPath(),
    // A large file's latest changes are written beside it first.
    sourceOf: (file) => IN_DATA_FOLDER.get(file.replace(LATE_ENDING, '')),
    debounceMs: DEBOUNCE_MS,
  },
  {
    folder: memoryDir,
    // The user may edit the files that are text.
    sourceOf: (file) => (file === 'index.json' || file.endsWith('.md') ? 'memory' : undefined),
    debounceMs: DEBOUNCE_MS,
  },
  { folder: indexCacheDir, sourceOf: () => 'file', debounceMs: FILES_DEBOUNCE_MS },
];

type OnChange = (source: Source, debounceMs: number) => void;

function watchFolder({ folder, sourceOf, debounceMs }: Watched, onChange: OnChange): Unsubscribe {
  const path = folder();
  if (!isFolder(path)) return () => {};
  try {
    const watcher = watch(path, { persistent: false }, (_, file) => {
      // Some systems do not say which file it was.
      const source = file === null ? undefined : sourceOf(file);
      if (source) onChange(source, debounceMs);
    });
    watcher.on('error', () => {});
    return () => watcher.close();
  } catch (error) {
    log.warn(`cannot watch ${basename(path)}: ${errorMessage(error)}`);
    return () => {};
  }
}

/** A folder that does not exist yet is watched from the next start on. */
export function watchSources(onChange: OnChange): Unsubscribe {
  const undos = WATCHED.map((watched) => watchFolder(watched, onChange));
  return combinedUndo(undos);
}
