// Tasks of work: versions and reviews of code, design, publishing, clients, meetings, support and social platforms.
import { all, any, arabic, english, not, opening, row, type TagRule } from './tag-rule.ts';

export const WORK_TAGS: readonly TagRule[] = [
  row(
    'git',
    'git|commit (?:it|all|my|the|this|these|changes)|merge conflicts?|rebase|cherry[ -]?pick|(?:merge|new|feature|main|release) (?:the )?branch',
    'الجيت|جيت هب|كوميت|برانش',
  ),
  row(
    'pr-review',
    String.raw`(?:review|check) (?:\w+ ){0,3}(?:pr|pull request|merge request)|code review|pr reviews?`,
    'راجع(?:لي|ي)? (?:ال)?(?:كود|بول)|مراجعه (?:ال)?كود',
  ),
  row(
    'run-tests',
    String.raw`run (?:\w+ ){0,3}tests?|failing tests?|tests? (?:suite|fail\w*)|pytest|vitest|jest`,
    'شغل(?:لي|ي)? (?:ال)?(?:تيستات|اختبارات|تيست)',
  ),
  row(
    'dev-setup',
    String.raw`(?:dev(?:elopment)?|coding) (?:environment|set-?up)|set ?up (?:\w+ ){0,3}(?:project|repo|environment)|clone (?:\w+ ){0,3}repo\w*|install (?:node|python|docker|dependencies)`,
    'جهز(?:لي|ي)? (?:ال)?(?:مشروع|بيئه)|بيئه (?:ال)?(?:تطوير|برمجه)',
  ),
  row(
    'api-testing',
    String.raw`postman|insomnia|test (?:\w+ ){0,3}(?:api|endpoint)s?|api (?:tests?|testing|calls?)|curl`,
    'جرب(?:لي|ي)? (?:ال)?(?:api|ايه ?بي ?اي)|بوستمان',
  ),
  row(
    'asset-export',
    String.raw`export (?:\w+ ){0,3}(?:assets?|icons?|layers?|artboards?|svgs?|pngs?)`,
    '(?:صدر|طلع)(?:لي|ي)? (?:ال)?(?:ايقونات|اصول|ليرز|طبقات)',
  ),
  row(
    'brand-kit',
    'brand (?:kit|guide(?:lines?)?|colou?rs|book|assets)|style guide',
    'هويه بصريه|الوان البراند|براند كيت',
  ),
  [
    'image-convert',
    any(
      opening(
        all(
          english(
            String.raw`(?:convert|resize|compress|crop) (?:\w+ ){0,4}(?:images?|photos?|pictures?|pngs?|jpe?gs?|heics?|webps?)|(?:png|jpe?g|heic|webp|svg) to (?:png|jpe?g|webp|pdf|ico)`,
          ),
          not(english('photoshop|illustrator|figma|lightroom|canva|express|gimp')),
        ),
      ),
      arabic('(?:حول|صغر|كبر|اضغط)(?:لي|ي)? (?:ال)?(?:صوره|صور)'),
    ),
  ],
  row(
    'drafting',
    String.raw`(?:write|draft) (?:me )?(?:an?|the|my) (?:\w+ ){0,3}(?:article|blog|post|essay|story|letter|speech|draft)|first draft`,
    'اكتب(?:لي|ي)? (?:مقال|مقاله|بوست|خطاب|قصه|مسوده)|مسوده',
  ),
  row(
    'editing-pass',
    String.raw`proof ?read\w*|copy-?edit\w*|edit (?:my|this|the) (?:\w+ )?(?:text|draft|article|essay|post|chapter|copy)|tighten|polish`,
    'راجع(?:لي|ي)? (?:ال)?(?:نص|مقال|مقاله|كلام)|صحح(?:لي|ي)? (?:ال)?(?:نص|املا|كلام)|تدقيق',
  ),
  row('medium', String.raw`medium\.com|(?:on|to) medium|medium (?:article|post|story)`, 'ميديم|ميديام'),
  row('substack', 'substack', 'سابستاك|صب ?ستاك'),
  row('wordpress', 'word ?press|wp-admin', 'ورد ?بريس|ووردبريس'),
  row(
    'resume',
    'r[eé]sum(?=é)|resumes?(?! (?:the|this|where|playing|from))|cvs?|cover letters?',
    'سيره ذاتيه|السي ?في|سي ?في|سيفي',
  ),
  row(
    'academic',
    'academic|literature review|citations?|bibliograph(?:y|ies)|references list|thesis|dissertation|google scholar',
    'رساله (?:ماجستير|دكتوراه)|بحث علمي|مراجع (?:ال)?بحث|اقتباسات',
  ),
  row(
    'proposal',
    'proposals?|rfps?|statements? of work|quote for (?:a|the|my) client',
    'عرض سعر|بروبوزال|مقترح',
  ),
  row('invoicing', 'invoic(?:es?|ing)|bill (?:my|the) clients?|overdue payments?', 'فاتوره|فواتير'),
  row(
    'crm',
    'crm|hubspot|salesforce|pipedrive|leads? list|sales pipeline',
    'هب ?سبوت|سيلز ?فورس|متابعه العملاء|سي ?ار ?ام',
  ),
  row(
    'client-onboarding',
    String.raw`onboard (?:\w+ ){0,3}(?:client|customer)s?|(?:client|customer) onboarding|welcome pack`,
    'عميل جديد|استقبال (?:ال)?عميل|اونبوردنج',
  ),
  row(
    'meeting-followup',
    String.raw`(?:meeting|call) (?:follow[ -]?ups?|notes|minutes|recap|summary)|follow[ -]?up (?:after|from) (?:\w+ ){0,2}(?:meeting|call)|action items`,
    'متابعه (?:ال)?(?:اجتماع|ميتنج)|ملخص (?:ال)?(?:اجتماع|ميتنج)|محضر',
  ),
  row(
    'scheduling',
    String.raw`schedule (?:\w+ ){0,3}(?:meeting|call|appointment|interview)|calendly|find (?:a|us a) time|book (?:an?|the) (?:meeting|call|slot)|reschedule`,
    'حدد(?:لي|ي)? (?:ميعاد|معاد|موعد|اجتماع)|احجز(?:لي|ي)? (?:ميعاد|معاد|موعد|اجتماع)|غير (?:ال)?(?:ميعاد|معاد)',
  ),
  row(
    'esign',
    'docusign|e-?sign\\w*|dropbox sign|hellosign|sign (?:the|this|a|my) (?:contract|pdf|document|agreement)',
    'توقيع (?:الكتروني|اونلاين)|امضي (?:ال)?عقد|وقع (?:ال)?عقد|دوكيوساين',
  ),
  row(
    'outreach',
    String.raw`outreach|cold (?:e-?mails?|messages?|dms?|calls?)|prospects?|reach out to`,
    'كولد ايميل|عملاء محتملين|تواصل مع عملاء',
  ),
  row(
    'slack-admin',
    String.raw`slack (?:channels?|workspace|admin|permissions?|workflow|user groups?)|(?:create|archive|invite) .{0,40}\bslack`,
    '(?:قناه|قنوات|تشانل) .{0,12}سلاك|ادمن سلاك',
  ),
  row(
    'status-update',
    String.raw`status (?:update|report)s?|stand-?ups?|weekly (?:update|report)|progress report`,
    'تقرير (?:اسبوعي|يومي|حاله)|ستاند ?اب|اخر التطورات',
  ),
  [
    'project-board',
    any(
      english(
        String.raw`trello|asana|jira|click ?up|monday\.com|linear\b.{0,20}\b(?:issues?|tickets?|boards?|projects?|cycles?)`,
      ),
      opening(all(english('kanban|sprint'), not(english('notion')))),
      arabic('تريلو|جيرا|اسانا|كليك ?اب|لوحه (?:ال)?مهام'),
    ),
  ],
  row(
    'video-meetings',
    String.raw`zoom(?!\s+(?:in|out)\b)|google meet|microsoft teams|teams meeting|teams call|meet link`,
    'زووم|جوجل ميت|اجتماع اونلاين|مايكروسوفت تيمز',
  ),
  row(
    'support-triage',
    'support (?:tickets?|queue|inbox|requests?)|zendesk|intercom|freshdesk|triage (?:the |my )?tickets?',
    'تذاكر (?:ال)?دعم|زينديسك|شكاوي (?:ال)?عملاء|الدعم الفني',
  ),
  row(
    'canned-replies',
    'canned (?:repl(?:y|ies)|responses?)|saved repl(?:y|ies)|reply templates?|macros? for support',
    'ردود جاهزه|رد جاهز',
  ),
  row(
    'refunds',
    'refunds?|chargebacks?|money back',
    'استرداد|استرجاع (?:ال)?فلوس|رجع(?:لي|ي)? (?:ال)?فلوس|ريفاند',
  ),
  row('shopify', 'shopify', 'شوبيفاي'),
  row('x-twitter', String.raw`twitter|x\.com|tweets?|(?:post|thread) on x`, 'تويتر|تويته|تغريده'),
  row('linkedin', 'linked ?in', 'لينكد ?ان|لينكدان'),
  row('instagram', 'instagram|insta|ig (?:post|story|reel)', 'انستجرام|انستا'),
  row('facebook', 'facebook|fb (?:page|group|post)|marketplace listing', 'فيس ?بوك|الفيس'),
  row('messenger', 'messenger', 'ماسنجر'),
  row('tiktok', 'tik ?tok', 'تيك ?توك'),
  row(
    'content-calendar',
    'content (?:calendar|plan|schedule)|editorial calendar|posting schedule',
    'خطه (?:ال)?محتوي|جدول (?:ال)?(?:محتوي|بوستات)',
  ),
  row('miro', 'miro', 'ميرو'),
  row(
    'mail-unsubscribe',
    String.raw`unsubscribe\w*|stop (?:\w+ ){0,3}(?:newsletters?|promotional e-?mails?)|newsletters? i never read`,
    'الغي (?:ال)?(?:اشتراك|اشتراكات)|الغاء (?:ال)?اشتراك|وقف(?:لي|ي)? (?:ال)?(?:نشرات|رسايل الاعلانيه)',
  ),
];
