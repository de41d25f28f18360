// An Arabic noun with its number: "دقيقتين", "3 دقائق", "11 دقيقة".

/** The first two say their number themselves, in the case that the sentence asks for. */
export type ArabicForms = readonly [one: string, two: string, threeToTen: string, more: string];

export const ARABIC_MINUTES: ArabicForms = ['دقيقة', 'دقيقتين', 'دقائق', 'دقيقة'];

export function countedArabic(count: number, [one, two, threeToTen, more]: ArabicForms): string {
  if (count === 1) return one;
  if (count === 2) return two;
  const rest = count % 100;
  if (rest >= 3 && rest <= 10) return `${count} ${threeToTen}`;
  // After whole hundreds the noun has no ending: "11 يومًا", but "100 يوم".
  return `${count} ${rest > 10 ? more : more.replace(/ًا$/, '')}`;
}
