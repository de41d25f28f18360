// A name within a text, and in lists of names.
import { isSameName } from '../../../../shared/language/names.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';

/** "Speaker 2" stands for somebody whose name is not known. */
const LABEL = /^speaker ?\d+$/i;

export function isSpeakerLabel(name: string): boolean {
  return LABEL.test(name.trim());
}

/** Replaces the old name where it stands as a word: "Ana", but not "Anabel". */
export function relabel(text: string, oldName: string, newName: string): string {
  const name = oldName.trim();
  if (!name) return text;
  const word = new RegExp(String.raw`(?<![\p{L}\p{N}])${escapeRegExp(name)}(?![\p{L}\p{N}])`, 'gu');
  return text.replace(word, () => newName);
}

/** Labels are nobody's name, and each name is kept once. */
export function withAlias(aliases: readonly string[], name: string): string[] {
  const isKnown = aliases.some((alias) => isSameName(alias, name));
  return !name.trim() || isSpeakerLabel(name) || isKnown ? [...aliases] : [...aliases, name];
}
