// The assistant itself, coding agents, and everyday apps and services by name and by common words.
import { all, any, arabic, english, opening, not, row, says, type TagRule, followedBy } from './tag-rule.ts';

const BUILT_ELSEWHERE =
  'pivot|chart|deck|presentation|table|dashboard|spreadsheet|slide|brand|floor|wireframe|landing|scene|model|formula|kanban|board|database|content|calendar|playlist';
/** "Build me a pivot table" is no work for a programmer. */
const BUILD = String.raw`build(?!\s+(?:(?:an?|the|my|our|this|me a)\s+)?(?:\w+\s+)?(?:${BUILT_ELSEWHERE}))`;

const YOUTUBE = says(String.raw`youtube|youtu\.be`, 'يوتيوب');
const OTHER_NETWORK = says(
  String.raw`tik ?tok|instagram|insta|reels?|facebook|fb\.watch|x\.com|twitter|vimeo|reddit`,
  'تيك ?توك|انستا|انستجرام|ريلز?|فيس ?بوك|تويتر|فيميو|ريديت',
);
const WHAT_WAS_SAID = String.raw`what\b.{0,24}\b(?:say|said|talk\w*)`;
const ARABIC_SUMMARY = arabic('فرغ|تفريغ|لخص|تلخيص|ملخص|قال|بيقول|بيتكلم|اتكلم');

/** Not what opens a door or takes something off a price: "the alarm code", "the code SAVE10". Nor a folder of that name. */
const CODE = String.raw`(?<!vs ?|visual studio |\b(?:an?|the|my|our|your|his|her|their) (?!source )[\w'’-]+ )code(?![/\\]| \S*\d)`;

const LOOKS_UP = 'look (?:up|into)|find out|compare';
const ARABIC_LOOKS_UP = 'ابحث|دور(?: ?لي|ي)? (?:(?:في|علي) النت )?علي|بحث عن|قارن';
/** Among the user's own things, there is nothing to research. What follows "and" is where the answer is to go. */
const LOOKS_AT_HOME = says(
  String.raw`(?:${LOOKS_UP}) (?:(?!and )[\w'’-]+ ){0,8}(?:in|on|from|of) (?:my|the|this|these) (?:\w+ )?(?:files?|folders?|documents|downloads|desktop|pictures|photos|notes|computer|laptop|stick|drive|e-?mails?|inbox)`,
  String.raw`(?:${ARABIC_LOOKS_UP}) (?:(?!و)[^\s]+ ){0,8}(?:بتاع(?:ي|تي)|(?:في|من|علي) (?:ال)?(?:ملفات|فولدر|مجلد|مستندات|تنزيلات|ديسكتوب|سطح المكتب|صور|نوت|كمبيوتر|لابتوب|فلاشه|هارد|ايميل))`,
);

export const EVERYDAY_TAGS: readonly TagRule[] = [
  [
    'dorvane',
    any(
      says(
        String.raw`dorvane|mute yourself|dictation (?:mode|cleanup|languages?)|voice shortcuts?|push[\s-]?to[\s-]?talk`,
        'دورفين|دورفان|اعداداتك|اختصاراتك|اسكت خالص|وضع الاملاء',
      ),
      followedBy(
        'your|yourself',
        String.raw`settings?|voice|mute|shortcuts?|hotkeys?|languages?|talk\w*|speak\w*`,
      ),
    ),
  ],
  row('claude-code', 'claude ?code|claude', 'كلود'),
  row('codex', 'codex', 'كوديكس'),
  row(
    'footage-edit',
    String.raw`(?:edit|cut|trim|caption|subtitle) (?:my|this|the|these) (?:\w+ )?(?:video|footage|clips?|recordings?|vlog|interview)|(?:cut|remove) the (?:silences?|pauses|ums)|rough cut|jump cuts`,
    '(?:قص|منتج|عدل|ظبط) (?:ال)?(?:فيديو|كليب|تسجيل)|مونتاج|شيل السكتات',
  ),
  row(
    'ui-design',
    String.raw`(?:ui|ux|interface) (?:design|review|mock-?ups?|kit)|wireframes?|design (?:an?|the|my) (?:\w+ )?(?:screen|page|app|interface)|design system`,
    'تصميم (?:ال)?(?:واجهه|شاشه|ابلكيشن|تطبيق)|صمم(?:لي|ي)? (?:ال)?(?:واجهه|شاشه|تطبيق)',
  ),
  row(
    'security-audit',
    String.raw`security (?:audit|review|scan|check)|audit .{0,40}\bsecurity|vulnerabilit(?:y|ies)|pen-?test\w*`,
    'فحص (?:ال)?(?:امان|امني)|مراجعه امنيه|ثغرات|ثغره',
  ),
  row(
    'form-coaching',
    String.raw`(?:check|watch|review|correct|coach|fix) my (?:\w+ )?(?:form|technique|posture|swing|squats?|deadlifts?|serve|stance)|(?:squat|deadlift|running|lifting|swimming|golf) (?:form|technique)`,
    'صحح(?:لي|ي)? (?:حركتي|وضعيتي|التمرين)|طريقه (?:السكوات|التمرين)|بعمل التمرين صح',
  ),
  row(
    'pdf-images',
    String.raw`(?:images?|pictures?|photos?|figures?) (?:in|from|inside|out of) (?:\w+ ){0,3}pdfs?|pdf (?:images?|pictures?|figures?)`,
    '(?:صور|الصور) .{0,20}(?:pdf|بي ?دي ?اف)',
  ),
  row('cursor', 'cursor (?:ide|editor|agent|app|chat)|in cursor|open cursor', 'كيرسر|كرسر'),
  row('gemini', 'gemini', 'جيميناي|جيميني'),
  row('copilot', 'copilot', 'كوبايلوت|كوبايلت'),
  row('excel', 'excel|spreadsheet|google sheets?|csv', 'اكسل|اكسيل|جدول بيانات|جوجل شيت'),
  row('mail', 'gmail|e-?mails?|inbox|outlook', 'ايميل|جيميل|اوتلوك|البريد|بريدي'),
  row('whatsapp', 'whats ?app', 'واتس ?اب|واتساب|الواتس|عالواتس'),
  row('slack', 'slack', 'سلاك'),
  row('telegram', 'telegram', 'تليجرام|تيليجرام|تلجرام'),
  row(
    'browser',
    String.raw`browser|chrome|edge browser|firefox|web ?sites?|web ?page|tabs?|https?://\S+`,
    'متصفح|كروم|فايرفوكس|موقع|صفحه الويب',
  ),
  row('forms', 'forms?', 'املا(?:لي|ي)? (?:ال)?(?:استماره|فورم|نموذج|بيانات)|استماره|فورم'),
  // Music that goes under a video, or with an invitation, is not played.
  [
    'media',
    any(
      english('spotify|play (?:some|the|a|my)|playlists?|podcasts?|youtube music|pause the|next track'),
      english(
        String.raw`(?:put on|hear|listen to) (?:\S+ ){0,5}?(?:music|songs?|albums?)|(?:music|songs?) on(?=[.!?,]|$)`,
      ),
      arabic('سبوتيفاي'),
      all(
        arabic('(?:شغل(?:لي|ي)?|حطلي|سمعني|اسمع) (?:شويه )?(?:اغني|مزيك|موسيق|اغاني|بودكاست)'),
        not(arabic('فيديو')),
      ),
    ),
  ],
  [
    'youtube-transcript',
    all(
      any(YOUTUBE, not(OTHER_NETWORK)),
      any(
        all(
          english(
            String.raw`transcri\w*|summary|summari[sz]\w*|${WHAT_WAS_SAID}|(?:captions?|subtitles?) (?:of|from)`,
          ),
          english(String.raw`youtube|youtu\.be|video|lecture|podcast|talk`),
        ),
        all(ARABIC_SUMMARY, says('youtube', 'فيديو|يوتيوب')),
      ),
    ),
  ],
  row('photoshop', 'photoshop', 'فوتوشوب'),
  row('figma', 'figma', 'فيجما'),
  row('canva', 'canva', 'كانفا'),
  row('notion', 'notion', 'نوشن|نوشون'),
  row('github', 'git ?hub|pull requests?', 'جيت ?هاب|جيتهاب'),
  row(
    'files',
    // Many requests name a file. Here files themselves are to be put in order.
    String.raw`rename|duplicates?|(?:call|name) (?:them|these|those)|(?:sort|tidy|organi[sz]e|clean|clear|arrange|group|move) (?:\w+ ){0,5}(?:files?|folders?|downloads|desktop|pictures|photos|documents|screenshots)`,
    '(?:رتب|نظم|نظف|نضف|وزع|انقل|سمي|غير اسم)[^\\s]* (?:[^\\s]+ ){0,4}(?:ال)?(?:ملف|فولدر|مجلد|تنزيلات|داونلود|صور|مستندات)|مكرر',
  ),
  row(
    'screen-recording',
    'record (?:my|the|this) screen|screen[ -]?(?:recording|cast|capture video)s?',
    'سجل(?:لي|ي)? (?:ال)?شاشه|تسجيل (?:ال)?شاشه',
  ),
  row(
    'documents',
    String.raw`documents?|google docs?|word (?:file|doc\w*|report)|(?:as|an?) pdf|letter|letters (?:to|for)|(?:write|draft|prepare|make) (?:\w+ ){0,3}contracts?`,
    // With "the", the plural is the folder.
    '(?<!ال|لل)مستندات|مستند(?!ات)|وثيقه|وورد|ملف ورد|جوجل دوكس|خطاب|عقد|(?:ملف|تقرير) (?:pdf|word)',
  ),
  row('pdf', 'pdfs?', 'pdf|بي ?دي ?اف'),
  row(
    'calendar',
    String.raw`calendars?|appointments?|events?|schedule (?:an?|the|my)|(?:book|plan|arrange|move|cancel|postpone|set up|any|next|what|which) (?:\w+ ){0,3}meetings?`,
    'التقويم|كاليندر|ميعاد|مواعيد|(?:احجز|حدد|اجل|الغي) (?:[^\\s]+ )?(?:ال)?اجتماع',
  ),
  row(
    'terminal',
    'terminal|power ?shell|command (?:line|prompt)|bash|shell|npm|pip|winget',
    'تيرمنال|الترمينال|باور ?شيل|سطر الاوامر',
  ),
  [
    'coding',
    says(`${CODE}|bug|deploy|refactor|typescript|python|unit tests?|${BUILD}`, 'كود|برمج|برمجه|بايثون'),
  ],
  row(
    'social',
    String.raw`social media|post (?:on|to|this)|linked ?in|instagram|facebook|tik ?tok|twitter|threads|tweets?`,
    'سوشيال|انزل بوست|نزل(?:لي|ي)? بوست|بوست|انستجرام|فيس ?بوك|تيك ?توك|تويتر|لينكد',
  ),
  [
    'research',
    any(
      says('research|sources?|latest news|investigate', 'مصادر|اخر اخبار'),
      all(says(LOOKS_UP, ARABIC_LOOKS_UP), not(LOOKS_AT_HOME)),
    ),
  ],
  row(
    'messages',
    'messages?|texts? (?:him|her|them|my)|repl(?:y|ies)|dms?|chats?',
    'رساله|رسايل|رد علي|ابعت(?:له|لها|لهم)|قول(?:له|لها|لهم)',
  ),
  row(
    'assistants',
    'chat ?gpt|claude|gemini|copilot|perplexity|grok|deepseek',
    'شات ?جي ?بي ?تي|كلود|جيميناي|بيربلكسيتي',
  ),
  [
    'defaults',
    opening(
      says(
        'default (?:browser|apps?|program|mail|email|player|printer)|open (?:links|files) (?:with|in)|set as default',
        'الافتراضي|افتراضي|بشكل افتراضي',
      ),
    ),
  ],
];
