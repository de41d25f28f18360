// The pages' calls on the history, and what a corrected transcript teaches the dictionary.
import { asNumber } from '../../../../shared/basics/records.ts';
import type { LearnedFromEdit } from '../../../../shared/data/lexicon.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { logger } from '../../../core/log/logger.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { updateTranscript } from '../../../core/store/data/history.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { calculateStats } from '../../../core/store/data/statistics.ts';
import { captureCorrection } from '../../../core/telemetry/correction-pairs.ts';
import { noteImprovedCorrection } from '../../../core/telemetry/improvement/hooks.ts';
import { noteDictationEdited } from '../../../core/telemetry/signals/signals.ts';
import { learnFromEditedText } from '../learn/from-edit.ts';
import { learnFromText } from '../learn/from-text.ts';
import { lexicon, lexiconOptions, saveLexicon, snapshot } from '../loaded.ts';

const log = logger('lexicon');

/** Each report decides by the user's consent whether it keeps anything. None may cost the user the edit. */
function offer(report: () => unknown): void {
  try {
    report();
  } catch (error) {
    log.warn('could not report an edit:', error);
  }
}

function teach(before: string, after: string): string[] {
  const { learnFromEdits, learnFromDictation } = getSettings();
  if (!learnFromEdits || isIncognito()) return [];
  const { lessons } = learnFromEditedText(lexicon(), before, after, lexiconOptions());
  if (learnFromDictation) learnFromText(lexicon(), after, lexiconOptions());
  saveLexicon();
  return lessons.map(({ from, to }) => `${from} -> ${to}`);
}

function correctTranscript(id: string, after: unknown): LearnedFromEdit {
  if (typeof after !== 'string') throw new TypeError('The corrected transcript must be a text.');
  const entry = readData().transcripts.find((transcript) => transcript.id === id);
  if (!entry) return { snapshot: snapshot(), learned: [] };

  const before = entry.correctedText;
  offer(() => captureCorrection(id, before, after));
  offer(() => noteImprovedCorrection(id, before, after, entry.surface));
  const learned = teach(before, after);
  updateTranscript(id, { correctedText: after });
  if (learned.length > 0) log.info(`learned ${learned.length} word(s) from an edit`);
  offer(() => noteDictationEdited(before, after, learned.length));
  return { snapshot: snapshot(), learned };
}

export function installHistoryHandlers(): void {
  handle('history:list', (since) => {
    const from = asNumber(since);
    return readData().transcripts.filter(({ timestamp }) => !(Date.parse(timestamp) < from));
  });
  handle('stats:get', () => calculateStats(readData().transcripts));
  handle('learning:from-edit', correctTranscript);
}
