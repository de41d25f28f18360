// What people say to a question or to a working agent, phrase by phrase: in lower case, without apostrophes, and with
// Arabic in the spelling of `normalizeForMatch`.

export type Phrase =
  | 'yes'
  /** "Do it": a yes to a question, and nothing to an agent that is at work already. */
  | 'do'
  /** "That's fine": a yes, praise for work that goes on, and after a no only its reason. */
  | 'fine'
  | 'no'
  /** "Maybe later": a no, unless the question can stay open. */
  | 'later'
  /** "I don't want it": a no, but for something that is to be deleted. */
  | 'unwanted'
  /** "Never mind": turns a question down, and ends work that goes on. */
  | 'drop'
  /** «خلاص»: the same when it is all, and "well then" ahead of anything else. */
  | 'settled'
  | 'stop'
  | 'wait'
  | 'go on'
  | 'thanks'
  /** "Cancel it": the same, unless the question asks whether to cancel something. */
  | 'cancel it'
  /** Without "it", it may also be the question that is to go. */
  | 'cancel'
  /** Says nothing of its own. */
  | 'filler'
  | Act;

/** What a question can be about. "Delete them" agrees only to a deletion. */
export type Act = 'delete' | 'pay' | 'save' | 'invite' | 'move';

const IT =
  '((it|this|that|them|these|those) [all|both]|everything|(all|both) [of] [(it|this|that|them|these|those)])';
const NOW = '[now|right now|off|again|already|straight away|right away|immediately|at once|then]';
/** What the agent is at. */
const THE_WORK = '((the|this|that) (task|work|request|search))';
const A_MOMENT = '(a|one|just a) (minute|moment|second|sec|bit)';
const ALL_AR = '[كله|كلها|كلهم|كل حاجه|كل شي|كل شيء|الكل|جميعا|ده|دي|دول|ذلك|هذا|لي]';
/** «مش هبعتها», «ما رح ابعتها» */
const WONT_AR = ['بعت~', 'بعث~', 'رسل~', 'دفع~', 'مسح~', 'حذف~', 'شتري~', 'حجز~', 'عمل~', 'نشر~', 'لغي~'];
const WONT_DO_AR = `(مش|مو|ما) (${WONT_AR.map((verb) => `ه${verb}`).join('|')}); (ما|مش|مو) (رح|راح) (${WONT_AR.map((verb) => `ا${verb}`).join('|')}); ماني مرسل~`;
const ANYTHING_AR = '[حاجه|شي|شيء|ده|دي]';
/** «متبعتهاش», «ماتمسحش» */
const DONT_AR = ['بعت', 'بعث', 'رسل', 'نشر', 'عمل', 'مسح', 'حذف', 'شيل', 'دفع', 'شتري', 'حجز', 'حفظ', 'لغي']
  .flatMap((verb) => [`مت${verb}~`, `مات${verb}~`])
  .join('|');
const VERBS_OF_SENDING_AR = '(تبعت~|تبعث~|ترسل~|تنشر~|تعمل~|تسوي~|تنفذ~)';

/** What the agent and anybody else are called alike: «وقف يا ابني» */
export const FRIENDLY_AR =
  'ابني|بنتي|اخويا|ولد|راجل|جماعه|دورفين|سيدي|ستي|اخي|اخوي|حبيبي|حبيبتي|باشا|ريس|معلم|عم|كبير|غالي|برنس';

/** «أنا هكتبه بنفسي» */
const I_WILL_AR = ['كتب~', 'عمل~', 'بعت~', 'دفع~', 'مسح~', 'حجز~', 'شتري~', 'كمل~', 'خلص~', 'رسل~', 'سوي~']
  .flatMap((verb) => [`ه${verb}`, `ب${verb}`, `رح ا${verb}`, `راح ا${verb}`])
  .join('|');

export const PHRASES: readonly (readonly [Phrase, string])[] = [
  [
    'yes',
    `yes; uh huh; mhm; okey dokey; yeah; yep; yup; yea; yah; aye; y; ok; okay; okey; sure; sure thing; alright; all right; correct; of course;
     absolutely; definitely; certainly; indeed; agreed; exactly; approved; confirmed; by all means; be my guest;
     if you must; you bet; for sure; totally; i said yes; (that would|thatd) be (great|good|nice|lovely|perfect|wonderful); i (agree|approve|confirm|do|think so|guess so|suppose so); im sure; im (happy|fine|okay|ok) with (that|it); no (problem|objection|objections) [here];
     ايوه; ايوا; ايو; اه; اها; اي; ايه نعم; اي نعم; نعم; بلي; اوكي; اوك; اوكيه; ماشي; طيب; (موافق|موافقه) [تماما|جدا|طبعا]; يلا بينا; اكيد; طبعا;
     بالطبع; بالتاكيد; بكل تاكيد; معاك حق; معك حق; حسنا; صح; صحيح; تم; يس; يب; [ايوه|ايوا|اه] (بالظبط|بالضبط); (هو ده|هي دي|هذا) [(المطلوب|اللي (عايزه|عاوزه|ابيه|ابغاه|بدي اياه))]; [انا] (موافق~|اوافق) [عليه|عليها|عليهم|علي (الدفع|الارسال|الحذف|المسح|الشراء|الحجز|الالغاء|ذلك|هذا|كده)]; انا موافق;
     ماشي الحال; لا تتردد; ما يخالف; اه يا ريت; يا ريت`,
  ],
  [
    'do',
    `please do; [of course] you can [(do|send) ${IT}]; do so; go; go right ahead; go for it; off you go; fire away; make it so; good to go; lets do ${IT}; go on then;
     go ahead [and (do|send) ${IT}]; do ${IT} ${NOW}; (approve|allow|confirm|send|post|publish|submit) [${IT}] ${NOW};
     يلا; يالله; تفضل~ (بالارسال|بارساله|بارسالها); [ا] توكل [علي الله]; اتوكل [علي الله]; وتوكل علي الله; توكلنا علي الله; سيند; علي (بركه|خيره) الله; خلها تروح; خليها تروح;
     (ابعت~|ابعث~|ارسل~|رسل~|طرش~|دز~|انشر~|نفذ~|اعمل~|سو~|سوي~|ودي~|اعتمد~) ${ALL_AR} [له|لها|لهم|ليه|ليها|ليهم|اله|الها]; بعتي~; بعتن; بعتهن;
     (ابعت~|ابعث~|ارسل~) (الرساله|الايميل|الميل|المسج); (اي|يلا|اكيد|طيب|ماشي) بعت~`,
  ],
  [
    'fine',
    `fine; why not; [i] (dont|do not|cant|cannot) see why not; that works [for me]; thatll work; sounds like a plan; thats the one; perfect; lovely; ideal; fine by me; (thats|its|that is|it is|thats all|all) (fine|perfect|right|good|great|ok|okay|correct);
     (sounds|looks|seems) (good|great|fine|right|perfect|ok|okay) [to me]; works for me;
     (مفيش|مافيش|ما في|ما فيه|لا) (مانع|مشكله) [عندي|لدي]; (معنديش|ماعنديش|ما عندي) (مانع|مشكله);
     تمام [كده|كذا|هيك|التمام]; (كده|كذا|هيك) (تمام|مضبوط|مظبوط|زين|منيح|ممتاز); ممتاز; زين; ايه زين; مظبوط; مضبوط; زي الفل; ميه [ب] ميه; ميه بالميه; كويس; كويسه; منيح; منيحه; (ليه|ليش) لا; (حلو|كويس|كويسه) كده; كده (حلو|كويس|كويسه); عادي; وماله; و ماله`,
  ],
  [
    'no',
    `no; n; nope; nah; (no|hell) (way|no); no chance; not on your life; [(thats|its|thats way|way)] too (much|expensive|dear|late|early|long|risky); not (now|yet|today|really|this one|that one|that|like that|this time); skip [${IT}];
     dont [you dare]; do not; (dont|do not|never) (do|send|post|publish|submit|approve|allow|delete|buy|order|pay|save|cancel) [${IT}|anything] [yet|now];
     (decline|deny|reject|refuse) [${IT}]; declined; denied; rejected;
     (absolutely|definitely|certainly|of course|surely|please|better|lets|rather|probably) not; (id|i would) rather (not|you didnt);
     i dont (think so|want (to|you to)); no need [to|for that]; not (to|for|with) (her|him|them|me|us); not necessary;
     لا; لاء; كلا; نو; اوعي; اياك; (غالي|غاليه|كتير|كثير) [(اوي|قوي|جدا|كتير|مره|وايد)]; ابدا; ابد; اطلاقا; (طبعا|اكيد|بالطبع) لا; لا (طبعا|اكيد); (مش|مو|ما) (عايز|عاوز|ابي|ابغي|بدي) (ابعت~|ارسل~|امسح~|احذف~|ادفع~|اشتري~); لسه; لسه (بدري|لا); بلاش [كده|ده|دي]; (خلها|خله|خلهم|خليها|خليه|خليهم) [مكانها|مكانه|مكانهم|زي ما (هي|هو|هم)]; (مش|مو) وقت~; (ابق|ابقي) (عليه|عليها|عليهم); ابقه; ابقها; ابقهم; (دفعت~|حجزت~|عملت~|مسحت~) خلاص; (مش|مو) (ده|دي|دول|هذا|هذي|هاد|هاي);
     (مش|مو|ليس) (دلوقتي|الحين|هالحين|هلا|هلق|الان); (غير|مش|مو|ماني) موافق~; ارفض~; رفض; مرفوض;
     (مش|مو) لازم; (مش|ما|مو) (هينفع|ينفع|بينفع|يصلح|بيصير|يصير); حرام [عليك]; ${WONT_DO_AR}; (مش|مو) (عايز~|عاوز~) (تروح|يروح|تتبعت|يتبعت); بلاش (ارسال|مسح|حذف|دفع|شراء|حجز|حفظ|الغاء|نشر); (ما|لا) (يحتاج|داعي); (مفيش|مافيش|ما له|ما في) (داعي|لزوم|لزمه);
     ملوش (داعي|لازمه|لزوم); (لا|ما|اوعي|اياك|اياك ان) ${VERBS_OF_SENDING_AR} [حاجه|شي|شيء|ده|دي];
     (خلي~|سيب~|اترك~) (زي|متل|مثل) ما (هو|هي|هم|كان~); (خلي~|اترك~|دع~) كما (هو|هي|هم|كان~); (اوعي|اياك|لا|ما) (تمسح~|تحذف~|تشتري~|تدفع~|تحجز~|تحفظ~|تلغي~|تكنسل~) [حاجه|شي|شيء|ده|دي];
     (${DONT_AR}) ${ANYTHING_AR}; (لا|ما|مش) (اوافق|موافق~); لست (موافق~|موافقا); لا محتاج~; خلي~ [(عندي|معي|معايا|موجود~|مكان~)]`,
  ],
  ['later', '[maybe] later; [خلي~|خلها|خله] بعدين'],
  [
    'unwanted',
    `(i|we) dont (want|need) ${IT} [anymore|any more]; (مش|مو|معدتش|مبقتش|ما عدت) (عايز~|عاوز~|محتاج~); (ما|لا|ما بقي|ما بقا|ما بقيت|ما عاد|ما عدت|لم اعد) (نحتاج~|ابي~|ابغي~|بدي~|اريد~|احتاج~) [(اياه|اياها|ياه|ياها|ياهم|ياهن|اليه|اليها|اليهم)]`,
  ],
  [
    'drop',
    `never mind; nevermind; forget [about] ${IT}; leave ${IT} [alone|be|out]; (drop|scrap|bin|scratch|abandon) ${IT};
     i (changed|have changed) my mind; ive changed my mind; leave ${IT} (to|with) me;
     (ill|i will) (do|finish|handle|take) ${IT} (myself|from here); dont bother [(with|about) ${IT}]; dont worry about ${IT};
     (انس~|انسي~) [الموضوع]; سيب~ [مكانه|مكانها|مكانهم]; [انا] (${I_WILL_AR}) [انا] (بنفسي|لوحدي|انا); سيبك [منه|منها|منهم|من (الموضوع [ده|هذا]|ده|دي|كده)]; فكك [منه|منها|من الموضوع]; اترك~ [عنك|مكانه|مكانها|مكانهم]; بطلت (بدي|ابي|ابغي|عايز~|عاوز~|اريد~) [ياه|ياها|ياهم|اياه|اياها]; دعك من ذلك; (سيب~|اترك~|خلي~) (عليا|علي);
     هونت; (مش|مو) مهم; (مش|مو|ما) (عايز~|عاوز~|ابي|ابغي|بدي) اكمل~; (غيرت|بدلت) رايي; رجعت في كلامي; بطلت [(خلاص|عنها|عنه)]; بطلنا; (عدلت|تراجعت|رجعت) عن (الفكره|رايي|الموضوع|ذلك|ده); صرفت النظر`,
  ],
  [
    'cancel it',
    `[go ahead and] cancel (${IT}|${THE_WORK}) ${NOW}; (الغيه|الغيها|الغيهم|الغيهن|الغه|الغها|الغهم|الغوه|الغوها|كنسله|كنسلها|كنسليه|كنسليها); (الغي~|الغ~|كنسل~) ((ما|اللي) (تفعل~|تعمل~|بتعمل~|تسوي~|عم تعمل~)|ده|دي|دول|كله|كلها|كلهم|كل شي|كل شيء|كل حاجه|الموضوع|المهمه|العمليه|الشغل [ده]|الحجز|الموعد|الميعاد|الاشتراك|الطلب|التحميل|التنزيل|البحث|الترجمه|الارسال|النقل)`,
  ],
  ['cancel', 'cancel; الغي~; الغ~; الغاء; كنسل~'],
  ['settled', 'خلاص; خلص'],
  [
    'stop',
    `[(can|could|will|would) you] stop [${IT}|there|right there|doing that|what youre doing] ${NOW}; halt; abort [${IT}]; quit [it]; cut it out;
     (stop|abort|end|kill) ${THE_WORK}; stop (working|searching|looking|trying) [on ${IT}];
     [thats|that is] enough [already]; (kill|cut|end) it; i said stop; (thatll|that will) do; pause [${IT}];
     (لا|ما) تكمل~; متكمل~; ماتكمل~; سيب~ اللي في (ايدك|ايديك); ممكن (توقف~|تقف~|تبطل~); وقف~ ${ALL_AR}; اوقف~ ${ALL_AR}; توقف~ [عن (ذلك|هذا)]; قف; اقف~; ستوب; (وقف~|اوقف~) (العمل|الشغل|المهمه|العرض|الحجز|البحث|الارسال|التحميل|الحذف|المسح|النقل|النسخ|الكتابه|الترجمه|الطلب|الشراء|الدفع|التلخيص|التنزيل|الترتيب|التحليل|المقارنه|التعديل|الرفع|التجهيز|التصدير|الرد) [ده|دي|هذا]; (كفايه|يكفي) [كده|كذا|هيك]; كفي; بس; بس (كده|كذا|هيك|خلاص); بطل~ [كده|ده]; (بطل~|وقف~) اللي (بتعمل~|عم تعمل~|تسوي~); اسكت~`,
  ],
  [
    'wait',
    `wait [up|there] [for] [${A_MOMENT}]; (hold|hang) on [${A_MOMENT}]; hold (it|off); pause for ${A_MOMENT}; ${A_MOMENT}; let me (think|see|check|look) [about it];
     (give|let) me (a|one) (minute|moment|second|sec);
     استني~; استنا~; انتظر~; اصبر~; ثانيه [واحده]; ثواني; لحظه [واحده]; دقيقه [واحده]; طول بالك; (خلني|خليني|سيبني|دعني) (افكر|اشوف)`,
  ],
  [
    'go on',
    `(keep|carry|go) on [going]; keep (going|trying|working|at it|it up); continue; proceed; resume; (dont|do not) stop; take your time;
     كمل~ [شغل~|شغلك]; استمر~; واصل~; تابع~ [العمل]; استكمل~; (ما|لا|اوعي|اياك) (تتوقف~|تقف~|توقفش); (اوعي|اياك) توقف~; (لا|ما) توقف~ [(كفي~|كمل~)]; متوقف~; متقف~; خليك (مكمل|ماشي); (خد|خذ|خود) (وقتك|راحتك); علي (مهلك|راحتك)`,
  ],
  [
    'thanks',
    `thank you [so much|very much]; thanks [a lot|so much]; thx; cheers; great; nice; cool; awesome; amazing; good; brilliant; excellent; wonderful;
     (good|great|nice) (job|work); well done; love it; youre doing (fine|great|well) [(man|bro|mate|buddy)];
     شكرا [جزيلا|ليك|لك|لكم]; مشكور~; تسلم~; يسلمو; [الله] يعطيك العافيه; حلو; جميل; رايع; برافو; كفو; عاش; احسنت; ما قصرت; شغلك (حلو|جميل|ممتاز|تمام); ولا يهمك`,
  ],
  [
    'filler',
    `please; then; well; hmm; um; uh; er; oh; ah; so; just; actually; really; [(oh|good)] [my] god; you know what; honestly; look; listen; hey; right; dorvane; dor vane; sorry; for now;
     (man|bro|mate|buddy);
     لو سمحت; من فضلك; رجاء; ارجوك; الله (يخليك|يعافيك|يسعدك|يحفظك|يرضي عليك); تكفي; بالله [عليك]; بقي; كده; دلوقتي; الحين; هلا; الان; حالا; فورا; علي طول; والله; يعني; طب; ايه; اتفضل~; تفضل~; شوي; شويه; ما عليه; لا باس [به|بها]; معلش; هيك; ابشر~; حبيبي; حبيبتي;
     يا (لهوي|سلام|خبر|ربي|الله|(نهار|خبر) [ابيض|اسود|اسوح|ازرق]); لا هنت; وخلاص; خلصني; وخلصني; [و] خلصنا; وخلصنا; لا تخاف~; ما تخاف~; متخافش; لا تقلق~; ما تقلق~; متقلقش; لا تسال~; (زي|متل|مثل) ما (هو|هي|هم|هني|انت); وفكنا [منه|منها]; وريحنا; وريحني; [و] خلصني (منه|منها); وربنا يستر; ضروري; من وشي; habibi; habibti; yalla; يا (${FRIENDLY_AR})`,
  ],
  [
    'delete',
    `[go ahead and] (delete|remove|erase|trash|get rid of) [${IT}] ${NOW}; امسح~ ${ALL_AR}; احذف~ ${ALL_AR}; (شيل~|محي~|امحي~|ارمي~|فضي~|افرغ~|فرغ~|نظف~) ${ALL_AR}`,
  ],
  [
    'pay',
    `[go ahead and] (buy|order|book|reserve|pay [for]) [${IT}] ${NOW}; get ${IT} ${NOW}; اشتري~ ${ALL_AR}; اشتر~ ${ALL_AR}; (ادفع~|سدد~) ${ALL_AR}; (ادفع~|سدد~) (الفاتوره|المبلغ|الحساب|المخالفه|القسط); احجز~ (الطاوله|الترابيزه|الفندق|الغرفه|التذكره|التذاكر|الرحله|الموعد|الميعاد); اطلب~ ${ALL_AR}; احجز~ ${ALL_AR}`,
  ],
  ['save', `[go ahead and] save [${IT}] ${NOW}; (keep|store) ${IT}; احفظ~ ${ALL_AR}; سجل~ ${ALL_AR}`],
  ['move', `[go ahead and] move [${IT}] ${NOW}; (انقل~|حرك~) ${ALL_AR}`],
  ['invite', `[go ahead and] invite [${IT}] ${NOW}; add ${IT}; اعزم~ ${ALL_AR}; ادع~ ${ALL_AR}`],
];

export const ASKS_TO_CANCEL = /\bcancel|الغ|إلغ|ألغ|كنسل/i;

/** What a question says that asks about the act. */
export const ASKS_ABOUT: Readonly<Record<Act, RegExp>> = {
  delete: /\b(?:delet|remov|eras|trash|clear|empty)|حذف|مسح|شيل/i,
  pay: /\b(?:buy|order|purchas|book|reserv|pay)|شتر|دفع|طلب|حجز/i,
  move: /\bmov|نقل/i,
  save: /\b(?:sav|keep|stor)|حفظ|سجل/i,
  invite: /\b(?:invit|add)|عزم|دعو/i,
};
