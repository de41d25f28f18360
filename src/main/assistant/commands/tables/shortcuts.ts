// Which phrases press which keys: in particular applications, anywhere, and on the media keys.
// Arabic is in the form that `arabicPhrase` gives: without articles, "this" and politeness. It names what is on the
// screen, or is a word of its own for the key. «انزل تحت» alone asks somebody to come down.
import type { ActionStep } from '../../../../shared/commands/action-plan.ts';
import type { CommandLabel } from './done-texts.ts';
import { type CommandContext, inBrowser, showsSite } from '../recognise/context.ts';
import { hasVsCodeKeys } from '../../../../shared/focus/programs.ts';
import { forms, type PhraseForms } from '../../../../shared/text/phrase-forms.ts';

export interface ShortcutRow {
  matches: PhraseForms;
  inArabic?: PhraseForms;
  combo: string;
  label: CommandLabel;
  /** It has worked once something new is on the clipboard, or something is gone. */
  until?: ActionStep['until'];
}

interface AppShortcuts {
  name: string;
  applies: (context: CommandContext) => boolean;
  rows: readonly ShortcutRow[];
}

function row(notation: string, combo: string, label: CommandLabel, arabic?: string): ShortcutRow {
  return { matches: forms(notation), combo, label, ...(arabic && { inArabic: forms(arabic) }) };
}

function copying(shortcut: ShortcutRow): ShortcutRow {
  return { ...shortcut, until: 'copied' };
}

function deleting(shortcut: ShortcutRow): ShortcutRow {
  return { ...shortcut, until: 'deleted' };
}

const NAMED_TEXT_AR = '[كل] (كلام|حكي|نص|كلمه|جمله|فقره|خط|سطر|عنوان) [محدد|محدده]|[اللي] (محدد|محدده|مختار)';

const AR = {
  close: '(اقفل~|قفل~|اغلق~|سكر~|سد~)',
  erase: '(امسح~|احذف~|شيل~|محي~|امحي~)',
  iDid: '(اتمسح|اتمسحت|انمسح|انمسحت|انحذف|انحذفت|اتحذف|ضاع|عملته|عملتها|سويته|سويتها|كتبته|كتبتها|قلته|قلتها|مسحته|مسحتها|حذفته|حذفتها|شلته|راح|فات)',
  select: '(حدد~|ظلل~|علم~|اختار~|اختر~|سيلكت|سيليكت)',
  go: '(روح~|انتقل~|اذهب|ارجع~|انزل~|اطلع~|وديني|ودني|طلعني|نزلني)',
  turnInto: '(اعمل~|خلي~|خل|اجعل~|حط~|سوي~)',
  text: `[${NAMED_TEXT_AR}]`,
  tab: '(تاب|تابه|تبويب|تبويبه|علامه تبويب|tab)',
  window: '(شباك|نافذه|ويندو|window|برنامج|تطبيق)',
  track: '(اغنيه|تراك|مقطع|فيديو|سوره|حلقه|song|video)',
  next: '(تالي|تاليه|جاي|جايه|اللي (بعد|بعده|بعدها|بعديه|بعديها|جنبه|جاي|جايه))',
  previous: '(سابق|سابقه|اللي (قبل|قبله|قبلها|قبليه|قبليها|فات|فاتت))',
};

const YOUTUBE = [
  row(
    'make [the|this] (video|player) (bigger|full screen|fullscreen|large); [go] (full screen|fullscreen) [[the] video]',
    'f',
    'Fullscreen',
    `[كبر~ ${AR.track}] (ملء شاشه|شاشه كامله|فول سكرين|فل سكرين); كبر~ فيديو`,
  ),
  row('(exit|leave|close) (full screen|fullscreen)', 'f', 'Exit fullscreen'),
  row('(theater|theatre|cinema) [mode]; [make (it|the video)] (wide|widescreen)', 't', 'Theater mode'),
  row('mini player; miniplayer', 'i', 'Miniplayer'),
  row(
    '[turn on|turn off|toggle] (captions|subtitles|cc)',
    'c',
    'Captions',
    `[open|${AR.close}|شيل~|حط~] (ترجمه|كابشن|سبتايتل)`,
  ),
  row('(next|skip to the next) video', 'shift+n', 'Next video', `[open|هات~] فيديو ${AR.next}`),
  row('(previous|last) video', 'shift+p', 'Previous video', `[open|هات~|ارجع~] فيديو ${AR.previous}`),
  row('speed [it] up; faster; play faster', 'shift+period', 'Faster', `سرع~ [فيديو]; اسرع`),
  row('slow [it] down; slower; play slower', 'shift+comma', 'Slower', `(بطي~|ابطي~) [فيديو]; ابطا`),
  row('(mute|unmute) [it|the video]', 'm', 'Mute'),
];

const VS_CODE = [
  row('[open [the]] command palette', 'ctrl+shift+p', 'Command palette'),
  row('quick open; go to file; open file', 'ctrl+p', 'Quick open'),
  row('[toggle|open|show|hide] [the] terminal', 'ctrl+grave', 'Terminal'),
  row('[toggle|open|show|hide] [the] (side bar|sidebar)', 'ctrl+b', 'Sidebar'),
  row('(find|search) in [all] files', 'ctrl+shift+f', 'Find in files'),
  row('(go to|goto) line', 'ctrl+g', 'Go to line'),
  row('[toggle] comment [this|it|the line]', 'ctrl+slash', 'Toggle comment'),
  row('format [this|it|the] [file|document|code]', 'shift+alt+f', 'Format document'),
  row('rename [this|it|the symbol]', 'f2', 'Rename symbol'),
  row('[open|show] [the] explorer', 'ctrl+shift+e', 'Explorer'),
  row('[open|show] [the] source control', 'ctrl+shift+g', 'Source control'),
  row('[toggle|open|show|hide] [the] (panel|problems)', 'ctrl+j', 'Panel'),
  row('new window', 'ctrl+shift+n', 'New window'),
];

const CHATGPT = [
  row(
    'new chat; start a new chat',
    'ctrl+shift+o',
    'New chat',
    `[open|ابدا~] (شات|محادثه|دردشه) (جديد|جديده)`,
  ),
  row('(focus|go to) [the] (input|prompt|message box)', 'shift+escape', 'Focus input'),
  row('[toggle|show|hide] [the] (side bar|sidebar)', 'ctrl+shift+s', 'Sidebar'),
  copying(row('copy [the] last (response|reply|answer)', 'ctrl+shift+c', 'Copied last response')),
];

const CHROME = [
  row('[focus|go to|open] [the] address bar; focus the url bar', 'ctrl+l', 'Address bar'),
  row('[open] [a|an] incognito [window]; private window', 'ctrl+shift+n', 'Incognito'),
  row('[open|toggle|show] (dev tools|devtools); inspect [element]', 'ctrl+shift+i', 'DevTools'),
  row('bookmark [this|it|the page]', 'ctrl+d', 'Bookmarked'),
  row('[open|show] [my] history', 'ctrl+h', 'History'),
  row('[open|show] [my] downloads', 'ctrl+j', 'Downloads'),
  row('find (on|in) [this|the] page', 'ctrl+f', 'Find on page'),
  row('(mute|unmute) [this|the] tab', 'ctrl+m', 'Mute tab'),
];

export const APP_SHORTCUTS: readonly AppShortcuts[] = [
  { name: 'YouTube', applies: (context) => showsSite(context, 'youtube'), rows: YOUTUBE },
  { name: 'VS Code', applies: ({ process }) => hasVsCodeKeys(process), rows: VS_CODE },
  { name: 'ChatGPT', applies: (context) => showsSite(context, 'chatgpt'), rows: CHATGPT },
  { name: 'Chrome', applies: inBrowser, rows: CHROME },
];

/** Tried before `SHORTCUTS`, and only in a browser. */
export const BROWSER_SHORTCUTS = [
  row('[open [a]] new tab', 'ctrl+t', 'New tab', `[open] (${AR.tab}|صفحه) (جديد|جديده); open ${AR.tab}`),
  row('(close|shut) [this|the] tab', 'ctrl+w', 'Closed tab', `${AR.close} (${AR.tab}|صفحه)`),
  row(
    '(open|reopen) [the] [last|closed] tab (again|back); reopen [the] [last] [closed] tab',
    'ctrl+shift+t',
    'Reopened tab',
    `(open|رجع~) [اخر] ${AR.tab} [اللي] (قفلته|اتقفل|سكرته|اغلقته|اتقفلت|مغلق)`,
  ),
  row(
    '[go to|switch to] next tab',
    'ctrl+tab',
    'Next tab',
    `[${AR.go}|غير~|بدل~] [علي|الي] ${AR.tab} (${AR.next}|تاني|تانيه|ثاني|ثانيه); (غير~|بدل~) ${AR.tab}`,
  ),
  row(
    '[go to|switch to] (previous|last|prior) tab',
    'ctrl+shift+tab',
    'Previous tab',
    `[${AR.go}|غير~|بدل~] [علي|الي] ${AR.tab} ${AR.previous}`,
  ),
  row(
    '[go|navigate] back; go back (a page|one page)',
    'alt+left',
    'Back',
    `(ارجع~|رجوع) صفحه [ورا|لورا]; [${AR.go}|رجعني] (صفحه|لصفحه|للصفحه) ${AR.previous}`,
  ),
  row('[go] forward', 'alt+right', 'Forward', `[${AR.go}] صفحه ${AR.next}`),
];

export const SHORTCUTS = [
  row(
    '(refresh|reload) [[this|the] page]',
    'f5',
    'Refreshed',
    `(حدث~|جدد~) صفحه; (ريفرش|ريفريش|ري لود) [صفحه]; تحديث [صفحه]; حمل~ صفحه (تاني|من جديد|من اول|مره تانيه)`,
  ),
  row(
    '[scroll|page] down',
    'pagedown',
    'Scrolled down',
    `(انزل~|نزل~|نزال~|مرر~) (صفحه (تحت|لتحت|اسفل|لاسفل)|(تحت|لتحت|اسفل|لاسفل) [في] صفحه); (انزل~|نزل~) [في] صفحه; سكرول [صفحه] (تحت|لتحت|داون|down)`,
  ),
  row(
    '[scroll|page] up',
    'pageup',
    'Scrolled up',
    `(اطلع~|اصعد~|طلع~|طلاع~|ارفع~|مرر~) (صفحه (فوق|لفوق|اعلي|لاعلي)|(فوق|لفوق|اعلي|لاعلي) [في] صفحه); (اطلع~|طلع~|ارفع~) [في] صفحه; سكرول [صفحه] (فوق|لفوق|اب|up)`,
  ),
  row(
    '[go to [the]] top [of [the] page]',
    'ctrl+home',
    'Top of page',
    `[${AR.go}] [الي|علي] (اعلي|لاعلي) صفحه`,
  ),
  row(
    '[go to [the]] bottom [of [the] page]; (right|all the way) to the bottom [of [the] page]',
    'ctrl+end',
    'Bottom of page',
    `[${AR.go}] [الي|علي] (اسفل|لاسفل) صفحه`,
  ),
  row(
    'select (all|everything) [of it|of this]; highlight (all|everything)',
    'ctrl+a',
    'Selected all',
    `${AR.select} [علي] (كل|كله|كلها|اول); ${AR.select} [علي] (كلام|نص|ملف|صفحه) (كله|كلها); ${AR.select} [علي] كل (كلام|نص|حاجه|شي|شيء); تحديد كل`,
  ),
  copying(
    row(
      'copy [it|this|that]',
      'ctrl+c',
      'Copied',
      `انسخ~ ${AR.text}; (نسخ|كوبي|نسخه من|خد~ نسخه من) ${AR.text}`,
    ),
  ),
  copying(row('cut [it|this|that]', 'ctrl+x', 'Cut', `قص~ ${AR.text}`)),
  row(
    'paste [it|this|that]',
    'ctrl+v',
    'Pasted',
    `(الصق~|الزق~|لزق~|بيست) (${AR.text}|منسوخ|[كلام|نص] اللي (نسخته|نسختها)) [هنا|هون|هني]; (لصق|لزق); (حط~|هات~) [كلام] اللي (نسخته|نسختها) [هنا|هون|هني]`,
  ),
  row(
    'undo [it|that|this]; scratch that',
    'ctrl+z',
    'Undo',
    `تراجع~ [عن] [ذلك|خطوه|تعديل|تغيير|حذف|مسح]; ارجع; رجوع; (ارجع~|رجع~) خطوه [ورا|لورا]; (اندو|undo);
    (الغي~|رجع~|تراجع~ عن) (تعديل|تغيير|خطوه|حاجه) (اخير|اخيره); رجع~ [اخر] (كلام|نص|كلمه|جمله|فقره) [[اللي] ${AR.iDid}]; (الغي~|رجع~|استرجع~|عيد~|تراجع~ عن|ارجع~ في) (اخر (حاجه|خطوه|تعديل|تغيير|شي|شيء) [${AR.iDid}]|[كلام] اللي ${AR.iDid}); ${AR.erase} [كلام] اللي (كتبته|كتبتها)`,
  ),
  row(
    'redo [it|that|this]',
    'ctrl+y',
    'Redo',
    `(ريدو|redo); (اعد|اعاده|عيد~) (تنفيذ|اخر (خطوه|حاجه)|(اللي|ما|الذي) (تراجعت عنه|لغيته|الغيته))`,
  ),
  row(
    'save [it|this|that|the file]',
    'ctrl+s',
    'Saved',
    `احفظ~; (احفظ~|خزن~) (ملف|مستند|شغل|تعديلات|تغييرات); (حفظ|سيف) [ملف]`,
  ),
  row(
    '[make (it|this|that)] bold; bold (it|this|that)',
    'ctrl+b',
    'Bold',
    `خط (عريض|غامق); غمق~ ${AR.text}; ${AR.text} (بولد|bold); ${AR.turnInto} ${AR.text} [خط] (بولد|عريض|عريضا|غامق|غامقا|تقيل|bold)`,
  ),
  row(
    '[make (it|this|that)] (italic|italics); (italicise|italicize) [it|this|that]',
    'ctrl+i',
    'Italic',
    `خط مايل; مايل; ايتاليك; ميل~ (كلام|نص|كلمه|خط|سطر) [محدد]; ${AR.turnInto} ${AR.text} [خط] (مايل|مايله|مايلا|ايتاليك|italic)`,
  ),
  row(
    'underline [it|this|that]',
    'ctrl+u',
    'Underline',
    `[حط~|ضع~|ارسم~] (خط|خطا) (تحته|تحتها|تحت ${AR.text}); (تحته|تحتها|حط~ تحته|حط~ تحتها|حط~ تحت ${AR.text}) خط; (اندرلاين|اندر لاين)`,
  ),
  row('delete [the] selection', 'delete', 'Deleted', `${AR.erase} [كلام|نص|اللي] (محدد|مختار)`),
  deleting(
    row(
      'delete (that|this|it)',
      'delete',
      'Deleted',
      `(امسح~|احذف~) ${AR.text}; ${AR.erase} (${NAMED_TEXT_AR})`,
    ),
  ),
  row(
    'delete [the] (last|previous) word; delete [a|one] word',
    'ctrl+backspace',
    'Deleted last word',
    `${AR.erase} (اخر كلمه [${AR.iDid}]|كلمه (اخيره|${AR.previous}))`,
  ),
  row(
    'select [the] (last|previous) word',
    'ctrl+shift+left',
    'Selected last word',
    `${AR.select} [علي] (اخر كلمه|كلمه (اخيره|${AR.previous}))`,
  ),
  row('select [the|this] [last|current] line', 'shift+home', 'Selected line', `${AR.select} [علي] [اخر] سطر`),
  row(
    '[go to|jump to|move to] [the] (start|beginning) of [the|this] line',
    'home',
    'Start of line',
    `[${AR.go}] [الي|علي] (اول|لاول|بدايه|لبدايه) سطر`,
  ),
  row(
    '[go to|jump to|move to] [the] end of [the|this] line',
    'end',
    'End of line',
    `[${AR.go}] [الي|علي] (اخر|لاخر|نهايه|لنهايه) سطر`,
  ),
  row(
    '(go to|jump to|move to) [the] (start|beginning) [of [the|this] (document|page|file|text)]',
    'ctrl+home',
    'Start',
    `${AR.go} [الي|علي] (اول|لاول|بدايه|لبدايه) [ملف|مستند|نص|كلام]; [${AR.go}] [الي|علي] (اول|لاول|بدايه|لبدايه) صفحه`,
  ),
  row(
    '(go to|jump to|move to) [the] end [of [the|this] (document|page|file|text)]',
    'ctrl+end',
    'End',
    `${AR.go} [الي|علي] (اخر|لاخر|نهايه|لنهايه) [ملف|مستند|نص|كلام]; [${AR.go}] [الي|علي] (اخر|لاخر|نهايه|لنهايه) صفحه`,
  ),
  row(
    'find; open find; find (in|on) [this|the] (document|file|page)',
    'ctrl+f',
    'Find',
    `(دور~|ابحث~|بحث) في (صفحه|ملف|مستند|نص); فايند`,
  ),
  row(
    '[go] (full screen|fullscreen); exit (full screen|fullscreen)',
    'f11',
    'Full screen',
    `[${AR.turnInto}] (ملء شاشه|شاشه كامله|فول سكرين|فل سكرين)`,
  ),
  row('zoom in', 'ctrl+plus', 'Zoomed in', `(كبر~|قرب~) (خط|صفحه|كلام|عرض|شاشه); زوم [ان]`),
  row('zoom out', 'ctrl+minus', 'Zoomed out', `(صغر~|بعد~) (خط|صفحه|كلام|عرض|شاشه); زوم اوت`),
  row(
    'reset zoom; actual size',
    'ctrl+0',
    'Reset zoom',
    `رجع~ (خط|صفحه|زوم) [ل] (عادي|طبيعي|لعادي|لطبيعي); حجم (طبيعي|اصلي)`,
  ),
  row(
    '(switch|change) (window|windows); alt tab',
    'alt+tab',
    'Switched window',
    `(بدل~|غير~|حول~) (نافذه|ويندو|window); (بدل~|غير~|حول~|انتقل~|روح~) [علي|الي] ${AR.window} (تاني|تانيه|ثاني|ثانيه|اخر); (بدل~|تنقل~) بين (برامج|نوافذ|شبابيك|تطبيقات)`,
  ),
  row(
    '(minimise|minimize) [this|it|the window]',
    'win+down',
    'Minimised',
    `(صغر~|خبي~|اخفي~|اخف~) ${AR.window} [تحت]; نزل~ ${AR.window} تحت`,
  ),
  row(
    '(maximise|maximize) [this|it|the window]',
    'win+up',
    'Maximised',
    `(كبر~|وسع~) ${AR.window} [علي ([كل] شاشه|شاشه (كلها|كامله))]`,
  ),
  // «اقفل الشباك» is said of the one in the wall.
  row(
    'close [this|the] window',
    'alt+f4',
    'Closed window',
    `${AR.close} (نافذه|ويندو|window|برنامج|تطبيق); اخرج~ من (برنامج|تطبيق)`,
  ),
  row(
    'show [the] desktop',
    'win+d',
    'Desktop',
    `[open|وريني|ورجيني|فرجيني|طلع~|اظهر~|اعرض~|روح~] [علي] (سطح مكتب|لسطح مكتب|ديسكتوب|ديسك توب)`,
  ),
  row(
    '[take a] screenshot; take a (picture|screenshot|photo) of (the|my) screen; snip; snipping tool',
    'win+shift+s',
    'Screenshot',
    `(صور~|لقط~|التقط~) [صوره|لقطه] [من] شاشه; (لقطه|صوره) [من] شاشه; (سكرين شوت|سكرينشوت|سكرين)`,
  ),
  row(
    '[move [it|this] to the] left (half|side)',
    'win+left',
    'Snapped',
    `(حط~|ودي~|حرك~|انقل~) ${AR.window} [علي|عا] (شمال|يسار)`,
  ),
  row(
    '[move [it|this] to the] right (half|side)',
    'win+right',
    'Snapped',
    `(حط~|ودي~|حرك~|انقل~) ${AR.window} [علي|عا] (يمين)`,
  ),
  row('escape; press escape; hit escape', 'escape', 'Escape', `[اضغط~|دوس~] (اسكيب|escape)`),
];

/** As often as was said: "delete the last two words" */
export const DELETED_WORDS = {
  matches: forms('delete [the] (last|previous) COUNT words'),
  inArabic: forms(`${AR.erase} اخر (كلمتين|COUNT (كلمات|كلمه))`),
  combo: 'ctrl+backspace',
  most: 20,
};

/** Said alone. Among other words they are spoken marks. */
export const NEW_LINES: readonly (Omit<ShortcutRow, 'combo'> & { repeat: number })[] = [
  {
    matches: forms('[start|add|insert] [a] new line'),
    inArabic: forms('[ابدا~|افتح~|انزل~ [علي|في]] سطر جديد; (نزل~|انزل~) سطر [تحت]'),
    repeat: 1,
    label: 'New line',
  },
  { matches: forms('two new lines'), inArabic: forms('سطرين (جداد|جديدين)'), repeat: 2, label: 'New lines' },
  {
    matches: forms('[start|add|insert] [a] new paragraph'),
    inArabic: forms('[ابدا~|افتح~] (فقره|براجراف) (جديد|جديده)'),
    repeat: 2,
    label: 'New paragraph',
  },
];

const VOLUME_STEPS = 4;

const LOUDER_AR =
  '[خلي~] صوت اعلي; صوت (واطي|ضعيف) (عليه|ارفعه|زوده); (علي~|عل|زد|ارفع~|رفع~|زود~|زيد~|كبر~) [مستوي] صوت';
const QUIETER_AR =
  '[خلي~] صوت (اوطي|اقل); صوت عالي (وطيه|اخفضه|قلله); (وطي~|وط|اخفض~|خفض~|قلل~|نزل~|قصر~|هدي~|خفف~|نقص~) [علي|من] [مستوي] صوت';

function volume(direction: string, inOneWord: string): string {
  return `[turn [the]] (volume ${direction}|volume${direction}) [a bit|a little|please]; ${inOneWord}`;
}

const MEDIA_KEY = { reason: 'media key' };
const VOLUME_KEY = { reason: 'volume key', repeat: VOLUME_STEPS };

export const MEDIA_KEYS: readonly (ShortcutRow & { reason: string; repeat?: number })[] = [
  {
    ...row(
      '(play|pause|resume|stop) (it|this|that|the (video|song|music|track|audio)); play/pause',
      'mediaplaypause',
      'Play/pause',
      `(open|شغل~|وقف~|اوقف~|كمل~|بوز) (اغنيه|اغاني|موسيقي|موسيقا|فيديو|مقطع|فيلم|قران|راديو)`,
    ),
    ...MEDIA_KEY,
  },
  {
    ...row(
      '(next|skip [this|it]) (song|track|video)',
      'medianext',
      'Next track',
      `شغل~ اللي (بعده|بعدها|بعديها); [open|هات~|شغل~] ${AR.track} ${AR.next}; (غير~|فوت~|عدي~) اغنيه`,
    ),
    ...MEDIA_KEY,
  },
  {
    ...row(
      '(previous|last|go back a) (song|track|video)',
      'mediaprev',
      'Previous track',
      `[open|هات~|شغل~|ارجع~|رجع~] ${AR.track} ${AR.previous}`,
    ),
    ...MEDIA_KEY,
  },
  { ...row(volume('up', 'louder'), 'volumeup', 'Volume up', LOUDER_AR), ...VOLUME_KEY },
  { ...row(volume('down', 'quieter'), 'volumedown', 'Volume down', QUIETER_AR), ...VOLUME_KEY },
  {
    ...row(
      '(mute|unmute) [it|this|the (sound|audio|volume)]',
      'volumemute',
      'Mute',
      `(اكتم~|${AR.close}|سكت~|اسكت~|طفي~|اطفي~|اقطع~|كتم) صوت [خالص|تماما|نهائي|نهائيا]; ميوت; (الغي~|شيل~|open|شغل~|رجع~) (كتم|صوت)`,
    ),
    reason: 'mute key',
  },
];
