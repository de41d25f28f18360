// Joins the marks that were said to the words around them. Until then these characters stand beside such a mark.

export const JOIN_LEFT = '\u0011';
export const JOIN_RIGHT = '\u0012';

const OWN_MARK = '[.,!?;:…،؟؛]';
/** The recogniser punctuates what it hears: "Is it ready? Question mark." holds two marks too many. */
const OWN_MARKS_BEFORE = new RegExp(
  String.raw`(?<![ \t${JOIN_LEFT}]|${OWN_MARK})(?:[ \t]|(?<!\b\w\.\w)${OWN_MARK})+(?=${JOIN_LEFT}${OWN_MARK})`,
  'g',
);
const OWN_MARKS_AFTER = new RegExp(`(${JOIN_LEFT}${OWN_MARK})${OWN_MARK}+`, 'g');
const BLANKS_AT_JOIN = new RegExp(String.raw`(?:,?[ \t])?${JOIN_LEFT}|${JOIN_RIGHT}[ \t]?`, 'g');

export function joinSpokenMarks(text: string): string {
  return text.replace(OWN_MARKS_BEFORE, '').replace(OWN_MARKS_AFTER, '$1').replace(BLANKS_AT_JOIN, '');
}
