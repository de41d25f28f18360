// The direction in which paragraphs and letters of a Word document run. Word wants the traits of both in their order.
import { isRtl } from '../../../../shared/language/direction.ts';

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
export const lettersRunning = (look: string, fromRight: boolean): string =>
  look.replace(RTL, '').replace(BEHIND_RTL, fromRight ? '<w:rtl/>' : '');

/** Which way a text is to run; undefined where it has no letters. */
export const runsFromRight = (text: string): boolean | undefined =>
  /\p{L}/u.test(text) ? isRtl(text) : undefined;

/** A whole `w:p`. */
export function turned(paragraph: string, fromRight: boolean): string {
  const [whole = '', open = '', look = ''] =
    /^(<w:p(?:\s[^<>]*)?>)(?:<w:pPr>([^]*?)<\/w:pPr>|<w:pPr\/>)?/.exec(paragraph) ?? [];
  if (IS_TURNED.test(look) === fromRight) return paragraph;
  const own = look.replace(BIDI, '').replace(BEHIND_BIDI, fromRight ? '<w:bidi/>' : '<w:bidi w:val="0"/>');
  const runs = paragraph
    .slice(whole.length)
    .replace(
      RUN_LOOK,
      (_, run: string, letters = '') => `${run}<w:rPr>${lettersRunning(letters, fromRight)}</w:rPr>`,
    );
  return `${open}<w:pPr>${own}</w:pPr>${runs}`;
}
