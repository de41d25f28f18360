// The word tables by which the user's lives are told apart.
import { anyOf, wordSet } from '../../../../shared/text/word-sets.ts';

/** A title with one of these names a topic and no business. */
export const GENERIC = wordSet(`
  the a an and of for my our ai app lab team agency research strategy pricing price prices size rights negotiation
  context turnaround method runs collection plan plans notes ideas infrastructure architecture capabilities
  transcription production budget tax client clients customer customers marketing sales meeting project business
  company`);

/** Said in every business, so they point to none. */
export const COMMON = wordSet(`
  the a an and or of for to in on at by with from is are was be this that it as we our you your they their client
  clients customer customers price prices plan plans team project projects meeting meetings email emails call calls
  post posts content marketing sales business company product products service services work task tasks month week
  year today new`);

const ENGLISH = `wife, husband, son, daughter, kid, kids, children, mom, mum, mother, dad, father, parent, parents,
  brother, sister, family, grandma, grandpa, friend, friends, girlfriend, boyfriend, fiance, fiancee, fiancé, fiancée,
  wedding, birthday, anniversary, doctor, dentist, clinic, hospital, pharmacy, medicine, gym, workout, diet, vacation,
  holiday, trip, flight, hotel, rent, landlord, groceries, grocery, recipe, dinner, homework, school, exam, personal,
  my life`;
const ARABIC = `زوجتي, زوجي, ابني, بنتي, ابنتي, أولادي, عيالي, ماما, بابا, أمي, امي, أبي, ابويا, أبويا, أخويا, أختي,
  اختي, عيلتي, عائلتي, صاحبي, صحابي, فرح, عيد ميلاد, دكتور, طبيب, عيادة, مستشفى, صيدلية, دوا, دواء, جيم, رياضة, دايت,
  أجازة, اجازة, إجازة, سفر, طيارة, فندق, إيجار, ايجار, بقالة, سوبر ماركت, عشا, عشاء, مذاكرة, امتحان, مدرسة, شخصي`;

/** A personal errand. In Arabic a conjunction, a preposition and the article may be joined in front. */
export const PERSONAL_WORDS = new RegExp(
  String.raw`(?<!\p{L})[وفبل]?(?:ال)?${anyOf(`${ENGLISH}, ${ARABIC}`)}(?!\p{L})`,
  'gu',
);
