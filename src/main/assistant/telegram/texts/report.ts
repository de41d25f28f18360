// The report of a finished run.
import { closingInArabic, runAnswer } from '../../../../shared/agent/tasks/run-answer.ts';
import type { Said } from '../../../../shared/language/said.ts';
import { markdownToMessage } from '../../../../shared/markdown/plain-text.ts';
import { arabicRough, clip, durationWords, opened, vocative } from './pieces.ts';

const RESULT_CHARS = 3500;

export interface RunSummary {
  outcome?: string;
  ok: boolean;
  /** Markdown, as the agent writes it. */
  result: string;
  closing?: Said;
  ms: number;
  /** The answers that go with a question, which the card shows as buttons. */
  options?: readonly string[] | null;
}

interface ReportExtras {
  /** The rough time that the run saved. */
  saved?: string | null;
}

function factsOf({ ms }: RunSummary, saved: string | null | undefined, ar: boolean): string {
  const took = durationWords(ms, ar);
  const facts = [
    took && (ar ? `استغرقت ${took}` : `took ${took}`),
    saved && (ar ? `ووفّرت عليك ${arabicRough(saved)} يدويًا` : `saved you ${saved} by hand`),
  ];
  return facts.filter(Boolean).join(ar ? '، ' : ', ');
}

function done(run: RunSummary, { saved }: ReportExtras, ar: boolean, name: string): string[] {
  const facts = factsOf(run, saved, ar);
  const heading = `${ar ? 'تم' : 'Done'}${vocative(name, ar)} ✅${facts && ` — ${facts}`}.`;
  return [heading, '', clip(run.result, RESULT_CHARS) || (ar ? 'انتهت.' : 'Finished.')];
}

function unfinished(run: RunSummary, { saved }: ReportExtras, ar: boolean, name: string): string[] {
  const result =
    clip(run.result, RESULT_CHARS) || (ar ? 'لم يرجع شيء من التنفيذ.' : 'Nothing came back from the run.');
  const carryOn = ar
    ? 'اضغط «أكمل» وسأتابع من هنا، أو رد بما تريد تغييره.'
    : "Tap Continue and I'll pick it up from here, or reply with what to change.";
  if (run.outcome === 'partly') {
    const facts = factsOf(run, saved, ar);
    const aside = facts && ` (${facts})`;
    const heading = ar
      ? opened(name, ar, `أنجزت جزءًا منها${aside}. هذا ما وصلت إليه:`)
      : opened(name, ar, `I got part of the way${aside}. Here's where it stands:`);
    return [heading, '', result, '', carryOn];
  }
  if (run.outcome === 'limit') {
    const heading = ar
      ? opened(name, ar, 'نفد مني الوقت قبل أن أنهي هذه.')
      : opened(name, ar, 'I ran out of time on this one before it was finished.');
    return [heading, '', result, '', carryOn];
  }
  return ar
    ? [
        `آسف${vocative(name, ar)} — لم أستطع إنهاء هذه المهمة.`,
        '',
        result,
        '',
        'رد بما تريد تغييره، أو اضغط «أكمل» لأحاول مرة أخرى.',
      ]
    : [
        `Sorry${vocative(name, ar)} — I couldn't finish this one.`,
        '',
        result,
        '',
        'Reply with what to change, or tap Continue to try again.',
      ];
}

function linesOf(run: RunSummary, extras: ReportExtras, ar: boolean, name: string): string[] {
  const result = clip(run.result, RESULT_CHARS);
  switch (run.outcome ?? (run.ok ? 'done' : 'unfinished')) {
    case 'asked':
      return [
        ar ? opened(name, ar, 'سؤال واحد قبل أن أكمل:') : opened(name, ar, 'one question before I carry on:'),
        '',
        result || (ar ? '(لم يُذكر سؤال)' : '(no question was given)'),
        ...(run.options ?? []).map((option) => `• ${option}`),
        '',
        ar ? 'رد هنا وسأكمل.' : "Just reply here and I'll continue.",
      ];
    case 'stopped':
      return [
        ar ? `أوقفتها${vocative(name, ar)}، كما طلبت.` : `Stopped${vocative(name, ar)}, as you asked.`,
        ...(result && result !== 'Cancelled.' ? ['', result] : []),
      ];
    case 'handed-off':
      return [
        ar
          ? opened(name, ar, 'هذه تأخذ وقتًا، فهي مستمرة في الخلفية على جهازك. سأراسلك هنا عندما تنتهي.')
          : opened(
              name,
              ar,
              "this one takes a while, so it's carrying on in the background on your computer. I'll message you here when it's finished.",
            ),
        ...(result ? ['', result] : []),
      ];
    case 'done':
      return done(run, extras, ar, name);
    default:
      return unfinished(run, extras, ar, name);
  }
}

/** Null for a run that never started. */
export function reportText(run: RunSummary | null, extras: ReportExtras, ar: boolean, name: string): string {
  if (run) {
    const result = markdownToMessage(ar ? runAnswer(run, closingInArabic) : run.result);
    const shown = { ...run, result };
    return linesOf(shown, extras, ar, name).join('\n').trim();
  }
  return ar
    ? `آسف${vocative(name, ar)} — لم أستطع بدء هذا على جهازك. تأكد أن Dorvane مسجّل الدخول ومحدّث.`
    : `Sorry${vocative(name, ar)} — I couldn't start that on your computer. Check that Dorvane is signed in and up to date.`;
}
