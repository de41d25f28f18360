// Takes back what another writer has added to TASK.md: sub-jobs, answers and evidence. Nothing else on disk counts.
import type {
  LedgerItem,
  LedgerQuestion,
  LongTask,
  SubJobRow,
} from '../../../../shared/agent/tasks/long-task.ts';
import { addProof } from '../ledger/evidence.ts';
import { oneLine } from '../ledger/words.ts';

function mergeSubJob({ children }: LongTask, row: SubJobRow): string[] {
  const { title, status, verified, total } = row;
  const live = children.find(({ id }) => id === row.id);
  if (!live) {
    children.push(row);
    return [`sub-job "${title}" was added`];
  }
  if (live.status === status && live.verified === verified && live.total === total) return [];
  Object.assign(live, row);
  return [`sub-job "${title}" is now ${status} (${verified}/${total} verified)`];
}

function mergeQuestion({ questions }: LongTask, question: LedgerQuestion): string[] {
  const { text, answer, answeredAt } = question;
  const live = questions.find((asked) => oneLine(asked.text) === text);
  if (!live) {
    questions.push(question);
    return [`question added: ${text}`];
  }
  if (live.answer || !answer) return [];
  Object.assign(live, { answer, answeredAt });
  return [`answered: "${text}" — ${answer}`];
}

function mergeItem({ items }: LongTask, item: LedgerItem): string[] {
  const live = items.find(({ key }) => key === item.key);
  if (!live) return [];
  const changes: string[] = [];
  const known = live.proof.map(oneLine);
  const added = item.proof.filter((line) => !known.includes(line));
  if (added.length > 0) {
    addProof(live, ...added);
    changes.push(`evidence recorded for "${live.text}"`);
  }
  if (item.child && item.status === 'done' && live.status !== 'done') {
    live.status = 'done';
    live.doneAt = item.doneAt;
    changes.push(`"${live.text}" was finished by its sub-job`);
  }
  return changes;
}

/** Changes `live` in place, and gives a line for each change. */
export function mergeFromDisk(live: LongTask, fromDisk: LongTask): string[] {
  live.life ??= fromDisk.life;
  return [
    ...fromDisk.children.flatMap((row) => mergeSubJob(live, row)),
    ...fromDisk.questions.flatMap((question) => mergeQuestion(live, question)),
    ...fromDisk.items.flatMap((item) => mergeItem(live, item)),
  ];
}
