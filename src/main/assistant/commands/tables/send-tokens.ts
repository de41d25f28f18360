// The words that mean "send", and what a recogniser hears in the silence after them.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { forms } from '../../../../shared/text/phrase-forms.ts';

export const ARABIC_SEND =
  'ابعت, ابعتها, ابعته, ابعتيها, ابعتيه, ارسليها, ارسليه, ابعتهم, ابعث, ابعثها, أرسل, أرسلها, أرسله, إرسال, سيند';

/** How sure it is that the words ask to send. */
export const SEND_RANK = { canon: 4, fuzzy: 3, arabic: 2, sent: 1 };
export type SendStrength = keyof typeof SEND_RANK;

export interface SendToken {
  words: string[];
  /** "enter" alone never sends, but may follow words that do. */
  strength: SendStrength | 'enter';
}

function tokens(strength: SendToken['strength'], bases: string, ...endings: string[]): SendToken[] {
  return bases.split(',').flatMap((base) =>
    ['', ...endings].map((ending) => ({
      strength,
      words: splitWords(normalizeForMatch(`${base} ${ending}`)),
    })),
  );
}

/** Most words first. */
export const SEND_TOKENS = lazy(() =>
  [
    ...tokens(
      'canon',
      'send, submit, send it, send this, send that, send the message, send the msg, submit it, submit this',
      'now',
      'again',
    ),
    ...tokens('canon', 'press enter, hit enter, press return, hit return, press send, hit send'),
    ...tokens(
      'canon',
      'دوس إنتر, دوسي إنتر, اضغط إنتر, اضغطي إنتر, دوس enter, دوسي enter, اضغط enter, اضغطي enter, كبوس enter, كبسي enter, كبوس إنتر, كبسي إنتر',
    ),
    ...tokens(
      'fuzzy',
      'sindit, sendit, sindid, sendid, sended, sinded, sendet, sind it, sind id, sen it, send hit, send message',
      'now',
      'again',
    ),
    ...tokens('sent', 'sent it'),
    ...tokens(
      'arabic',
      `${ARABIC_SEND}, وابعت, وابعتها, وابعته, وأرسل, وأرسلها`,
      'دلوقتي',
      'الحين',
      'الآن',
      'يلا',
      'بقى',
    ),
    ...tokens(
      'arabic',
      ['ابعت', 'ابعث', 'أرسل', 'ارسلي', 'ابعتي']
        .flatMap((verb) => ['الرسالة', 'المسج', 'الماسدج'].map((thing) => `${verb} ${thing}`))
        .join(),
      'دلوقتي',
      'الحين',
      'الآن',
    ),
    ...tokens('enter', 'enter'),
  ].toSorted((first, second) => second.words.length - first.words.length),
);

// The rest is compared with normalised text.

/** "Send it" as an Arabic recogniser writes it. */
export const ARABIC_ECHO = forms('سندت [ات]; سند ات; سنت ات');

export const HALLUCINATION = forms(
  `thank you [so much|very much] [for (watching|listening)]; thanks [for (watching|listening)];
   bye [bye]; goodbye; you; see you [next time|later]; [please] subscribe;
   شكرا [لكم|جزيلا|للمشاهده]; اشتركوا في القناه; مع السلامه; ترجمه نانسي قنقر`,
);
