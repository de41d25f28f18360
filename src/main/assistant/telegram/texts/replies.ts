// What the bot says about itself, about new tasks, and when it needs an OK.
import type { ConfirmCard } from '../../../../shared/agent/confirm-card.ts';
import { closingInArabic } from '../../../../shared/agent/tasks/run-answer.ts';
import { cleanName } from '../routing/words.ts';
import { clip, opened, taskLine, vocative } from './pieces.ts';

const TASK_CHARS = 140;

const HELP_TEXT = `Send me a task — typed, a voice note, a photo or a file — and your computer does it and reports back here.
Reply to carry on the same conversation. /status shows what it is doing and has done, /stop stops the task that is running, /new starts fresh, /jobs lists running and recent jobs. The Menu button has them all.`;

// A left-to-right mark before each command keeps its slash in place.
const HELP_TEXT_AR = `أرسل لي مهمة — مكتوبة أو رسالة صوتية أو صورة أو ملفًا — وسينفذها جهازك ويخبرك هنا.
رد هنا لتكمل المحادثة نفسها. \u200E/status يعرض ما يعمل عليه وما أنجزه، و\u200E/stop يوقف المهمة الجارية، و\u200E/new يبدأ من جديد، و\u200E/jobs يعرض المهام الجارية والأخيرة. تجدها كلها في زر القائمة.`;

export function helpText(ar: boolean, name: string): string {
  const clean = cleanName(name);
  if (ar) return (clean && `أهلًا يا ${clean}! `) + HELP_TEXT_AR;
  return (clean && `Hi ${clean}! `) + HELP_TEXT;
}

export function onItText(late: boolean, ar: boolean, name: string): string {
  if (late) {
    return ar
      ? opened(name, ar, 'عاد جهازك متصلًا — أبدأ فيها الآن.')
      : opened(name, ar, 'your computer is back online — starting on it now.');
  }
  return ar
    ? `حاضر${vocative(name, ar)}، أعمل عليها وأخبرك هنا.`
    : `On it${vocative(name, ar)}. I'll update you here.`;
}

export function freshStartText(ar: boolean, name: string): string {
  return ar
    ? `بداية جديدة${vocative(name, ar)}. ماذا تريد أن أفعل؟`
    : `Fresh start${vocative(name, ar)}. What would you like me to do?`;
}

export function interruptedText(task: string, ar: boolean, name: string): string {
  const about = taskLine(task, TASK_CHARS);
  return ar
    ? opened(
        name,
        ar,
        `انقطع جهازك أثناء عملي على «${about}»، فتوقفت في منتصفها. اضغط «أكمل» وسأتابع من حيث توقفت.`,
      )
    : opened(
        name,
        ar,
        `your computer went offline while I was working on “${about}”, so it stopped partway. Tap Continue and I'll pick it up where it left off.`,
      );
}

export function droppedQueueText(count: number, ar: boolean): string {
  if (count <= 0) return '';
  if (ar) return `والمهام التي أرسلتها بعدها (${count}) لم تبدأ — أرسلها مرة أخرى عندما تريد.`;
  return count === 1
    ? "The task you sent after it didn't start — send it again when you're ready."
    : `The ${count} tasks you sent after it didn't start — send them again when you're ready.`;
}

export function fromComputerText(text: string, ar = false): string {
  const about = clip(text, TASK_CHARS);
  return ar ? `من جهازك — «${about}»` : `From your computer — “${about}”`;
}

export function milestoneText(text: string): string {
  return `✓ ${clip(text, 300)}`;
}

export type Confirmation = Pick<ConfirmCard, 'title'> &
  Partial<Pick<ConfirmCard, 'detail' | 'list' | 'said' | 'confirmLabel'>> & {
    send?: { app: string; appName?: string; to: string; toDetail?: string; subject?: string; text: string };
  };

/** The message that is about to be sent, whole, or else what the card says of itself. */
function wordsOf({ send, detail = '' }: Confirmation, ar: boolean): string[] {
  if (send?.text) {
    const to = [send.to, send.toDetail].filter(Boolean).join(' ');
    const target = [send.appName || send.app, to].filter(Boolean).join(' → ');
    const heading = target ? `${target}:` : ar ? 'الرسالة:' : 'The message:';
    return ['', heading, ...(send.subject ? [send.subject, ''] : []), send.text];
  }
  return detail ? ['', clip(detail, 1500)] : [];
}

/** In the language of the chat, where the program itself worded it. */
function inChat(confirmation: Confirmation, ar: boolean): Confirmation {
  const { said } = confirmation;
  if (!ar || !said) return confirmation;
  return { ...confirmation, title: closingInArabic(said.title), detail: closingInArabic(said.detail) };
}

export function confirmText(given: Confirmation, ar: boolean, name: string): string {
  const confirmation = inChat(given, ar);
  const ask = ar ? 'أحتاج موافقتك قبل أن أفعل هذا:' : 'I need your OK before I do this:';
  return [
    `${opened(name, ar, ask)} ${clip(confirmation.title, 200)}`,
    ...wordsOf(confirmation, ar),
    // It is never cut: nobody should approve what they cannot see.
    ...(confirmation.list ? ['', confirmation.list] : []),
    '',
    ar ? 'اضغط زرًا، أو رد بنعم أو لا.' : 'Tap a button, or reply yes or no.',
  ].join('\n');
}

export function remoteConfirmText(
  confirmation: Confirmation,
  source: string,
  task: string,
  ar: boolean,
  name: string,
): string {
  const origins =
    source === 'claude' ? ['A task from Claude', 'مهمة من Claude'] : ['A scheduled task', 'مهمة مجدولة'];
  return `${origins[ar ? 1 : 0]}: ${clip(task, 200)}\n\n${confirmText(confirmation, ar, name)}`;
}
