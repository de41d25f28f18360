// The words with which people ask to be reminded or woken, in English and Arabic. Arabic is in the spelling of
// `normalizeArabic`, with "and" apart from its word.
import { oneOf, type Rule } from '../../times/grammar/rule.ts';

const listed = (phrases: string) =>
  phrases
    .split(',')
    .map((phrase) => phrase.trim())
    .filter(Boolean);

export function anyOfWords(...lists: readonly string[]): Rule<true> {
  return oneOf(new Map(lists.flatMap(listed).map((phrase) => [phrase, true])));
}

/** Every form of a verb with "me". With "us" only behind «ت»: «صحينا» and «فكرنا» also tell what we did ourselves. */
const withMe = (verb: string) => [
  `${verb}ني`,
  `${verb}يني`,
  ...['ني', 'يني', 'نا'].map((ending) => `ت${verb}${ending}`),
];
/** "Remind me" and its like */
export const ARABIC_REMIND = ['فكر', 'ذكر', 'دكر', 'نبه'].flatMap(withMe);
/** Before these words, what others do or did, and what nobody is to do. */
export const TELLING = [
  "not,never,don't,dont,doesn't,didn't,won't,no need,will,did,does,told,asked,said,who,he,she,they,his,her,their",
  'مش,مو,ما,لا,لم,لن,بلاش,بدون,من غير,قلت,قلتلها,قلتله,قال,قالت,طلبت,طلب',
];
export const ARABIC_WAKE = ['صح', 'صحي', 'قوم', 'فوق', 'فيق', 'ايقظ', 'قعد'].flatMap(withMe);
/** «تفكرني» is said to somebody wherever it stands, where «فكرني» is also "reminded me". */
export const ASKING_INSIDE = [
  'remind me',
  [...ARABIC_REMIND, ...ARABIC_WAKE].filter((form) => form.startsWith('ت')).join(),
];

/** Every way to say "don't let me": «متخلينيش», «ما تسيبني», «لا تدعني» */
const ARABIC_LET = ['خل', 'خلي', 'سب', 'سيب', 'سيبي', 'ترك', 'تركي', 'دع', 'دعي'].flatMap((letting) => [
  ...['مت', 'مات', 'ما ت'].flatMap((not) => [`${not}${letting}نيش`, `${not}${letting}ني`]),
  ...['لا ت', 'اوعي ت'].flatMap((not) => [`${not}${letting}ني`, `${not}${letting}نا`]),
]);
/** Every way to say "don't forget": «متنساش», «ما تنسي», «اوعي تنسي» */
export const ARABIC_REMEMBER = ['مت', 'مات', 'ما ت', 'لا ت', 'اوعي ت', 'اوعا ت'].flatMap((not) =>
  ['نساش', 'نسيش', 'نسي', 'نسا', 'نس'].map((forget) => `${not}${forget}`),
);
export const ARABIC_FORGET = ARABIC_LET.flatMap((verb) =>
  ['انسي', 'انسا', 'انساه', 'انساها', 'انساهم', 'ننسي', 'ننساه', 'ننساها'].map(
    (forget) => `${verb} ${forget}`,
  ),
);

export const REMIND = [
  'remind me,remind us,remind to me,reminding me,ping me,nudge me,give me a nudge,give me a heads up,give me a ping,give me a buzz,be reminded,advise me,warn me,poke me,nag me,alert me,notify me',
  "don't forget to remind me,don't let me forget,dont let me forget,do not let me forget,never let me forget,don't let me miss,help me remember,help me to remember,don't forget to,dont forget to,remember to",
  "make sure i don't forget,make sure i dont forget,make sure i remember,make sure that i don't forget",
  ARABIC_REMIND.join(','),
  'متنسنيش,متنسينيش,ما تنسنيش,ما تنسينيش,ماتنسنيش,ماتنسينيش,لا تنسيني,لا تنسني,تنبيهي,تذكيري',
  ARABIC_FORGET.join(','),
  'اوعي تنسيني,اوعي انسي,ساعدني اتذكر,ساعدني افتكر,عايز افتكر,عاوز افتكر,لازم افتكر,لازم اتذكر,ابغي اتذكر',
];
export const WAKE = [
  "wake me up,wake up me,wake me,wake us up,get me up,get me out of bed,alarm me,sound the alarm,don't let me sleep past,don't let me oversleep",
  'متخلينيش انام بعد,ماتخلينيش انام بعد,لا تخليني انام بعد',
  [...ARABIC_WAKE, ...ARABIC_WAKE.map((verb) => `${verb} من النوم`), 'اصحيني'].join(','),
];
/** Who says at what hour they have to be up wants to be woken. */
export const GET_UP = [
  ['need to', 'have to', 'must', 'want to', 'gotta', "'ve got to", 'should']
    .flatMap((need) => ['wake up', 'get up', 'be up', 'be awake'].map((up) => `i ${need} ${up}`))
    .join(','),
  ['عايز', 'عايزه', 'عاوز', 'عاوزه', 'لازم', 'محتاج', 'محتاجه', 'ابي', 'ابغي', 'بدي', 'اريد ان', 'يجب ان']
    .flatMap((need) => ['اصحي', 'اقوم', 'اقعد', 'افيق', 'استيقظ'].map((up) => `${need} ${up}`))
    .join(','),
];
/** «صحيني ابني» tells who woke the speaker: the past is written like the request. */
export const WOKEN_BY = [
  'ابني,بنتي,ولدي,ولادي,اولادي,عيالي,ماما,امي,والدتي,بابا,ابويا,ابوي,والدي,اخي,اخويا,اخوي,اختي',
  'زوجي,زوجتي,جوزي,مراتي,مرتي,جدي,جدتي,جاري,جارتي,جارنا,صاحبي,صاحبتي,صديقي,صديقتي',
  'الولد,الولاد,الاولاد,العيال,البنت,الطفل,البيبي,الجار,الجيران,الكلب,القطه,الديك,كلب,قطه,ديك',
  'صوت,الصوت,جرس,الجرس,التليفون,الموبايل,الهاتف,الجوال,الرعد,الدوشه,بكاء,عياط,وجع,الوجع',
];
/** Requests only when a time stands right beside them: "tell me at five". */
export const TELL = [
  'tell me,ask me,let me know,give me a shout,say me',
  'قولي,قوليلي,قلي,قوللي,قولولي,قل لي,قولي لي,قول لي,خبرني,خبريني',
];

export const SET = [
  'set,set up,new,get,get me,create,make,add,put,start,schedule,give',
  'ضيف,ضيفي,ضيفلي,اضف,اعمل,اعملي,اعمللي,اعمل لي,اضبط,اضبطلي,اضبط لي,اظبط,اظبطلي,ظبط,ظبطلي,ضبط,ضبطلي,حط,حطلي,حط لي,حطي,ضع,ضعي,ضع لي',
  'شغل,شغلي,شغل لي,ركب,سجل,سجل لي,سوي,سوي لي,سولي,احسبلي,احسب لي,ابدا',
];
/** "I need a reminder" asks for one when it says when. */
export const WANT = ['want,need', 'احتاج,عايز,عاوز,عايزه,عاوزه,محتاج,محتاجه,ابي,ابغي,اريد,بدي'];
export const ARTICLE = [
  'a,an,the,my,me a,me an,me,another,one,two,three,a couple of,for me,for me an,for me a',
  'لي',
];
export const REMINDER = ['reminder,reminders', 'تذكير,التذكير,تذكيرا,ريمايندر,الريمايندر,ريميندر,الريميندر'];
/** "Count forty minutes for me" */
export const COUNT_DOWN = ['count down from,count down,count,time me,time', 'احسبلي,احسب لي,احسب,عد لي,عدلي'];
export const ALARM = ['alarm,alarms,wake up alarm,wake up call', 'منبه,المنبه,منبها,منبهين,الارم,الالارم,الارمه'];
export const TIMER = [
  'timer,timers,egg timer,kitchen timer,countdown,stopwatch,on the clock',
  'تايمر,التايمر,موقت,الموقت,موقتا,عداد',
];

/** What people have at a day and an hour. */
export const APPOINTMENTS = [
  'appointment,meeting,interview,call,check up,checkup,event,evening,workshop,rehearsal,training,exam,test,lesson,class,session,viewing,visit,booking,reservation',
  'flight,train,party,wedding,dinner,lunch,breakfast,brunch,date,haircut,concert,match,game,dentist,doctor,physio,vet',
  'موعد,ميعاد,معاد,الموعد,الميعاد,المعاد,موعدي,ميعادي,معادي,اجتماع,الاجتماع,اجتماعي,مقابله,المقابله,انترفيو,مكالمه,المكالمه,كشف,الكشف',
  'امتحان,الامتحان,امتحاني,اختبار,الاختبار,درس,الدرس,حصه,الحصه,جلسه,الجلسه,حجز,الحجز,طياره,الطياره,طيارتي,رحلتي,عزومه,فرح,حفله,دكتور,الدكتور,دكتوره,طبيب,الطبيب',
];
export const HAVING = [
  "i have a,i have an,i have my,i have the,i've got a,i've got an,i've got my,i got a,i got an,we have a,we have an",
  'عندي,عندنا,لدي,لدينا,ورايا,معايا',
];

/** What may stand before a request in its own sentence. Anything else, such as "not", makes it none. */
export const LEADS = [
  'please,pls,ok,okay,hey,hi,dorvane,can,could,would,will,you,kindly,just,now,also,then,plus,but,oh,well,i,we,need,want,have',
  "must,gotta,got,like,i'd,i'll,to,so,and,yes,yeah,right,ah,um,uh,go ahead,maybe,that,let's say,it's,it is,that's,that is,actually,again,it,later,i should,i better,mind,if you could,if you can,if possible",
  'لازم,ضروري,خلي بالك,طب,ايوه,اه,انا,و النبي,و حياتك,عشان خاطري,هل,يمكنك,تقدر,تقدري,اريد,محتاج,لو سمحت,لو سمحتي,من فضلك,بليز,ممكن,يا ريت,ياريت,يا,عايزك,عاوزك,عايز,عاوز,ابغاك,ابغي,ابيك,ابي,بدي,بدي ياك,اريدك',
  'بقولك ايه,بقولك,اقولك,بص,بصي,شوف,شوفي,يرجي,الرجاء,نرجو,رجاء',
  'تكفي,تكفين,تكفون,الله يخليك,الله يخليكي,ب الله,ب الله عليك,ب الله عليكي,لطفا,اسمع,اسمعي,معلش',
  'ارجو,ارجوك,ان,كده,لو,دورفين,طيب,يلا,بقي,ابقي,و,كمان,وبعدين,بعدين,خلاص,اوك,ماشي,يعني,بس,رجاء,الحين,دلوقتي',
];
/** What may stand behind a time that ends the request. */
export const CLOSINGS = [
  "that'd be great,that would be great,that'd be lovely,that'd be good,if you can,if possible",
  'please,pls,thanks,thank you,now,ok,okay,dorvane,cheers,will you,would you,can you,could you,you can,sharp,later,too,as well',
  'من دلوقتي,من الحين,من الان,من هلا,من هلق,ابتداء من دلوقتي',
  'هلق,هلا,لو سمحت,لو سمحتي,من فضلك,شكرا,بقي,ابقي,يلا,كده,كدا,بس,الله يعافيك,ب الله عليك,رجاء,يا ريت,الحين,دلوقتي',
];
/** Behind these a new sentence may begin without a mark. */
export const JOINERS = ['and,so,then,plus,but', 'و,ف,بعدين,وبعدين'];

/** "Remind me what he said" asks. */
export const ASKING = [
  "what,who,whom,whose,how,which,where,why,when,if i,if we,what's,who's",
  'ايه,مين,فين,امتي,ليه,ازاي,ماذا,من هو,اين,متي,كيف,وش,شو,ايش',
];
/** What stands for something that was named before. */
export const PRONOUNS = [
  'it,that,this,them,one,about it,about that,about this,of it,of that,of this',
  'بيه,بيها,فيها,فيه,به,بها,بده,بدي,بكده,بهم,ب ده,ب دي,ب كده,ب ذلك,بذلك,ذلك,ب هذا,بهذا,ب الموضوع,ب الموضوع ده',
];
/** Before what is to be done. */
export const PURPOSE = [
  'to,that,about,of,for to,for,for me to,so that,so,in order to,that i have to,that i must,that i must to,that i need to',
  'ان,اني,انه,عشان,علشان,لكي,كي',
];

/** What opens a time: left before what is to be done, it was not understood. */
export const UNREAD = [
  'at,on,in,by,before,after,until,till,every,each,when,whenever,once,as soon as,while,if,this,next,last,the next,the last',
  'early,late,later,back,forward,around,or,except,but,unless',
  'قبل,بعد,كل,يوم,اول,اخر,لما,عند,حين,عندما,في,نفس,زي,وقت,حوالي,اذا,لو,الا,ما عدا,بعدين,ساعه,الساعه,اسبوع,و انا,او,ولا',
];

/** Without a time these say when, though no clock can tell: "when I get home". */
export const CONDITIONS = [
  'when,whenever,once,as soon as,until,till,unless,on his birthday,on her birthday,on their birthday,on my birthday',
  'لما,اول ما,حين,حينما,عندما,بعد ما,بعدما,قبل ما,قبلما,لحد ما',
];
/** What has no hour: "at the usual time" */
export const TIME_NOUNS = [
  "time,hour,o'clock,day,week,month",
  'الوقت,وقته,وقتها,ميعاد,الميعاد,ميعاده,ميعادها,المعاد,معاده,معادها,الموعد,موعده,موعدها',
];

/** The Arabic ones, before which "and" is written together with the word. */
export const KNOWN_WORDS: ReadonlySet<string> = new Set(
  [
    REMIND,
    WAKE,
    TELL,
    COUNT_DOWN,
    PRONOUNS,
    SET,
    ARTICLE,
    REMINDER,
    ALARM,
    TIMER,
    LEADS,
    CLOSINGS,
    ASKING,
    PURPOSE,
    UNREAD,
  ]
    .flat()
    .flatMap(listed)
    .flatMap((phrase) => phrase.split(' ')),
);
