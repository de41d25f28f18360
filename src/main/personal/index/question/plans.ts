// Whether a question is about what is to come, such as "what's on my calendar on Friday?".
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { arabicWords, padded } from './arabic-phrases.ts';

const TELLS_OF_THE_PAST = wholeWords(
  'did|was|were|had|said|told|agreed|decided|discussed|mentioned|promised|happened|went|wrote|noted|dictated|(?<!the )last',
  String.raw`from (?:\w+ )?\w+day(?:'?s)?(?! (?:to|until|till|through))`,
);
const TELLS_OF_PLANS = wholeWords(
  "calendar|agenda|appointments?|reminders?|schedule|deadlines?|due|free|busy|available|upcoming|coming up|happening|planned|what'?s on|when is|when'?s",
  "do (?:i|we) (?:have|need)|have (?:i|we) got|(?:am i|are we|is there|are there|i'm|we're|will|should|going to)",
);
const UNTIL_A_DAY = wholeWords(String.raw`(?:by|for|until|till|before) (?:next |this )?\w+day`);
const PLANS_AR = arabicWords(
  ...splitWords(`عندي عندنا لدي لدينا ورايا ميعاد مواعيد مواعيدي موعد موعدي معادي فاضي مشغول التقويم الكالندر
`),
);

export function asksOfPlans(question: string): boolean {
  return (
    (TELLS_OF_PLANS.test(question) && !TELLS_OF_THE_PAST.test(question)) ||
    UNTIL_A_DAY.test(question) ||
    PLANS_AR.test(padded(question))
  );
}
