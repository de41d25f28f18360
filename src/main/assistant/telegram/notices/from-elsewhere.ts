// Notices that other features send: cards with nobody in front of them, and news of jobs.
import type { ConfirmCard } from '../../../../shared/agent/confirm-card.ts';
import type { RemoteOrigin } from '../../../../shared/agent/safety/remote-runs.ts';
import { closingInArabic } from '../../../../shared/agent/tasks/run-answer.ts';
import { fillPlaceholders, joined } from '../../../../shared/language/said.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import type { PhoneNotice as JobNotice } from '../../../work/jobs/slots.ts';
import { person } from '../chat/person.ts';
import { isLinked, telegramReady } from '../relay/call.ts';
import type { ChatButton } from '../texts/buttons.ts';
import { fromComputerText, remoteConfirmText } from '../texts/replies.ts';
import { clearPhoneConfirm, notifyPhone } from './notify.ts';
import { isWaiting } from './phone-watch.ts';
import type { PhoneKind } from './rules.ts';

/** Gives the way to withdraw it, or null when no phone is linked. */
export function relayApproval(confirm: ConfirmCard, kind: RemoteOrigin, task: string): (() => void) | null {
  if (!isLinked()) return null;
  const { ar, name } = person();
  let withdrawn = false;
  const notice = {
    kind: 'approval' as const,
    text: remoteConfirmText(confirm, kind, task, ar, name),
    confirmId: confirm.id,
    confirmLabel: confirm.confirmLabel,
    task,
    voice: true,
  };
  void notifyPhone(notice, { still: () => !withdrawn && isWaiting(confirm.id) }).then(() => {
    // The buttons may have been on their way when it was withdrawn.
    if (withdrawn) clearPhoneConfirm(confirm.id);
  });
  noteUse('telegram', `relay:${kind}`);
  return () => {
    if (withdrawn) return;
    withdrawn = true;
    clearPhoneConfirm(confirm.id);
  };
}

export function tellOfJob({ kind, sentence, text, voiceNote }: JobNotice): void {
  const { ar } = person();
  const said = joined([text]);
  const news = ar ? closingInArabic(said) : fillPlaceholders(said);
  void notifyPhone({ kind, text: `${fromComputerText(sentence, ar)}\n\n${news}`, voice: voiceNote });
}

/** The number of the message, or null when nothing was sent. */
export async function sendJobMessage(
  text: string,
  rawButtons: readonly ChatButton[],
  { kind, force, still }: { kind: PhoneKind; force: boolean; still?: () => boolean },
): Promise<number | null> {
  if (!telegramReady()) return null;
  noteUse('telegram', 'out:job');
  const voice = kind === 'finished' || kind === 'failed' || kind === 'question';
  const result = await notifyPhone({ kind, text, rawButtons, force, voice }, { still });
  return result.sent ? result.messageId : null;
}
