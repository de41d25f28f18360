// Whether a request is settled once it is done, so that nothing of it is worth a procedure.
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { writesToSomebody } from '../../../agent/loop/prompt/capability/reach.ts';
import { orderClauses } from '../../../agent/reasoning/goal/orders.ts';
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

function comesAgain({ id, task }: Pick<RunRecord, 'id' | 'task'>): boolean {
  return (
    SAYS_SO.some((sign) => sign.test(task)) ||
    listRuns().some((run) => run.id !== id && run.ok && isSameTask(run.task, task))
  );
}

/** "Tell Sara that the meeting moved to 3". "Send her this month's receipts" comes again. */
export function isSettled(record: Pick<RunRecord, 'id' | 'task'>): boolean {
  const orders = orderClauses(record.task);
  return orders.length > 0 && orders.every(writesToSomebody) && !comesAgain(record);
}
