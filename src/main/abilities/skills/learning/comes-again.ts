// Whether a request is work that comes back: it says so, or it has been made before.
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { isSameTask } from '../recipes/scoring.ts';

const PERIOD = 'day|morning|evening|week|weekend|month|quarter|term|season|year';

const SAYS_SO: readonly RegExp[] = [
  wholeWords(
    `every|each (?:${PERIOD})|daily|weekly|fortnightly|monthly|quarterly|yearly|annual|always|usual|usually|as always`,
    // The next one has receipts of its own.
    `(?:from|of) (?:this|last) (?:${PERIOD})|(?:this|last) (?:${PERIOD})'?s|(?:today|yesterday)'?s`,
  ),
  /(?<!\p{L})(?:كل|(?:ال)?(?:يومي|[أا]سبوعي|شهري|سنوي)(?:[ةه]|ا)?|دايما|دائما|زي كل مر[ةه]|كالعادة)(?!\p{L})/u,
  /(?:اليوم|ال[أا]سبوع|الشهر|السن[ةه]) (?:د[هةاي]|اللي فات|الماضي[ةه]?)(?!\p{L})|هذا (?:ال[أا]سبوع|الشهر)/u,
];

export function comesAgain({ id, task }: Pick<RunRecord, 'id' | 'task'>): boolean {
  return (
    SAYS_SO.some((sign) => sign.test(task)) ||
    listRuns().some((run) => run.id !== id && run.ok && isSameTask(run.task, task))
  );
}
