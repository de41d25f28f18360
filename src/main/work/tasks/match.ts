// Which ledger a request such as "continue the long task" means.
import { QUOTED_PASSAGE } from '../../../shared/agent/safety/request-words.ts';
import type { LongTask } from '../../../shared/agent/tasks/long-task.ts';
import { longWords } from '../../../shared/language/search.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import {
  CONTINUATION_WORDS,
  isContinuationRequest,
  wordsOfRequest,
} from '../../agent/loop/checkpoints/continuation.ts';
import { isCarryable } from './ledger/record.ts';
import { subjectOf } from './ledger/turns.ts';
import { bestOf } from './ledger/words.ts';

/** One word in three is not enough. */
const MIN_MATCH_SCORE = 0.34;
const OPENING_WORDS = 3;

const ARABIC_CARRY_ON = /كمّ?ل|تابع/;
const ARABIC_THE_TASK = /المهمه|الشغلانه/;
const FILLER = new Set(CONTINUATION_WORDS).union(wordSet('will and for كمل استكمل تابع الطويله'));

function asksToContinue(request: string): boolean {
  const opening = splitWords(request.replace(QUOTED_PASSAGE, ' ')).slice(0, OPENING_WORDS);
  return isContinuationRequest(request) || opening.some((word) => ARABIC_CARRY_ON.test(word));
}

export function matchLongTask(request: string, ledgers: readonly LongTask[]): LongTask | null {
  if (!asksToContinue(request)) return null;
  const newestFirst = ledgers
    .filter((ledger) => !ledger.parent && isCarryable(ledger))
    .sort((first, second) => second.updatedAt - first.updatedAt);
  const wanted = new Set(
    [...wordsOfRequest(request).difference(FILLER)].filter((word) => !ARABIC_THE_TASK.test(word)),
  );
  if (wanted.size === 0) return newestFirst[0] ?? null;
  const score = (ledger: LongTask) => wanted.intersection(longWords(subjectOf(ledger))).size / wanted.size;
  return bestOf(newestFirst, score, MIN_MATCH_SCORE);
}
