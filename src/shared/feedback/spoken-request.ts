// Tells a dictation that asks to give feedback from one that merely mentions it.
import { anySpelling } from '../language/arabic.ts';
import { collapseSpaces } from '../text/strings.ts';

const MAX_CHARS = 60;

const ENGLISH = new RegExp(
  [
    '^(?:(?:hey|ok|okay|so|um|uh)[ ,]+)?',
    '(?:dorvane[ ,]+)?',
    "(?:i have|i['’]ve got|i got|(?:(?:i want to|let me) )?(?:give|send|leave)) ",
    '(?:(?:some|a|a bit of|my) )?feedback',
    '(?: (?:for|about|on) dorvane)?$',
  ].join(''),
  'i',
);

const ARABIC = new RegExp(
  anySpelling(
    [
      '^(?:يا )?',
      '(?:دورفين )?',
      '(?:عندي|معايا|(?:عايزه?|عاوزه?|بدي|ابغي|اريد|اريد ان) (?:اقول|ابعت|اعطي|ارسل|ارسال)) ',
      '(?:ملاحظه|ملاحظات|ملاحظاتي|فيدباك|رايي?)',
      '(?: (?:على|عن) دورفين)?$',
    ].join(''),
  ),
);

const CLOSING_MARKS = /(?<![.!?,،؟…])[.!?,،؟…]+$/;
const OPENING_MARKS = /^[\s,،]+/;

export function isFeedbackRequest(text: string): boolean {
  const spoken = collapseSpaces(text.trim().replace(CLOSING_MARKS, '').replace(OPENING_MARKS, ''));
  return spoken.length <= MAX_CHARS && (ENGLISH.test(spoken) || ARABIC.test(spoken));
}
