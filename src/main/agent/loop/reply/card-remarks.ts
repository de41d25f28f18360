// What the person says to a card besides yes and no takes the card back: the run hears the words at once and can ask
// again. Otherwise "to Sara Lind, not Haddad" would wait for a yes that sends it to the wrong one.

interface Remarks {
  /** Something else than a yes or a no was said. */
  remarked: boolean;
  /** The words of a no: "not this one, the other one" says more. */
  refusal: string;
}

const open = new Map<string, Remarks>();

export function hearRemarks(cardId: string): void {
  open.set(cardId, { remarked: false, refusal: '' });
}

/** False for a card whose question cannot be put again. */
export function noteRemark(cardId: string): boolean {
  const remarks = open.get(cardId);
  if (remarks) remarks.remarked = true;
  return remarks !== undefined;
}

export function noteRefusal(cardId: string, words: string): void {
  const remarks = open.get(cardId);
  if (remarks) remarks.refusal = words;
}

export function takeRemarks(cardId: string): Remarks {
  const remarks = open.get(cardId) ?? { remarked: false, refusal: '' };
  open.delete(cardId);
  return remarks;
}
