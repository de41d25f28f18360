// Emergencies, health and study; then investigations, look-ups, and the making of videos and sound.
import { REPLICATE_TAG, REPLICATE_TASK } from '../../../agent/reasoning/research/replicate-task.ts';
import {
  all,
  alone,
  any,
  arabic,
  english,
  not,
  row,
  says,
  type TagRule,
  type Test,
  followedBy,
} from './tag-rule.ts';

const SAID = String.raw`what\b.{0,24}\b(?:says?|said|saying|talk\w*)`;
const TRANSCRIPT = english(String.raw`transcri\w*|srt|(?:captions?|subtitles?) (?:of|from)`);
const SUMMARY = english(String.raw`summary|summari[sz]\w*|${SAID}`);
const ARABIC_TRANSCRIPT = arabic('فرغ|تفريغ|لخص|تلخيص|ملخص|قال|بيقول|بيتكلم|اتكلم');
const NETWORK = String.raw`facebook|twitter|x\.com|reddit`;

const LOOK_UP = any(
  english('look up|lookup|look into|find out|research|background (?:on|of)'),
  arabic(`${alone('مين')}|ابحث عن|دور(?:لي|ي)? علي|اعرف(?:لي|ي)? (?:مين|عن)|معلومات عن`),
);
const WHO = any(english("who['’]s"), followedBy('who', 'is|are|was|runs|owns|made|started'));
const DIG = any(english('dig into'), arabic('صاحب|صاحبه'));
const WHEN_STARTED = english(
  String.raw`when did (?:it|they|he|she|(?:this|the)\b.{1,60}?) (?:start|join|begin)`,
);
const HOW_STARTED = english(String.raw`how (?:it|(?:this|the)\b.{1,60}?) (?:began|started)`);

const lookUp = (tag: string, cues: readonly Test[], platform: Test): TagRule => [
  tag,
  all(any(LOOK_UP, ...cues), platform),
];

export const CARE_TAGS: readonly TagRule[] = [
  [
    'emergency',
    any(
      says(
        String.raw`emergency (?:number|services|call|line)|(?:call|need) (?:an? )?ambulance|ambulance number|call (?:911|999|112|000|122|123|180)|police number|fire (?:brigade|department) number|gas leak|house (?:is )?on fire`,
        'رقم الطوارئ|طوارئ|الاسعاف|النجده|المطافي|تسريب غاز|تسرب غاز|ريحه غاز',
      ),
      followedBy('smells?|smelling', 'gas'),
    ),
  ],
  row(
    'first-aid',
    String.raw`first aid|cpr|choking|(?:bleeding|burn(?:ed|t)|sprain(?:ed)?|fainted|nosebleed|bee sting|snake bite)`,
    'اسعافات اوليه|بينزف|نزيف|اتحرق|حرق في|اغم[ايه]* عليه|بيتخنق|شرق',
  ),
  row(
    'medical',
    String.raw`symptoms?|diagnos\w*|medications?|medicines?|dosage|side effects?|doctors?|prescriptions?|blood test results?`,
    'اعراض|دوا|دواء|ادويه|جرعه|دكتور|روشته|تحليل دم|تحاليل',
  ),
  row(
    'nutrition',
    String.raw`nutrition\w*|calories?|diet|meal plans?|macros|protein intake`,
    'سعرات|دايت|رجيم|نظام غذائي|تغذيه|بروتين',
  ),
  row(
    'fitness',
    String.raw`workouts?|fitness|exercises?|gym|training plan|marathon|lose weight`,
    'تمرين|تمارين|الجيم|لياقه|اخس|ماراثون',
  ),
  row(
    'study',
    String.raw`stud(?:y|ying) (?:for|plan|guide|schedule|notes)|revise for|flash ?cards?|quiz me|exam (?:prep\w*|revision)|anki`,
    'اذاكر|مذاكره|امتحان|فلاش ?كارد|اختبرني|مراجعه (?:ال)?ماده',
  ),
  [
    'clip-transcript',
    any(
      all(TRANSCRIPT, english(String.raw`tik ?tok|instagram|insta|reels?|fb\.watch|${NETWORK}|vimeo|clips?`)),
      all(
        SUMMARY,
        english(
          String.raw`tik ?tok|(?:instagram|insta) (?:video|reel|clip)|reels?|clips?|vimeo|fb\.watch|(?:${NETWORK})\b.{0,40}\b(?:video|clip)|(?:video|clip)\b.{0,40}\b(?:${NETWORK})`,
        ),
      ),
      all(
        ARABIC_TRANSCRIPT,
        says(
          'tik ?tok|instagram|insta|facebook|reels?|clips?',
          'تيك ?توك|انستا|انستجرام|فيس ?بوك|ريلز?|كليب|مقطع',
        ),
      ),
    ),
  ],
  row(
    'investigate',
    String.raw`investigat\w*|background checks?|due diligence|is (?:this|that) (?:company|person|site|seller) (?:legit|real)|osint`,
    'تحري|تحقق من|خلفيه عن|الشركه دي (?:حقيقيه|نصابه)|نصاب ولا لا',
  ),
  [
    'missing-person',
    any(
      english(
        String.raw`missing (?:person|child|girl|boy|man|woman|teen\w*)|(?:went|gone|is|has been) missing since`,
      ),
      all(english('last seen (?:on|at|in|wearing|near|leaving|yesterday)'), not(says('whats ?app', 'واتس'))),
      arabic('شخص مفقود|طفل (?:مفقود|تايه)|مفقوده? من'),
      all(
        arabic(alone('اختفي|اختفت')),
        not(
          says(
            'files?|icons?|program|photos?|button|messages?|app|screen|folder|password',
            'ملف|ايقون|برنامج|صور|زرار|رسال|رسايل|تطبيق|ابلكيشن|شاشه|فولدر|مجلد|باسورد|كلمه السر',
          ),
        ),
      ),
    ),
  ],
  row(
    'scam-recovery',
    String.raw`(?:got|was|been|i was) (?:scammed|defrauded|phished)|scam(?:med|mers?)?|fraud(?:ulent)? (?:charge|payment|transaction)`,
    'اتنصب علي|نصب علي|اتسرقت|نصابين|احتيال',
  ),
  row(
    'exploitation-report',
    String.raw`(?:report|saw|found) .{0,40}\b(?:child abuse|csam|exploitation|trafficking)|sextort\w*|non-?consensual (?:images?|photos?)|revenge porn`,
    'ابتزاز|بيبتزني|بيهددني بصور|استغلال اطفال|اتجار بالبشر',
  ),
  row(
    'original-source',
    String.raw`original (?:source|post|video|photo|author)|where (?:did|does|was) .{1,60}? (?:come from|first (?:posted|appear\w*|published))|reverse image search|who first (?:posted|said)`,
    'المصدر الاصلي|اصل (?:ال)?(?:صوره|فيديو|خبر)|مين اول واحد',
  ),
  row(
    'username-search',
    String.raw`user ?names?|handle (?:on|across)|accounts? (?:named|called)|same person on`,
    'يوزر ?نيم|اسم المستخدم|حسابات باسم',
  ),
  [
    'timeline',
    any(
      all(
        english(String.raw`timeline (?:of|for)|chronolog\w*|what happened when`),
        not(english('premiere|davinci|resolve|cap ?cut|footage|edit|editing|clips?')),
      ),
      arabic('تسلسل (?:ال)?احداث|خط زمني|بالترتيب الزمني'),
    ),
  ],
  row(
    'video-make',
    String.raw`(?:make|create|generate|produce) (?:me )?(?:an?|the) (?:\w+ ){0,4}(?:video|reel|short|explainer|animation)`,
    '(?:اعمل|عايز|انتج|صمم)(?:لي|ي)? فيديو|فيديو (?:عن|تعريفي)',
  ),
  row(
    'sound-design',
    'sound (?:design|effects?|fx)|sfx|foley|background music for|mix the (?:audio|sound)',
    'مؤثرات صوتيه|ساوند ?افكت|هندسه صوت|موسيقي (?:ال)?خلفيه',
  ),
  lookUp('tiktok-lookup', [WHO, DIG, WHEN_STARTED, HOW_STARTED], says('tik ?tok', 'تيك ?توك')),
  lookUp('facebook-lookup', [WHO, DIG], says(String.raw`facebook|fb\.watch`, 'فيس ?بوك')),
  lookUp('instagram-lookup', [WHO, DIG], says('instagram|insta', 'انستا|انستجرام')),
  lookUp('x-lookup', [WHO, DIG, WHEN_STARTED], says(String.raw`twitter|x\.com`, 'تويتر')),
  lookUp(
    'linkedin-lookup',
    [
      followedBy('who', 'works|worked|runs|owns|founded'),
      says('work history|works? at|worked at|employees|staff', 'بيشتغل|بتشتغل|اشتغل'),
    ],
    says('linked ?in', 'لينكد ?ان|لينكدان'),
  ),
  lookUp(
    'youtube-lookup',
    [WHO, DIG, WHEN_STARTED, HOW_STARTED],
    any(
      english('youtube (?:channel|account|creator)|youtuber'),
      followedBy('channel', 'youtube'),
      all(arabic('قناه'), says('youtube', 'يوتيوب')),
    ),
  ),
  [REPLICATE_TAG, ({ text }) => REPLICATE_TASK.test(text)],
];
