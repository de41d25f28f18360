// The tasks of the work roles: building, marketing, the office, research, teaching, YouTube, automation, IT and study.
import { all, any, arabic, english, not, row, says, type TagRule } from './tag-rule.ts';

export const ROLE_TAGS: readonly TagRule[] = [
  row(
    'taste-critique',
    String.raw`(?:critique|roast|honest feedback on) (?:my|this|the)|does (?:this|it) look (?:good|cheap|professional)|what'?s wrong with (?:my|this) (?:design|page|logo)`,
    'ايه رايك في (?:ال)?(?:تصميم|لوجو|صفحه)|انقد(?:لي|ي)?|نقد (?:ال)?تصميم',
  ),
  row(
    'taste-training',
    String.raw`(?:train|improve|develop|learn) (?:my|your) (?:taste|eye|style sense)|(?:learn|remember) (?:my|what i) (?:taste|like)`,
    'ذوقي|ادرب عيني|اتعلم ذوقي',
  ),
  row(
    'swarm',
    String.raw`in parallel|(?:several|multiple|many|\d+) agents|swarm|at the same time (?:on|for) (?:all|each)`,
    'بالتوازي|كذا (?:ايجنت|وكيل)|في نفس الوقت كلهم',
  ),
  row(
    'marketing-plan',
    'marketing (?:plan|strategy)|go[ -]to[ -]market|gtm|campaign plan',
    'خطه تسويق|استراتيجيه تسويق|حمله تسويق',
  ),
  row(
    'copywriting',
    String.raw`copy ?writ\w*|(?:ad|sales|landing page|website|product) copy|headlines?|taglines?|slogans?`,
    'كوبي ?رايتنج|نص (?:ال)?اعلان|شعار|سلوجان|اكتب(?:لي|ي)? اعلان',
  ),
  row(
    'launch-plan',
    'launch (?:plan|checklist|day|strategy|campaign)|product hunt|waitlist',
    'خطه (?:ال)?اطلاق|اطلاق (?:ال)?(?:منتج|مشروع)|لانش',
  ),
  row(
    'build-product',
    String.raw`(?:build|make|create) (?:me )?(?:an?|my|the) (?:\w+ ){0,3}(?:app|saas|product|mvp|tool|prototype|game)|mvp`,
    '(?:اعمل|ابني|ابنيلي|اعملي|اعملي) (?:ابلكيشن|تطبيق|برنامج|لعبه|منتج)',
  ),
  [
    'website-build',
    any(
      all(
        english(
          String.raw`(?:build|make|create|set up|design) (?:me )?(?:(?:an?|the|my|our) )?(?:new )?(?:website|web site|landing page|homepage|portfolio site)`,
        ),
        not(english('figma|wireframe|mock-?up|canva|copy')),
      ),
      says(
        String.raw`webflow|framer|wix|squarespace|carrd|search console|(?:buy|register|connect)(?:ing)? (?:an?|the|my|our) (?:\w+ )?domain`,
        '(?:اعمل|صمم|ابني)(?:لي|ي)? (?:موقع|ويب ?سايت|لاندنج)|دومين',
      ),
    ),
  ],
  row(
    'persuasion',
    String.raw`persua(?:de|sive|sion)|convince (?:my|him|her|them|the)|change (?:his|her|their) mind`,
    'اقنع|اقناع|ازاي اقنع',
  ),
  row(
    'negotiation',
    String.raw`negotiat\w*|counter-?offer|(?:ask for|get) a (?:raise|discount)|haggle`,
    'تفاوض|اتفاوض|افاصل|زياده (?:ال)?مرتب',
  ),
  row(
    'expense-report',
    'expense (?:reports?|claims?)|expenses|receipts?|reimburse(?:ment)?',
    'مصاريف|مصروفات|ايصالات|عهده',
  ),
  [
    'inbox-triage',
    all(
      says(
        String.raw`(?:triage|clean(?: up)?|sort|organi[sz]e|clear|go through) (?:\w+ ){0,2}(?:inbox|e-?mails?|mail)|inbox zero|unread (?:e-?mails?|mail)`,
        '(?:رتب|نضف|راجع|فرز)(?:لي|ي)? (?:ال)?(?:ايميل|ايميلات|بريد)',
      ),
      not(english(String.raw`unsubscribe\w*|support|tickets?`)),
    ),
  ],
  row(
    'report-writing',
    String.raw`(?:write|draft|prepare|create) (?:me )?(?:an?|the|my) (?:[\w-]+ ){0,3}report|executive summary|white ?paper`,
    '(?:اكتب|جهز|اعمل)(?:لي|ي)? (?:ال)?تقرير|ملخص تنفيذي',
  ),
  row(
    'sop-writing',
    'sops?|standard operating procedures?|process (?:doc\\w*|guide)|work instructions|how-to guide',
    'اجراءات (?:ال)?(?:عمل|تشغيل)|دليل (?:ال)?(?:اجراءات|عمل)',
  ),
  row(
    'user-interviews',
    'user interviews?|customer interviews?|interview (?:guide|questions|transcripts)|usability test(?:s|ing)?',
    'مقابلات (?:ال)?(?:مستخدمين|عملاء)|اسئله (?:ال)?مقابله',
  ),
  row(
    'paper-writing',
    String.raw`(?:research|journal|conference|scientific) papers?|latex|abstract for|peer review\w*|manuscript`,
    'ورقه (?:بحثيه|علميه)|بحث للنشر|لاتكس',
  ),
  row(
    'statistics',
    String.raw`statistic\w*|regression|t-?tests?|anova|p-?values?|standard deviation|correlation|spss`,
    'احصاء|احصائي|انحدار خطي|انحراف معياري|ارتباط بين',
  ),
  row('survey', 'surveys?|questionnaires?|polls?|typeform', 'استبيان|استطلاع'),
  row(
    'teacher-assessment',
    String.raw`rubrics?|(?:write|make|create|grade|mark) (?:\w+ ){0,4}(?:quiz|test|exam|assignments?|essays)|answer key`,
    '(?:صحح|حط|اعمل)(?:لي|ي)? (?:ال)?(?:امتحان|كويز|اختبار|واجبات)|نموذج اجابه|معايير تقييم',
  ),
  row(
    'course-design',
    'course (?:outline|design|plan|curriculum)|curriculum|syllabus|online course',
    'كورس|منهج|خطه (?:ال)?ماده',
  ),
  row(
    'explain-concept',
    String.raw`explain (?:\w+ ){0,6}(?:to|like|simply|concept)|eli5|what does .{1,40} mean|in simple (?:words|terms)`,
    'اشرح(?:لي|ها|لهم)?|فهمني|يعني ايه|ببساطه',
  ),
  row(
    'lesson-plan',
    String.raw`lesson (?:plans?|ideas)|class activit(?:y|ies)|worksheets?|for my (?:class|students|pupils)`,
    'تحضير (?:ال)?(?:درس|حصه)|خطه (?:ال)?درس|ورقه عمل|لطلابي',
  ),
  row(
    'email-writing',
    String.raw`(?:write|draft|compose|send|reply to) (?:\w+ ){0,5}e-?mails?|e-?mail (?:to|draft|reply)`,
    '(?:اكتب|ابعت|رد)(?:لي|ي)? (?:علي )?(?:ال)?(?:ايميل|ميل)',
  ),
  row(
    'youtube-packaging',
    String.raw`thumbnails?|(?:video|youtube) (?:titles?|descriptions?|tags|chapters)`,
    'صوره مصغره|ثامبنيل|عنوان (?:ال)?فيديو|وصف (?:ال)?فيديو',
  ),
  row(
    'youtube-studio',
    'youtube (?:studio|analytics|upload)|upload (?:\\w+ ){0,4}youtube|channel analytics',
    'يوتيوب ستوديو|ارفع .{0,20}يوتيوب|احصائيات (?:ال)?قناه',
  ),
  row(
    'youtube-script',
    String.raw`(?:youtube|video) scripts?|script for (?:a|my|the) (?:\w+ )?video`,
    'سكريبت|اسكريبت|نص (?:ال)?فيديو',
  ),
  row('youtube-shorts', 'youtube shorts?|shorts (?:from|out of|for)|into shorts', 'يوتيوب شورتس|شورتس'),
  [
    'ghostwrite',
    all(
      says(
        String.raw`ghost ?writ\w*|(?:write|sound) (?:it )?(?:like me|in my (?:voice|style|tone))|as if i wrote`,
        'اكتب(?:ها|ه|لي)? (?:باسلوبي|بطريقتي|كاني)|باسلوبي',
      ),
      not(english(String.raw`film|movie|anime|halloween`)),
    ),
  ],
  row(
    'media-pitch',
    String.raw`press releases?|pitch (?:\w+ ){0,3}(?:journalists?|reporters?|podcasts?|media)|media (?:kit|pitch|list)|journalists?`,
    'بيان صحفي|صحفي|صحفيين|خبر للجرايد',
  ),
  row(
    'social-dm',
    String.raw`dms?|direct messages?|message (?:\w+ ){0,3}on (?:instagram|linked ?in|twitter|x|facebook|tik ?tok)`,
    'دي ?ام|رساله (?:خاصه|علي الخاص)|الخاص',
  ),
  row(
    'automation-build',
    String.raw`zapier|make\.com|n8n|power automate|automat(?:e|ion)s?`,
    'اتمته|اوتوميشن|زابير|تلقائي',
  ),
  row(
    'prompting',
    String.raw`(?:system |better |good )?prompts?(?= (?:for|that|to|engineering)|$|[.,?!])|prompting`,
    'برومبت',
  ),
  [
    'ai-agent',
    all(
      says(
        String.raw`(?:build|make|create|design|train) (?:\w+ ){0,4}(?:agents?|chat ?bots?|assistant|bot)|ai agents?|rag|langchain|custom gpt`,
        '(?:اعمل|ابني|صمم)(?:لي|ي)? (?:شات ?بوت|بوت|ايجنت|وكيل ذكي)|شات ?بوت',
      ),
      not(english(String.raw`evals?|evaluat\w*|hallucinat\w*`)),
    ),
  ],
  row(
    'ai-evals',
    String.raw`evals?|evaluat\w* (?:\w+ ){0,4}(?:model|agent|prompts?|chat ?bot|llm)|hallucinat\w*|red[ -]team\w*`,
    'تقييم (?:ال)?(?:موديل|نموذج|بوت)|هلوسه|بيهلوس',
  ),
  row(
    'it-troubleshoot',
    String.raw`(?:computer|laptop|pc|windows|printer|screen|keyboard|mouse|sound|camera|microphone) (?:\w+ ){0,3}(?:slow|frozen|freez\w*|crash\w*|broken|not work\w*|won'?t|isn'?t)|blue screen|troubleshoot\w*|drivers?`,
    '(?:الكمبيوتر|اللابتوب|الجهاز|الطابعه|الشاشه|الصوت|الكاميرا|المايك) .{0,20}(?:مش شغال|بطي|بيهنج|معلق|بايظ|واقف)|شاشه زرقا|تعريفات',
  ),
  row(
    'it-accounts',
    String.raw`(?:reset|forgot|change) (?:\w+ ){0,3}passwords?|active directory|locked out|user accounts?|permissions? (?:for|to)|new (?:user|employee) account`,
    'نسيت (?:ال)?(?:باسورد|كلمه السر)|غير (?:ال)?(?:باسورد|كلمه السر)|صلاحيات|حساب موظف',
  ),
  row(
    'it-security',
    String.raw`malware|virus(?:es)?|phishing|ransomware|firewall|two-?factor|2fa|hacked|antivirus`,
    'فيروس|اتهكر|هاكر|اختراق|جدار (?:ال)?حمايه|التحقق بخطوتين',
  ),
  row(
    'network-fix',
    String.raw`wi-?fi|internet (?:\w+ ){0,3}(?:slow|down|not work\w*)|router|dns|vpn|ethernet|no (?:internet|connection)`,
    'واي ?فاي|النت (?:بطي|فاصل|مقطوع|مش شغال)|راوتر|مفيش نت|في ?بي ?ان',
  ),
  row(
    'debug',
    String.raw`debug\w*|stack ?trace|exceptions?|fix (?:\w+ ){0,3}(?:bug|error|crash)|bugs?|error in my code`,
    'ديباج|صلح(?:لي|ي)? (?:ال)?(?:باج|خطا|ايرور)|ايرور في (?:ال)?كود',
  ),
  row(
    'deploy',
    String.raw`deploy\w*|vercel|netlify|heroku|(?:push|ship) (?:\w+ ){0,2}to production|ci/?cd|docker`,
    'ديبلوي|ارفع (?:ال)?(?:موقع|مشروع) (?:اونلاين|علي السيرفر)|دوكر',
  ),
  [
    'database-work',
    any(
      all(
        english(String.raw`databases?|sql|postgres\w*|mysql|sqlite|mongo\w*|migrations?`),
        not(english('notion|airtable|excel|google sheets?')),
      ),
      arabic('قاعده بيانات|داتا ?بيز'),
    ),
  ],
  [
    'essay-help',
    any(
      all(english('essays?'), not(english(String.raw`proof ?read\w*|copy-?edit\w*|tighten|polish`))),
      arabic('موضوع تعبير|مقال (?:ال)?(?:مدرسه|جامعه)'),
    ),
  ],
  row(
    'homework',
    String.raw`home ?work|assignments?|problem set|solve (?:this|the|my) (?:equation|problem|exercise)`,
    'الواجب|واجب|اسايمنت|حل(?:لي|ي)? (?:ال)?(?:مساله|معادله|تمرين)',
  ),
  row(
    'lecture-notes',
    String.raw`lecture (?:notes|summary|slides|recording)|class notes|notes from (?:\w+ ){0,2}(?:lecture|class)`,
    'ملخص (?:ال)?محاضره|المحاضره|محاضرات|نوتس',
  ),
  row(
    'study-applications',
    String.raw`(?:university|college|scholarship|grad school|masters?|phd) applications?|apply (?:to|for) (?:\w+ ){0,3}(?:university|college|scholarships?|masters?)|personal statement|motivation letter|scholarships?`,
    'منحه|منح دراسيه|تقديم (?:ال)?(?:جامعه|ماجستير)|خطاب (?:ال)?دافع',
  ),
];
