// Arabic for the Read aloud page.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'A book, read on this computer, in a voice that is downloaded once for each language. Nothing of the book is sent anywhere, and it remembers the sentence you stopped on.':
    'كتاب يُقرأ على هذا الكمبيوتر بصوت يُنزَّل مرة واحدة لكل لغة. لا يُرسل من الكتاب شيء إلى أي مكان، ويُحفظ موضعك فيه.',
  'Press {key} or say “continue reading” to pick it back up.': 'اضغط {key} لتكمل.',
  'Press {key} to pick it back up.': 'اضغط {key} لتكمل.',
  'Say “continue reading” to pick it back up.': 'قل «continue reading» لتكمل.',
  'Selected text': 'النص المحدَّد',
  'What you asked me to read': 'ما طلبت قراءته',
  'Open a book…': 'افتح كتابًا…',
  'PDF, EPUB, Word, plain text, or a saved web page.': 'PDF أو EPUB أو Word أو نص عادي أو صفحة ويب محفوظة.',
  '…or find a free book by title or author': '…أو ابحث عن كتاب مجاني بالعنوان أو المؤلف',
  'Looking…': 'يبحث…',
  Search: 'بحث',
  'Public domain titles from Project Gutenberg. Downloaded once, then read offline.':
    'كتب الملكية العامة من مشروع Gutenberg. تُنزَّل مرة واحدة ثم تُقرأ دون اتصال.',
  'Nothing found for “{query}”. Gutenberg has public domain books only — anything still in copyright will not be there.':
    'لا نتائج لـ «{query}». لدى Gutenberg كتب الملكية العامة فقط، فلن تجد فيه ما زال محميًا بحقوق النشر.',
  'unknown author': 'مؤلف غير معروف',
  'Getting it…': 'يُنزَّل…',
  'Read this': 'اقرأ هذا',
  'Looking at the shelf…': 'ينظر في الرف…',
  'Nothing here. Open something and it will remember where you got to.':
    'لا شيء هنا. افتح شيئًا وسيتذكر أين وصلت.',
  'page {page} of {pages}': 'صفحة {page} من {pages}',
  'not started · {n} pages': 'لم يبدأ · {n} صفحة',
  'Carry on': 'أكمل',
  Read: 'اقرأ',
  'Start again from the beginning': 'ابدأ من جديد',
  'Take it off the shelf. The file is not touched.': 'أزله من الرف. لن يُمس الملف.',
  'reading page {n}': 'يقرأ الصفحة {n}',
  'the place is saved as you go': 'يُحفظ الموضع أولًا بأول',
  'Back to the page being read': 'العودة إلى الصفحة المقروءة',
  'page {n}': 'صفحة {n}',
  'Previous page': 'الصفحة السابقة',
  'Previous page — the reading carries on where it is': 'الصفحة السابقة، وتستمر القراءة في مكانها',
  'Next page': 'الصفحة التالية',
  'Next page — the reading carries on where it is': 'الصفحة التالية، وتستمر القراءة في مكانها',
  'Say that sentence again': 'أعد تلك الجملة',
  Pause: 'إيقاف مؤقت',
  'Speed — applies to the sentence already playing': 'السرعة، وتسري على الجملة الجارية',
  'Voice, speed, scrolling and page turning': 'الصوت والسرعة والتمرير وقلب الصفحات',
  'Close the reading controls': 'أغلق عناصر التحكم بالقراءة',
  'Close the book. The place is kept.': 'أغلق الكتاب. يُحفظ الموضع.',
  'There is no text on this page — it may be an image or a divider.':
    'لا نص في هذه الصفحة، فقد تكون صورة أو فاصلًا.',
  'Read from here': 'اقرأ من هنا',
  '— click to dismiss': '— انقر للإخفاء',
  SPEED: 'السرعة',
  'For what is in English.': 'لما هو بالإنجليزية.',
  VOICE: 'الصوت',
  'takes effect at the next sentence': 'يسري من الجملة التالية',
  'reads the sentence at the cursor so you can hear it': 'يقرأ الجملة الحالية لتسمعه',

  // On the dictation bar
  Reading: 'جارٍ القراءة',
  'Reading — page {n} of {total}': 'جارٍ القراءة — الصفحة {n} من {total}',
  '{title} — page {n} of {total}': '{title} — الصفحة {n} من {total}',
  'Page {n} of {total}': 'الصفحة {n} من {total}',
  'Carrying on with {title}…': 'متابعة {title}…',
  'Stopped — the place is saved': 'توقفت القراءة، والموضع محفوظ',
  'press play': 'اضغط تشغيل',
  'Nothing open — pick something to read': 'لا شيء مفتوحًا. اختر ما تريد قراءته',
  'Click anywhere in the window, then press play — the browser blocked the first sound.':
    'انقر في أي مكان من النافذة ثم اضغط التشغيل، فقد منع المتصفح أول صوت.',
} satisfies ArabicRows;
