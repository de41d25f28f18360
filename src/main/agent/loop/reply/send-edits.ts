// Carries a message that the person edited on a card from the answer to the run that showed the card.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';

const MAX_EDITS = 20;

const edits = new Map<string, string>();

export function noteSendEdit(cardId: string, text: string): void {
  setKeepingLast(edits, cardId, text, MAX_EDITS);
}

export function takeSendEdit(cardId: string): string | null {
  const text = edits.get(cardId) ?? null;
  edits.delete(cardId);
  return text;
}
