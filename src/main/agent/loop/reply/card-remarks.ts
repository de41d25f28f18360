// What the person says to a card besides yes and no takes the card back: the run hears the words at once and can ask
// again. Otherwise "to Sara Lind, not Haddad" would wait for a yes that sends it to the wrong one.

/** By card, whether something was said to it. */
const open = new Map<string, boolean>();

export function hearRemarks(cardId: string): void {
  open.set(cardId, false);
}

/** False for a card whose question cannot be put again. */
export function noteRemark(cardId: string): boolean {
  if (!open.has(cardId)) return false;
  open.set(cardId, true);
  return true;
}

export function takeRemark(cardId: string): boolean {
  const remarked = open.get(cardId) ?? false;
  open.delete(cardId);
  return remarked;
}
