// The addresses behind a reminder's buttons. Windows opens one by launching the program with it.
import { isOneOf } from '../../../../shared/basics/records.ts';
import type { ReminderActivation } from '../../../core/lifecycle/slots.ts';

const ACTIONS = ['done', 'snooze', 'open'] as const;
const ADDRESS = /^dorvane:\/\/reminder\/([^/?#]+)\/([^/?#]+)\/?$/i;
const ROUTABLE_ID = /^[a-z\d._:-]{1,200}$/i;

export function isRoutableId(id: string): boolean {
  return ROUTABLE_ID.test(id);
}

export function activationUrl(id: string, action: ReminderActivation['action']): string {
  return `dorvane://reminder/${encodeURIComponent(id)}/${action}`;
}

/** Null for anything else. */
export function parseActivation(text: string): ReminderActivation | null {
  const [, idPart = '', actionPart = ''] = ADDRESS.exec(text.trim()) ?? [];
  try {
    const id = decodeURIComponent(idPart);
    const action = decodeURIComponent(actionPart).toLowerCase();
    return isRoutableId(id) && isOneOf(action, ACTIONS) ? { id, action } : null;
  } catch {
    return null;
  }
}
