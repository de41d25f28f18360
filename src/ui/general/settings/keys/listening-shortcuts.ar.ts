// Arabic for the keys of what is listened to.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'Reads a book, a PDF or your selection aloud, on this computer. Press again to pause.':
    'يقرأ كتابًا أو ملف PDF أو ما حددته بصوت مسموع على هذا الكمبيوتر. اضغط مرة أخرى للإيقاف المؤقت.',
} satisfies ArabicRows;
