// The pages' calls on the history, and what a corrected transcript teaches the dictionary.
import { Slot } from '../../../shared/basics/slot.ts';
import type { LearnedFromEdit } from '../../../shared/data/lexicon.ts';
import { handle } from '../../core/bridge/handle.ts';
import { logger } from '../../core/log/logger.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { updateTranscript } from '../../core/store/data/history.ts';
import { getSettings } from '../../core/store/settings.ts';
import { calculateStats } from '../../core/store/data/statistics.ts';
import { learnFromEdit } from '../learn/from-edit.ts';
import { learnFromText } from '../learn/from-text.ts';
import { lexicon, lexiconOptions, saveLexicon, snapshot } from '../loaded.ts';

const log = logger('lexicon');

/** Each decides by the user's consent whether it keeps anything. */
export interface EditCollectors {
  captureCorrection(transcriptId: string, before: string, after: string): unknown;
  noteImprovedCorrection(
    transcriptId: string,
    before: string,
    after: string,
    surface: string | undefined,
  ): unknown;
  noteDictationEdited(before: string, after: string, learnedCount: number): unknown;
}

/** The correction dataset and the usage signals. */
export const editCollectors = new Slot<EditCollectors>();

function offer(tell: (collectors: EditCollectors) => unknown): void {
  try {
    if (editCollectors.current) tell(editCollectors.current);
  } catch (error) {
    log.warn('could not report an edit:', error);
  }
}

function teach(before: string, after: string): string[] {
  const { learnFromEdits, learnFromDictation } = getSettings();
  if (!learnFromEdits) return [];
  const { rules } = learnFromEdit(lexicon(), before, after, lexiconOptions());
  if (learnFromDictation) learnFromText(lexicon(), after, lexiconOptions());
  saveLexicon();
  return rules.map(({ from, to }) => `${from} -> ${to}`);
}

function correctTranscript(id: string, after: unknown): LearnedFromEdit {
  if (typeof after !== 'string') throw new TypeError('The corrected transcript must be a text.');
  const entry = readData().transcripts.find((transcript) => transcript.id === id);
  if (!entry) return { snapshot: snapshot(), learned: [] };

  const before = entry.correctedText;
  offer((collectors) => collectors.captureCorrection(id, before, after));
  offer((collectors) => collectors.noteImprovedCorrection(id, before, after, entry.surface));
  const learned = teach(before, after);
  updateTranscript(id, { correctedText: after });
  if (learned.length > 0) log.info(`learned from an edit: ${learned.join(', ')}`);
  offer((collectors) => collectors.noteDictationEdited(before, after, learned.length));
  return { snapshot: snapshot(), learned };
}

export function installHistoryHandlers(): void {
  handle('history:list', () => readData().transcripts);
  handle('stats:get', () => calculateStats(readData().transcripts));
  handle('learning:from-edit', correctTranscript);
}
