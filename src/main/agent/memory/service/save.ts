// Saving facts on behalf of runs and pages.
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { emit } from '../../../core/telemetry/events.ts';
import { memoryDir } from '../folder.ts';
import { INCOGNITO_REFUSAL } from '../read-only.ts';
import { refusal, saveFacts, type MemoryFactInput, type MemorySaveResult } from '../sections/save.ts';
import { fileUnderRuns } from './lives.ts';

const log = logger('memory');

const OF_A_RUN = /^(?:run|learned):(.+)$/;

interface SavedFact {
  source: string;
  result: MemorySaveResult;
}

function fileUnderLife(saved: readonly SavedFact[]): void {
  const ofRuns = saved.flatMap(({ source, result: { section, text } }) => {
    const runId = OF_A_RUN.exec(source)?.[1];
    return runId ? [{ runId, section, text }] : [];
  });
  try {
    fileUnderRuns(Map.groupBy(ofRuns, ({ runId }) => runId));
  } catch (error) {
    log.error('could not file what was saved under its life:', error);
  }
}

/** One result for each input, in order. */
export function saveMemory(inputs: readonly MemoryFactInput[]): MemorySaveResult[] {
  if (isIncognito()) return inputs.map(({ text }) => refusal(text, INCOGNITO_REFUSAL));
  const results = saveFacts(memoryDir(), inputs);
  const saved = inputs.flatMap(({ source }, at) => {
    const result = results[at];
    return result?.action === 'added' || result?.action === 'updated' ? [{ source, result }] : [];
  });
  fileUnderLife(saved);
  for (const { source, result } of saved)
    emit('memory.saved', { kind: result.category ?? '', content: result.text, source });
  return results;
}
