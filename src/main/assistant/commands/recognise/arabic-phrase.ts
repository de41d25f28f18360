// An Arabic utterance in the one form that the tables of commands are written in.
import { normalizeForMatch, withoutArticle } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, wordSet } from '../../../../shared/text/word-sets.ts';

const MAX_FILLERS = 4;
const FILLER_START = new RegExp(
  `^${anyOf('يلا, طيب, طب, خلاص, ممكن, لو سمحت, من فضلك, عايزك, ابيك, ابغاك, يا ريت')} `,
);
const FILLER_END = new RegExp(` ${anyOf('لو سمحت, من فضلك, بقي, يلا, كده, دلوقتي, الحين, هلا')}$`);
/** How much and how fast. Behind a bare verb it tells somebody: «ارجع بسرعة», «استنى شوية». */
const HOW_MUCH_END = new RegExp(`(?: ${anyOf('شويه, شوي, كمان, حبه, بسرعه, كتير, قليلا, اكتر, اكثر')})+$`);
const A_BIT_WITHIN = / (?:شويه|شوي)(?= )/g;

/** "This" and "for me", which say nothing of what is to be done, and the article that stands before a Latin word. */
const POINTERS = wordSet('ده دي دا دول هذا هذه هذي ذا ذي هاي هاد هيدا هيدي ال لي ليا');
/** "عالتاب" is "على التاب". */
const JOINED_ON = /(?<!\S)عال(?=\S{3})/g;
/** Gulf and Levantine speakers join it to the noun: «هالتبويب». */
const JOINED_POINTER = /^هال(?=..)/;
/** "Paste", "cancel" and "which" only begin like an article. */
const BEGINS_WITH_AL = /^(?:ال(?:صق|زق|تقط|غي?(?!.{3}))|اللي$)/;
/** "Do a copy", "take a screenshot": the other word says what. */
const LIGHT_VERB = /^(?:اعمل|عمل|سو|سوي|خد|خذ|هات|اديني|عطني)(?:ي)?(?:لي)? (?=\S)/;

/** What an English verb is done to: «اعمل lock للشاشة» is "lock the screen". */
const DONE_TO = new Map([
  ['صوت', 'the sound'],
  ['صفحه', 'the page'],
  ['تاب', 'the tab'],
  ['ملف', 'the file'],
  ['شباك', 'the window'],
  ['نافذه', 'the window'],
  ['كلام', 'it'],
  ['نص', 'it'],
]);
const ENGLISH_VERB = /^([a-z]+(?: [a-z]+)?) (?:لل?)?(\S+)$/;

/** «الشباك» is the one in the wall, and «الشباك ده» the one on the screen. */
const THIS_WINDOW = /(?<!\S)(?:هالشباك|الشباك (?:ده|دا|هذا|هاد|هيدا)|(?:هذا|هاد|هيدا) الشباك)(?!\S)/;

/** «المتحدد», «اللي ظللته» and «المظلل» are what is selected. */
const SELECTED =
  /(?<!\S)(?:(?:اللي|يلي) )?(?:(?:انا )?(?:حدد|ظلل|علم|اختر|اخترت)ت(?:[هو]|ها)?(?: عليه(?:ا)?)?|مت?حدده?|مت?ظلله?|متعلم(?: عليه)?|(?<=من )تحديد)(?!\S)/g;
/** «اللي محيتو», «اللي اتمسح» and «اللي انحذفت»: what was just done. */
const JUST_DONE =
  /(?<=(?:^| )(?:اللي|يلي) )(?:(?:مسح|محي|حذف|شل|شيل|كتب|عمل|سوي|غير|عدل|ضف|ضيف)ت(?:[هو]|ها|هم)?|[اي]?[تن](?:مسح|محي|محا|حذف|شال)ت?)(?!\S)/g;

/** Without fillers, in the spelling of `normalizeForMatch`. */
export function arabicWords(text: string): string {
  let phrase = normalizeForMatch(text);
  for (let round = 0; round < MAX_FILLERS; round++)
    phrase = phrase.replace(FILLER_START, '').replace(FILLER_END, '');
  const asked = phrase.replace(HOW_MUCH_END, '').replace(A_BIT_WITHIN, '');
  return asked.includes(' ') ? asked : phrase;
}

/** And without articles, "this" and verbs that say nothing. «سوي الـ copy» is "copy". */
export function arabicPhrase(text: string): string {
  const words = splitWords(arabicWords(text).replace(THIS_WINDOW, 'نافذه').replace(JOINED_ON, 'علي '))
    .filter((word) => !POINTERS.has(word))
    .map((word) => (BEGINS_WITH_AL.test(word) ? word : withoutArticle(word.replace(JOINED_POINTER, ''))));
  return words
    .join(' ')
    .replace(LIGHT_VERB, '')
    .replace(ENGLISH_VERB, (said, verb: string, noun: string) => {
      const object = DONE_TO.get(noun);
      return object ? `${verb} ${object}` : said;
    })
    .replace(SELECTED, 'محدد')
    .replace(JUST_DONE, 'عملته')
    .replace(/(?<!\S)يلي(?!\S)/g, 'اللي');
}
