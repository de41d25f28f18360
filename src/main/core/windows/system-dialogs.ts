// The system's own file choosers and message boxes, in the interface's language.
import { platform } from '../../../platform/current.ts';
import type { FileChoice, MessageBox } from '../../../platform/dialogs.ts';
import { wordedBy } from '../store/interface-words.ts';

const inWords = wordedBy({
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
  OK: 'حسنًا',
});

/** Resolves with no paths when the user cancels. */
export function chooseFiles(choice: FileChoice & { pick: 'file' | 'files' | 'folder' }): Promise<string[]> {
  const { title, filters } = choice;
  return platform().dialogs.open({
    ...choice,
    ...(title && { title: inWords(title) }),
    ...(filters && { filters: filters.map((filter) => ({ ...filter, name: inWords(filter.name) })) }),
  });
}

/** Resolves with the index of the chosen button. */
export function showMessageBox(box: MessageBox): Promise<number> {
  const { title, message, detail, buttons } = box;
  return platform().dialogs.message({
    ...box,
    title: inWords(title),
    message: inWords(message),
    ...(detail && { detail: inWords(detail) }),
    buttons: buttons.map(inWords),
  });
}
