// The report that ends a long task's answer: every item, with its proof or without.
import type { LedgerItem, LongTask } from '../../../../shared/agent/tasks/long-task.ts';
import { ARABIC_CHARACTER } from '../../../../shared/language/arabic.ts';
import type { LongOutcome } from '../../../agent/loop/long-run.ts';
import { itemsThatAre, progressOf, verdictOf } from './progress.ts';
import { openQuestions } from './record.ts';

const PROOF_LINES_SHOWN = 2;

const ENGLISH = {
  title: 'What I did, item by item',
  count: (verified: number, total: number) => `${verified} of ${total} verified`,
  proof: 'evidence',
  unverified: 'not verified: nothing I recorded shows it was done',
  skipped: 'skipped',
  failed: 'failed',
  open: 'not done yet',
  questions: 'Waiting on you',
  runs: (count: number) => `Worked on across ${count} sessions.`,
  resume: 'Say "continue the long task" and I will pick up from the first item not done.',
};

type Wording = typeof ENGLISH;

const ARABIC: Wording = {
  title: 'ما تم، بندًا بندًا',
  count: (verified, total) => `${verified} من ${total} تم التحقق منها`,
  proof: 'الدليل',
  unverified: 'غير مُتحقق منه: لا يوجد ما سجّلته يثبت أنه تم',
  skipped: 'تم تخطيه',
  failed: 'فشل',
  open: 'لم يتم بعد',
  questions: 'بانتظار ردك',
  runs: (count) => `تم العمل عليه على ${count} جلسات.`,
  resume: 'قل «كمّل المهمة الطويلة» وسأكمل من أول بند لم يتم.',
};

const EITHER_TITLE = new RegExp(`${ENGLISH.title}|${ARABIC.title}`);

function itemLine(item: LedgerItem, words: Wording): string {
  const { text, proof } = item;
  const note = item.note ? `: ${item.note}` : '';
  return {
    verified: `✓ ${text} — ${words.proof}: ${proof.slice(-PROOF_LINES_SHOWN).join('; ')}`,
    unverified: `? ${text} — ${words.unverified}`,
    skipped: `– ${text} — ${words.skipped}${note}`,
    failed: `✗ ${text} — ${words.failed}${note}`,
    open: `✗ ${text} — ${words.open}`,
  }[verdictOf(item)];
}

/** Also stores the report in the ledger, and settles its status. */
export function finalReport(ledger: LongTask, { ok, ended }: LongOutcome, now = Date.now()): string {
  const words = ARABIC_CHARACTER.test(ledger.task) ? ARABIC : ENGLISH;
  const { done, verified, total } = progressOf(ledger);
  const anyOpen = itemsThatAre(ledger, 'open').length > 0;
  const questions = openQuestions(ledger).map(({ text }) => text);

  const lines = [
    `${words.title} (${words.count(verified, total)})`,
    ...ledger.items.map((item) => itemLine(item, words)),
  ];
  if (questions.length > 0) lines.push(`${words.questions}: ${questions.join(' / ')}`);
  if (ledger.runs.length > 1) lines.push(words.runs(ledger.runs.length));
  if (anyOpen && ended !== 'done') lines.push(words.resume);

  if (ok && !anyOpen && done === verified) ledger.status = 'done';
  else ledger.status = ended === 'stopped' ? 'stopped' : 'partial';
  ledger.report = lines.join('\n');
  ledger.updatedAt = now;
  return ledger.report;
}

/** The part of an answer that is spoken, or put into a notice. */
export function withoutReport(text: string): string {
  const start = text.search(EITHER_TITLE);
  return start < 0 ? text : text.slice(0, start).trim();
}
