// The lines of a letter that end in a comma of their own: "Dear Sam," and "Best regards,".
import { anyOf } from '../../../../shared/text/word-sets.ts';

export const SIGNING_OFF = anyOf(`
  regards, wishes, sincerely, faithfully, truly, respectfully, yours, cheers, thanks, thank you, best, love,
  تحياتي, التحية, التحيات, شكرا, الشكر, التقدير, الاحترام`);
const GREETING = anyOf(
  'dear, hi, hello, hey, good morning, good evening, عزيزي, عزيزتي, مرحبا, أهلا, السلام, الأستاذ, الأستاذة, السيد, السيدة',
);
const OWN_COMMA = new RegExp(
  String.raw`^\s*${GREETING}(?!\p{L})|(?:^|\s)${SIGNING_OFF}(?: \S+){0,2}[,،]$`,
  'iu',
);

export const isOfLetter = (line: string) => OWN_COMMA.test(line);
