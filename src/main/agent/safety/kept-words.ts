// Whether the person has asked for a change of what their later words will stand for. What they have not said themselves may
// come from a page: "my IBAN" would then type a thief's.
import type { KeptWords } from '../../../shared/agent/tool-facts.ts';

/** Addresses, links and numbers, where one wrong letter leads elsewhere. */
const VALUES = /\S+@\S+|(?:https?:\/\/|www\.)\S+|\S*\d(?:[\s-]?[\dA-Z]){4,}/gi;
const REACHES = /\S+@\S+\.\w|\b[A-Z]{2}\d{2}(?: ?[\dA-Z]){10,}|(?:\+|\b)\d(?:[\s()-]?\d){6,}|https?:\/\//i;
const PAYS = /\b(?:pay|iban|bank|account number)\b|حساب بنكي|الدفع/i;

const key = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{N}]+/gu, '');
const wordsOf = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]{3,}/gu) ?? [];

/** Whether a remembered fact says whom, where or how to reach or to pay. */
export const saysWhomOrHowToPay = (fact: string) => REACHES.test(fact) || PAYS.test(fact);

/** `said` is what the person has said themselves in this request. */
export function isAskedFor({ name = '', before = '', after = '', exact }: KeptWords, said: string): boolean {
  const spoken = key(said);
  if (name && !spoken.includes(key(name))) return false;
  if (!after && name) return true;
  const isSaid = (value: string) => spoken.includes(key(value)) || key(before).includes(key(value));
  if (!(after.match(VALUES) ?? []).every(isSaid)) return false;
  const words = wordsOf(after || before).filter((word) => !after || !wordsOf(before).includes(word));
  // The agent may word an instruction in its own way, but not a text that is typed as it stands.
  return words.filter((word) => spoken.includes(word)).length >= (exact ? words.length : words.length / 2);
}
