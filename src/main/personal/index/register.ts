// The personal index: a sealed search index of what the user said, did and met.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import type { TranscriptEntry } from '../../../shared/data/transcript.ts';
import { flag } from '../../../shared/settings/flag.ts';
import { onRunRecorded, onRunsDeleted } from '../../agent/store/runs.ts';
import { historyArchiver, onTranscriptSaved, type HistoryArchiver } from '../../core/store/data/history.ts';
import { onKeyOpened } from '../../core/store/install-key.ts';
import { archiveForExport } from '../../core/account/slots.ts';
import { lastFocusContext } from '../../shell/panels/bar/bar-window.ts';
import { archive } from './archive-for-export.ts';
import { dictationBatch } from './feeders/dictations.ts';
import { runBatch, runNodeId } from './feeders/runs.ts';
import { graph, stopGraph } from './process/graph.ts';
import { joinBatches } from './process/ingest-queue.ts';
import { startGraphSync, stopGraphSync } from './sync/sync.ts';

/** For so long the focused window is still the one that a dictation was spoken into. */
const FRESH_MS = 60 * SECOND_MS;

function indexDictation(entry: TranscriptEntry): void {
  const isFresh = Date.now() - Date.parse(entry.timestamp) < FRESH_MS;
  void graph.ingest(dictationBatch(entry, isFresh ? (lastFocusContext.current?.() ?? null) : null));
}

function forgetRuns(ids: string[] | 'all'): void {
  void (ids === 'all' ? graph.deleteKinds(['run']) : graph.delete(ids.map(runNodeId)));
}

const archiver: HistoryArchiver = {
  isArchived: graph.isArchived,
  archive(entries) {
    // They are handed in again with each dictation, until it runs.
    if (!graph.ready()) return;
    const missing = new Set(graph.markArchiving(entries.map(({ id }) => id)));
    const batches = entries.filter(({ id }) => missing.has(id)).map((entry) => dictationBatch(entry, null));
    void graph.ingest(joinBatches(batches));
  },
};

/** Gives its own undo, for a process that outlives the program. */
export function registerIndex(): Unsubscribe {
  const undos = [
    onTranscriptSaved(indexDictation),
    onRunRecorded((run) => void graph.ingest(runBatch(run))),
    onRunsDeleted(forgetRuns),
    archiveForExport.fill(archive),
    historyArchiver.fill(() => (flag('DORVANE_FF_GRAPH') ? archiver : null)),
  ];
  return combinedUndo(undos);
}

let stopWaiting: Unsubscribe | undefined;

export function startIndex(): void {
  startGraphSync();
  // Without its key it is off.
  stopWaiting ??= onKeyOpened(() => {
    stopGraphSync();
    startGraphSync();
  });
}

export async function stopIndex(): Promise<void> {
  stopWaiting?.();
  stopWaiting = undefined;
  stopGraphSync();
  await stopGraph();
}
