// The system's own file choosers and message boxes, in the interface's language.
import { platform } from '../../../platform/current.ts';
import type { FileChoice, MessageBox } from '../../../platform/dialogs.ts';
import { wordedBy } from '../store/interface-words.ts';

const ARABIC = {
  'All files': 'كل الملفات',
  Documents: 'المستندات',
  'Books and documents': 'الكتب والمستندات',
  Export: 'ملف التصدير',
  Videos: 'الفيديوهات',
  Music: 'الموسيقى',
  'Read aloud': 'القراءة بصوت عالٍ',
  'Choose the export file': 'اختر ملف التصدير',
  'Choose your Obsidian vault': 'اختر خزنة Obsidian',
  'Where your music is': 'مكان موسيقاك',
  'Music to put under the video': 'موسيقى ترافق الفيديو',
  'Open a video to edit': 'افتح فيديو لتحريره',
  'Dorvane needs to restart': 'يحتاج Dorvane إلى إعادة التشغيل',
  "Dorvane's screen stopped responding repeatedly.": 'توقفت شاشة Dorvane عن الاستجابة أكثر من مرة.',
  'Your account and saved work are still on this computer. Restart the screen to try again.':
    'حسابك وعملك المحفوظ ما زالا على هذا الكمبيوتر. أعد تشغيل الشاشة للمحاولة مجددًا.',
  'Restart screen': 'إعادة تشغيل الشاشة',
  'Close Dorvane': 'إغلاق Dorvane',
  'Dorvane could not detect hotkeys': 'تعذّر على Dorvane رصد الاختصارات',
  'The global keyboard hook failed to start. Grant Dorvane Input Monitoring / Accessibility permission, then restart Dorvane.':
    'تعذّر بدء مراقبة لوحة المفاتيح. امنح Dorvane إذن مراقبة الإدخال أو تسهيلات الاستخدام، ثم أعد تشغيله.',
  'The global keyboard hook failed to start. A security program may be blocking it. Allow Dorvane there, then restart Dorvane.':
    'تعذّر بدء مراقبة لوحة المفاتيح. قد يكون برنامج حماية يمنعها. اسمح لـ Dorvane فيه، ثم أعد تشغيله.',
  'The global keyboard hook failed to start. It needs an X11 session: choose one when you sign in, then start Dorvane.':
    'تعذّر بدء مراقبة لوحة المفاتيح. تحتاج إلى جلسة X11: اختر واحدة عند تسجيل الدخول، ثم شغّل Dorvane.',
  OK: 'حسنًا',
};

/** A text without a row here does not compile. */
type DialogText = keyof typeof ARABIC;

export interface NamedFiles {
  name: DialogText;
  extensions: string[];
}

interface AskedFiles extends Omit<FileChoice, 'title' | 'filters'> {
  pick: 'file' | 'files' | 'folder';
  title?: DialogText;
  filters?: readonly NamedFiles[];
}

interface WordedBox extends Omit<MessageBox, 'title' | 'message' | 'detail' | 'buttons'> {
  title: DialogText;
  message: DialogText;
  detail?: DialogText;
  buttons: readonly DialogText[];
}

const inWords = wordedBy(ARABIC);

/** Resolves with no paths when the user cancels. */
export function chooseFiles({ title, filters, ...choice }: AskedFiles): Promise<string[]> {
  return platform().dialogs.open({
    ...choice,
    ...(title && { title: inWords(title) }),
    ...(filters && { filters: filters.map((filter) => ({ ...filter, name: inWords(filter.name) })) }),
  });
}

/** Resolves with the index of the chosen button. */
export function showMessageBox({ title, message, detail, buttons, ...box }: WordedBox): Promise<number> {
  return platform().dialogs.message({
    ...box,
    title: inWords(title),
    message: inWords(message),
    ...(detail && { detail: inWords(detail) }),
    buttons: buttons.map((button) => inWords(button)),
  });
}
