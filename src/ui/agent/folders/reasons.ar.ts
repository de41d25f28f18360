// Why a folder, a file or a link could not be used: the end of a sentence.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  // Folders
  'a folder needs a name': 'المجلد يحتاج إلى اسم',
  'there is already a folder called "{name}"': 'يوجد مجلد باسم «{name}» من قبل',
  'there is no folder by that name': 'لا يوجد مجلد بهذا الاسم',
  'there is no {id} in this folder — read its INDEX.md for the ids':
    'لا يوجد {id} في هذا المجلد. المعرّفات في ملف INDEX.md فيه',
  'there is no folder called "{name}"': 'لا يوجد مجلد باسم «{name}»',
  'the list of files in this folder cannot be read right now — try again in a moment':
    'لا يمكن قراءة قائمة ملفات هذا المجلد الآن. حاول مرة أخرى بعد قليل',
  'a link in this folder leads out of it, and nothing is saved there':
    'في هذا المجلد رابط يقود إلى خارجه، ولا يُحفظ شيء هناك',

  // Links and pasted text
  'that is not a web link': 'هذا ليس رابط ويب',
  'that page needs signing in, so it cannot be read by its link — paste its text instead':
    'تتطلب هذه الصفحة تسجيل الدخول، فلا يمكن قراءتها من رابطها. الصق نصها بدلًا من ذلك',
  'that page asks to sign in, so its content cannot be read by the link — paste the text instead':
    'تطلب هذه الصفحة تسجيل الدخول، فلا يمكن قراءة محتواها من الرابط. الصق النص بدلًا من ذلك',
  'that page has no readable text — if it shows after signing in, paste its text instead':
    'لا نص مقروءًا في هذه الصفحة. إن كان يظهر بعد تسجيل الدخول فالصقه بدلًا من ذلك',
  'that file is over 25 MB — download it and add the file instead':
    'حجم هذا الملف أكبر من 25 ميجابايت. نزّله وأضف الملف بدلًا من الرابط',
  'the page answered {status}': 'ردّت الصفحة بالرمز {status}',
  'the page took too long to answer': 'تأخرت الصفحة في الرد',
  'that file did not come from a link': 'لم يأتِ هذا الملف من رابط',
  'there is no text to save': 'لا نص لحفظه',
  'that is too much text for one file — split it up': 'هذا النص أطول من أن يكون ملفًا واحدًا. قسّمه',

  // Files
  'it could not be read': 'تعذّرت قراءته',
  '{name} is not a file': '{name} ليس ملفًا',
  '{extension} is not a kind of file a folder can read yet':
    '{extension} ليس نوعًا من الملفات يمكن للمجلد قراءته بعد',
  'a file with no extension': 'ملف بلا امتداد',
  'this PDF has no readable text — it is pictures of pages, and they could not be read on this computer':
    'لا نص مقروءًا في ملف PDF هذا، فهو صور لصفحات تعذّرت قراءتها على هذا الكمبيوتر',
  'this PDF is locked with a password, so it cannot be read': 'ملف PDF هذا مقفل بكلمة مرور، فلا يمكن قراءته',
  'this file is locked with a password, so it cannot be read': 'هذا الملف مقفل بكلمة مرور، فلا يمكن قراءته',
  'this file is empty, damaged or not a PDF': 'هذا الملف فارغ أو تالف أو ليس ملف PDF',
  'this .docx has no readable document part — it may be corrupt':
    'لا محتوى مقروءًا في ملف ‎.docx هذا. ربما كان تالفًا',
  'no readable content part in this file': 'لا محتوى مقروءًا في هذا الملف',
  'this deck has no slides that could be read': 'لا شرائح مقروءة في هذا العرض',
  'this file is not a readable EPUB archive': 'هذا الملف ليس كتاب EPUB مقروءًا',
  'that file has no sheets in it — it may not be a spreadsheet':
    'لا أوراق في هذا الملف. ربما لم يكن جدول بيانات',
  'every sheet in this workbook is empty': 'كل أوراق هذا المصنف فارغة',
  'this is the old Excel format (.xls) — open it in Excel and save it as .xlsx, or export it as CSV, then add it again':
    'هذه صيغة Excel القديمة (\u200e.xls). افتح الملف في Excel واحفظه بصيغة \u200e.xlsx أو صدّره بصيغة CSV، ثم أضفه من جديد',
  'this file has no rows in it': 'لا صفوف في هذا الملف',
  'this page has no readable text': 'لا نص مقروءًا في هذه الصفحة',
  'there is no text in this file': 'لا نص في هذا الملف',
  'this workbook has no sheets that could be read': 'لا أوراق مقروءة في هذا المصنف',
  'this EPUB has no readable text in it — it may be a collection of page images':
    'لا نص مقروءًا في ملف EPUB هذا. ربما كان مجموعة صور لصفحات',
  'this PDF contains no text layer — it is almost certainly a scan or a photograph of a document, so there are no words in it to read, only pictures of words':
    'ملف PDF هذا بلا نص. الأرجح أنه مسح ضوئي أو صورة لمستند، فليس فيه كلمات تُقرأ بل صور كلمات',
  "this PDF's fonts use a custom encoding that cannot be decoded without the font itself, so the text comes out as nonsense. Open it and read it from a screenshot instead.":
    'خطوط ملف PDF هذا بترميز خاص لا يُفك دون الخط نفسه، فيخرج النص بلا معنى. افتحه واقرأه من لقطة شاشة بدلًا من ذلك.',
  'this file is not text': 'هذا الملف ليس نصًا',
  'reading words off a picture needs Windows': 'قراءة الكلمات من الصور تحتاج إلى Windows',
  'no words could be read off this picture': 'تعذّرت قراءة أي كلمات في هذه الصورة',
} satisfies ArabicRows;
