// Lets paragraphs and letters of a Word document run from right to left. Word wants the traits of both in their order.

const IS_TURNED = /<w:bidi(?: w:val="(?:1|true|on)")?\/>/;
const BIDI = /<w:bidi\b[^<>]*\/>/;
const BEHIND_BIDI =
  /(?=<w:(?:adjustRightInd|snapToGrid|spacing|ind|contextualSpacing|mirrorIndents|suppressOverlap|jc|text(?:Direction|Alignment|boxTightWrap)|outlineLvl|divId|cnfStyle|rPr|sectPr|pPrChange)\b)|$/;
const RTL = /<w:rtl\b[^<>]*\/>/;
const BEHIND_RTL = /(?=<w:(?:cs|em|lang|eastAsianLayout|specVanish|oMath|rPrChange)\b)|$/;
/** The beginning of a run, and its traits. */
export const RUN_LOOK =
  /(<w:r(?:\s[^<>]*)?>)(?:<w:rPr>((?:<w:rPrChange\b[^]*?<\/w:rPrChange>|(?!<\/w:rPr>)[^])*)<\/w:rPr>|<w:rPr\/>)?/g;

/** `look` is what stands in a `w:rPr`. */
export const lettersRunning = (look: string, isRtl: boolean): string =>
  look.replace(RTL, '').replace(BEHIND_RTL, isRtl ? '<w:rtl/>' : '');

/** A whole `w:p`. */
export function turned(paragraph: string): string {
  const [whole = '', open = '', look = ''] =
    /^(<w:p(?:\s[^<>]*)?>)(?:<w:pPr>([^]*?)<\/w:pPr>|<w:pPr\/>)?/.exec(paragraph) ?? [];
  if (IS_TURNED.test(look)) return paragraph;
  const own = look.replace(BIDI, '').replace(BEHIND_BIDI, '<w:bidi/>');
  const runs = paragraph
    .slice(whole.length)
    .replace(
      RUN_LOOK,
      (_, run: string, letters = '') => `${run}<w:rPr>${lettersRunning(letters, true)}</w:rPr>`,
    );
  return `${open}<w:pPr>${own}</w:pPr>${runs}`;
}
