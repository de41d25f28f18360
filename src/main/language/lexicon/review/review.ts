// A model's review of one new word, or of the whole dictionary.
import { sleep } from '../../../../shared/basics/time.ts';
import type { LexiconState } from '../../../../shared/data/lexicon.ts';
import { logger } from '../../../core/log/logger.ts';
import type { RouteSettings } from '../../../core/routes/correction-routes.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { announceLexicon, lexicon, saveLexicon } from '../loaded.ts';
import { askForReviews } from './ask-model.ts';
import { applyReviews, emptySummary, type ReviewSummary } from './verdicts.ts';

const log = logger('vocabai');

const BATCH_SIZE = 20;
const BATCH_GAP_MS = 1500;

/** One phrase for each kind of thing that the review did. */
function outcomes({ kept, disarmed, deleted, respelled, taught }: ReviewSummary): string[] {
  return [
    kept.length > 0 && `kept ${kept.length}`,
    disarmed.length > 0 && `disarmed ${disarmed.length}`,
    deleted.length > 0 && `deleted ${deleted.length}`,
    respelled.length > 0 && `respelled ${respelled.length}`,
    taught > 0 && `taught ${taught} correction(s)`,
  ].filter((phrase) => phrase !== false);
}

function logSummary(prefix: string, summary: ReviewSummary): void {
  log.info(`${prefix} ${outcomes(summary).join(', ') || 'nothing to change'}`);
}

/** Undefined when the model gave no usable answer. */
export async function reviewEntry(
  settings: RouteSettings,
  state: LexiconState,
  spelling: string,
): Promise<ReviewSummary | undefined> {
  const reviews = await askForReviews(settings, [spelling]);
  if (reviews.length === 0) return undefined;
  const summary = applyReviews(state, reviews);
  logSummary(`"${spelling}"`, summary);
  return summary;
}

/** Reviews the entries as they stand now. `afterBatch` follows each batch that got an answer. */
export async function reviewLexicon(
  settings: RouteSettings,
  state: LexiconState,
  afterBatch: () => void,
): Promise<ReviewSummary> {
  const waiting = state.entries.map(({ canonical }) => canonical);
  const summary = emptySummary();
  if (waiting.length === 0) return summary;

  log.info(`reviewing ${waiting.length} dictionary entr(ies)`);
  while (waiting.length > 0) {
    const reviews = await askForReviews(settings, waiting.splice(0, BATCH_SIZE));
    if (reviews.length > 0) {
      applyReviews(state, reviews, summary);
      afterBatch();
    }
    if (waiting.length > 0) await sleep(BATCH_GAP_MS);
  }
  logSummary('review finished —', summary);
  return summary;
}

/** For a word that the user has just added. Never rejects, and nobody need wait for it. */
export async function reviewNewTerm(text: string): Promise<void> {
  const term = text.trim();
  if (!term) return;
  try {
    const summary = await reviewEntry(getSettings(), lexicon(), term);
    if (!summary || outcomes(summary).length === 0) return;
    saveLexicon();
    announceLexicon();
  } catch (error) {
    log.error(`could not review "${term}":`, error);
  }
}
