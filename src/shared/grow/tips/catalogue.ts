// The tips, in the order in which they are offered. Ids are stored, so they never change.
// A tip's route must be a page that is built: a feature adds its tip together with its page.
import type { UiLanguage } from '../../settings/settings.ts';

export const TIP_HOTKEYS = [
  'hotkey',
  'agentHotkeyAlt',
  'noteHotkey',
  'readHotkey',
  'fixHotkey',
  'languageHotkey',
  'songHotkey',
] as const;

export type TipHotkey = (typeof TIP_HOTKEYS)[number];
export type Bilingual = Readonly<Record<UiLanguage, string>>;

export interface Tip {
  id: string;
  title: Bilingual;
  /** "{key}" stands for the binding of `key`. */
  body: Bilingual;
  action: Bilingual;
  route: string;
  /** Not offered while this one is off, or nothing would come of it. */
  key?: TipHotkey;
  /** Not offered once any of these is used: features that count, and the traces of others (`featuresUsed`). */
  skipIf?: readonly string[];
  /** Offered only once all of these are used. */
  needs?: readonly string[];
}

const SHOW_ME: Bilingual = { en: 'Show me', ar: 'أرني' };

export const TIPS: readonly [Tip, ...Tip[]] = [
  {
    id: 'dictate',
    title: { en: 'Say it instead of typing it', ar: 'قُلها بدل أن تكتبها' },
    body: {
      en: 'Click into any text field, use {key} and talk. Your words land where the cursor is.',
      ar: 'انقر في أي حقل نص، واستخدم {key} وتكلّم، فتُكتب كلماتك عند المؤشر.',
    },
    action: SHOW_ME,
    route: 'settings/keys',
    key: 'hotkey',
    skipIf: ['dictation'],
  },
  {
    id: 'dictionary',
    title: { en: 'Teach it your names', ar: 'علّمه الأسماء التي تهمّك' },
    body: {
      en: 'Add the people, products and terms you say often, with the misspellings that you see, and Dorvane spells them your way.',
      ar: 'أضف الأشخاص والمنتجات والمصطلحات التي تكررها، مع الكتابة الخاطئة التي تراها، فيكتبها Dorvane كما تريد.',
    },
    action: { en: 'Open the dictionary', ar: 'افتح القاموس' },
    route: 'dictionary',
    skipIf: ['dictionary'],
  },
  {
    id: 'agent',
    title: { en: 'Hand over a task', ar: 'سلّم مهمة للوكيل' },
    body: {
      en: 'Use {key} and say what you want done, like “tidy my Downloads folder”.',
      ar: 'استخدم {key} وقل ما تريد إنجازه، مثل «رتّب مجلد التنزيلات».',
    },
    action: SHOW_ME,
    route: 'settings/keys',
    key: 'agentHotkeyAlt',
    skipIf: ['agent'],
  },
  {
    id: 'snippets',
    title: { en: 'Never dictate it twice', ar: 'لا تُملِ النص نفسه مرتين' },
    body: {
      en: 'Save your address or a sign-off as a snippet. Say its short phrase and the whole text is typed.',
      ar: 'احفظ عنوانك أو خاتمة رسائلك في مقتطف. قل عبارته القصيرة فيُكتب النص كاملًا.',
    },
    action: { en: 'Make a snippet', ar: 'أنشئ مقتطفًا' },
    route: 'snippets',
    skipIf: ['snippet'],
    needs: ['dictation'],
  },
  {
    id: 'fix',
    title: { en: 'Fix what you already wrote', ar: 'صحّح ما كتبته' },
    body: {
      en: 'Select some text in any app and press {key}. Spelling and grammar are mended in place.',
      ar: 'حدّد نصًا في أي تطبيق واضغط {key}، فيُصحَّح الإملاء والنحو في مكانه.',
    },
    action: SHOW_ME,
    route: 'settings/keys',
    key: 'fixHotkey',
    skipIf: ['fix'],
  },
  {
    id: 'notes',
    title: { en: 'Say it before you forget it', ar: 'قُلها قبل أن تنساها' },
    body: {
      en: 'Press {key} anywhere and say a note. Begin with “remind me” or “wake me up”, and it becomes a reminder or an alarm.',
      ar: 'اضغط {key} من أي مكان وقل ملاحظتك. ابدأ بـ«ذكّرني» أو «أيقظني» فتصير تذكيرًا أو منبّهًا.',
    },
    action: { en: 'Open your notes', ar: 'افتح ملاحظاتك' },
    route: 'notes',
    key: 'noteHotkey',
    skipIf: ['note'],
  },
  {
    id: 'styles',
    title: { en: 'Formal or easy, as you like', ar: 'رسمي أو بسيط، كما تحب' },
    body: {
      en: 'Choose how your dictations come out. Where Dorvane can tell your apps apart, it switches by itself.',
      ar: 'اختر كيف يظهر ما تمليه. وحيث يميّز Dorvane بين تطبيقاتك يبدّل الأسلوب تلقائيًا.',
    },
    action: { en: 'Choose a style', ar: 'اختر أسلوبًا' },
    route: 'styles',
    skipIf: ['style'],
    needs: ['dictation'],
  },
  {
    id: 'voice-shortcuts',
    title: { en: 'One phrase, several steps', ar: 'عبارة واحدة وعدة خطوات' },
    body: {
      en: 'Make a voice shortcut that opens your apps and pages when you say “start my day”.',
      ar: 'أنشئ اختصارًا صوتيًا يفتح تطبيقاتك وصفحاتك حين تقول «ابدأ يومي».',
    },
    action: SHOW_ME,
    route: 'voice-shortcuts',
    skipIf: ['shortcut'],
  },
  {
    id: 'edit-to-teach',
    title: { en: 'Correct it once', ar: 'صحّحها مرة واحدة' },
    body: {
      en: 'If a word comes out wrong, fix it in the list on Home. The dictionary remembers for next time.',
      ar: 'إذا كُتبت كلمة خطأً فصحّحها في قائمة الصفحة الرئيسية، وسيتذكرها القاموس في المرة القادمة.',
    },
    action: SHOW_ME,
    route: 'home',
    skipIf: ['correction'],
    needs: ['dictation'],
  },
  {
    id: 'language',
    title: { en: 'Switch language in a moment', ar: 'بدّل اللغة في لحظة' },
    body: {
      en: 'Press {key} to choose the language you dictate in, without leaving your app.',
      ar: 'اضغط {key} لتختار لغة الإملاء دون أن تغادر تطبيقك.',
    },
    action: SHOW_ME,
    route: 'settings/keys',
    key: 'languageHotkey',
    skipIf: ['language_picked'],
    needs: ['dictation'],
  },
  {
    id: 'read-aloud',
    title: { en: 'Rest your eyes', ar: 'أرح عينيك' },
    body: {
      en: 'Select some text and press {key}, and it is read to you. Books work too, and keep your place.',
      ar: 'حدّد نصًا واضغط {key} فيُقرأ عليك. تعمل الكتب أيضًا وتحفظ موضعك.',
    },
    action: SHOW_ME,
    route: 'reader',
    key: 'readHotkey',
    skipIf: ['read_aloud'],
  },
  {
    id: 'meetings',
    title: { en: 'Listen, and let it take the notes', ar: 'استمع ودع التدوين عليه' },
    body: {
      en: 'When you join a call, Dorvane offers to write it down. Afterwards you get a summary, the tasks and a recap to send.',
      ar: 'حين تنضم إلى مكالمة يعرض Dorvane تدوينها. وبعدها تجد ملخصًا ومهامَّ ورسالة خلاصة جاهزة للإرسال.',
    },
    action: { en: 'Open Meetings', ar: 'افتح الاجتماعات' },
    route: 'meetings',
    key: 'hotkey',
    skipIf: ['meeting'],
  },
  {
    id: 'routines',
    title: { en: 'Ask once, every day', ar: 'اطلبها مرة لتتكرر كل يوم' },
    body: {
      en: 'Begin a task with “every weekday at nine”, and the agent does it by itself from then on.',
      ar: 'ابدأ المهمة بعبارة «كل يوم عمل في التاسعة» فينفّذها الوكيل وحده بعد ذلك.',
    },
    action: SHOW_ME,
    route: 'scheduled',
    skipIf: ['routine'],
    needs: ['agent'],
  },
  {
    id: 'own-keys',
    title: { en: 'Keys that suit your hands', ar: 'مفاتيح تناسب يديك' },
    body: {
      en: 'If a shortcut is a stretch, or another app already uses it, pick one of your own.',
      ar: 'إن كان الاختصار بعيدًا عن أصابعك أو يستخدمه تطبيق آخر، فاختر غيره.',
    },
    action: SHOW_ME,
    route: 'settings/keys',
    key: 'hotkey',
    skipIf: ['shortcuts_changed'],
  },
  {
    id: 'freezes',
    title: { en: 'A day off is allowed', ar: 'لا بأس بيوم راحة' },
    body: {
      en: 'A streak freeze covers a day you miss. Reach your daily goal while holding none, and you get one.',
      ar: 'تجميد السلسلة يغطي يومًا يفوتك. حقّق هدفك اليومي وليس معك تجميد فتحصل على واحد.',
    },
    action: { en: 'See your progress', ar: 'اعرض تقدّمك' },
    route: 'progress',
  },
];
