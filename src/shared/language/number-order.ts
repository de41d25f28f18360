// A line that runs from right to left puts the groups of "+20 100 123 4567" in reverse, and the signs of "-3%" and "£2" behind them.

/** Its code may stand in brackets: "(02) 2735 0134". */
const PHONE_OR_DATE = String.raw`(?:\((?=\+?\p{Nd}{1,4}\)))?[+0٠][\p{Nd}() .-]{6,}\p{Nd}`;
/** "9555 0148", but not two years. */
export const IN_GROUPS = String.raw`(?:\(\p{Nd}{2,3}\) ?)?(?!(?:19|20)\d\d[ -](?:19|20)\d\d(?!\d))(?=(?:[ -]?\p{Nd}){7,})\p{Nd}{2,5}(?:[ -]\p{Nd}{2,5})+`;
/** "4471-22" behind "رقم", or behind "رقم الفاتورة:": the name of something, also where it is short. */
const NAMED = String.raw`(?<=رقم(?:\p{L}|(?: \p{L}+){0,2}):? )\p{Nd}+(?:[ /-]\p{Nd}+)+(?!\p{Nd}|[.,]\p{Nd})`;
/** With the letters behind it: "$1.2M", "-3°C". */
const WITH_SIGN = String.raw`(?:[+\-−]|[+\-−]?\p{Sc})\d(?:[\d.,]*\d)?(?:%|°?\p{Script=Latin}*)`;
const NUMBER = new RegExp(
  String.raw`(?<![\p{L}\p{N}.,/+-])(?:${NAMED}|${PHONE_OR_DATE}|${IN_GROUPS}|${WITH_SIGN})`,
  'gu',
);

/** The text in pieces, of which every second one is a number that has to keep its own order. `before` stands in front of the text. */
export function aroundNumbers(text: string, before = ''): string[] {
  const whole = before + text;
  const pieces: string[] = [];
  let end = before.length;
  for (const { 0: number, index } of whole.matchAll(NUMBER)) {
    if (index < end) continue;
    pieces.push(whole.slice(end, index), number);
    end = index + number.length;
  }
  return [...pieces, whole.slice(end)];
}
