// What the bar says when a voice command was carried out, in the interface's language.
import { said, type Said, type TextValues } from '../../../../shared/language/said.ts';
import { ARABIC_PAGE_NAMES } from '../../../../shared/settings/page-names.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';

const IN_ARABIC = {
  'Opened {name}': 'فُتح {name}',
  'New tab — {name}': 'تبويب جديد: {name}',
  'Rewound {n}s': 'رجوع {n} ث',
  'Skipped {n}s': 'تقديم {n} ث',
  'Pressed Enter': 'ضُغط Enter',
  'Saved to notes': 'حُفظ في الملاحظات',

  Fullscreen: 'ملء الشاشة',
  'Exit fullscreen': 'الخروج من ملء الشاشة',
  'Theater mode': 'وضع المسرح',
  Miniplayer: 'المشغّل المصغّر',
  Captions: 'الترجمة النصية',
  'Next video': 'الفيديو التالي',
  'Previous video': 'الفيديو السابق',
  Faster: 'أسرع',
  Slower: 'أبطأ',
  Mute: 'كتم الصوت',
  'Play/pause': 'تشغيل أو إيقاف مؤقت',
  'Next track': 'المقطع التالي',
  'Previous track': 'المقطع السابق',
  'Volume up': 'رفع الصوت',
  'Volume down': 'خفض الصوت',

  'Command palette': 'لوحة الأوامر',
  'Quick open': 'الفتح السريع',
  Terminal: 'النافذة الطرفية',
  Sidebar: 'الشريط الجانبي',
  'Find in files': 'البحث في الملفات',
  'Go to line': 'الانتقال إلى سطر',
  'Toggle comment': 'تبديل التعليق',
  'Format document': 'تنسيق المستند',
  'Rename symbol': 'إعادة تسمية الرمز',
  Explorer: 'المستكشف',
  'Source control': 'التحكم بالمصدر',
  Panel: 'اللوحة',

  'New window': 'نافذة جديدة',
  'New chat': 'محادثة جديدة',
  'Focus input': 'الانتقال إلى مربع الكتابة',
  'Copied last response': 'نُسخ آخر رد',
  'Address bar': 'شريط العنوان',
  Incognito: 'نافذة خاصة',
  DevTools: 'أدوات المطوّر',
  Bookmarked: 'أُضيفت إلى الإشارات المرجعية',
  History: 'السجل',
  Downloads: 'التنزيلات',
  'Find on page': 'البحث في الصفحة',
  'Mute tab': 'كتم صوت التبويب',
  'New tab': 'تبويب جديد',
  'Closed tab': 'أُغلق التبويب',
  'Reopened tab': 'أُعيد فتح التبويب',
  'Next tab': 'التبويب التالي',
  'Previous tab': 'التبويب السابق',
  Back: 'رجوع',
  Forward: 'تقدّم',
  Refreshed: 'تم التحديث',

  'New line': 'سطر جديد',
  'New lines': 'سطران جديدان',
  'New paragraph': 'فقرة جديدة',
  'Scrolled down': 'تمرير إلى الأسفل',
  'Scrolled up': 'تمرير إلى الأعلى',
  'Top of page': 'أعلى الصفحة',
  'Bottom of page': 'أسفل الصفحة',
  'Selected all': 'تم تحديد الكل',
  'Selected last word': 'تم تحديد آخر كلمة',
  'Selected line': 'تم تحديد السطر',
  Copied: 'تم النسخ',
  Cut: 'تم القص',
  Pasted: 'تم اللصق',
  Undo: 'تراجع',
  Redo: 'إعادة',
  Saved: 'تم الحفظ',
  Bold: 'خط عريض',
  Italic: 'خط مائل',
  Underline: 'خط تحت النص',
  Deleted: 'تم الحذف',
  'Deleted last word': 'حُذفت آخر كلمة',
  'Deleted last words': 'حُذفت آخر الكلمات',
  'Start of line': 'أول السطر',
  'End of line': 'آخر السطر',
  Start: 'البداية',
  End: 'النهاية',
  Find: 'البحث',

  'Full screen': 'ملء الشاشة',
  'Zoomed in': 'تكبير العرض',
  'Zoomed out': 'تصغير العرض',
  'Reset zoom': 'العرض بالحجم الأصلي',
  'Switched window': 'تم تبديل النافذة',
  Minimised: 'صُغّرت النافذة',
  Maximised: 'كُبّرت النافذة',
  'Closed window': 'أُغلقت النافذة',
  Desktop: 'سطح المكتب',
  Screenshot: 'لقطة شاشة',
  Snapped: 'ثُبّتت النافذة إلى الجانب',
  Escape: 'خروج',
};

/** A label that a rule gives to its command: the compiler asks for its Arabic. */
export type CommandLabel = keyof typeof IN_ARABIC;

export const doneText = wordedBy<CommandLabel>({ ...ARABIC_PAGE_NAMES, ...IN_ARABIC });

/** The label of a rule's plan. */
export function doneLabel(label: CommandLabel, values?: TextValues): Said {
  return said(label, values);
}
