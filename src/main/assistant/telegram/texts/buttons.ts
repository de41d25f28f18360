// The buttons under the chat's messages.
import { type ButtonAction, buttonData, confirmData } from '../routing/button-data.ts';

export interface ChatButton {
  text: string;
  data: string;
}

const BUTTON_LABELS = {
  approve: ['✅ Approve', '✅ موافق'],
  deny: ['❌ Deny', '❌ رفض'],
  details: ['📄 Show details', '📄 التفاصيل'],
  stop: ['⏹ Stop', '⏹ إيقاف'],
  continue: ['▶️ Continue', '▶️ أكمل'],
  custom: ['Open', 'فتح'],
} as const;

const MAX_OWN_LABEL = 20;

export function buttonLabel(kind: keyof typeof BUTTON_LABELS, ar: boolean): string {
  return BUTTON_LABELS[kind][ar ? 1 : 0];
}

function rowOf(actions: readonly ButtonAction[], key: string, ar: boolean): ChatButton[] {
  return actions.map((action) => ({ text: buttonLabel(action, ar), data: buttonData(action, key) }));
}

export function reportActions(outcome: string): ('details' | 'continue')[] {
  if (outcome === 'asked') return [];
  return outcome === 'done' || outcome === 'handed-off' ? ['details'] : ['details', 'continue'];
}

export function reportButtons(outcome: string, key: string, ar: boolean): ChatButton[] {
  return rowOf(reportActions(outcome), key, ar);
}

export function progressButtons(key: string, ar: boolean): ChatButton[] {
  return rowOf(['details', 'stop'], key, ar);
}

export function confirmButtons(key: string, confirmLabel: string | undefined, ar: boolean): ChatButton[] {
  const own = confirmLabel?.trim() ?? '';
  const isFit = !ar && own !== '' && own.length <= MAX_OWN_LABEL && own.toLowerCase() !== 'allow';
  return [
    { text: isFit ? `✅ ${own}` : buttonLabel('approve', ar), data: confirmData(key, true) },
    { text: buttonLabel('deny', ar), data: confirmData(key, false) },
  ];
}
