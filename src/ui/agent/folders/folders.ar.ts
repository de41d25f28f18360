// Arabic for the document folders.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Acme Ltd': 'شركة النور',
  // The list, and a new folder
  'A folder for each client or project. Dorvane reads every file you put in, keeps the original beside it, and answers only from what is there.':
    'مجلد لكل عميل أو مشروع. يقرأ Dorvane كل ملف تضعه فيه، ويحتفظ بالأصل بجانبه، ولا يجيب إلا مما هو موجود.',
  'New folder': 'مجلد جديد',
  'Open the folder': 'افتح المجلد',
  'Folders could not be opened. Restart Dorvane and try again.':
    'تعذّر فتح المجلدات. أعد تشغيل Dorvane وحاول مرة أخرى.',
  'Start with one client or project': 'ابدأ بعميل واحد أو مشروع واحد',
  "Add its contracts, PDFs, spreadsheets and exports, links to its docs, and pasted tickets. Then ask the agent about it: every answer comes with the file and page it came from, and when the files don't say, it tells you so.":
    'أضف العقود وملفات PDF والجداول والبيانات المصدَّرة وروابط المستندات ونصوص التذاكر. ثم اسأل الوكيل: كل إجابة تأتي مع الملف والصفحة التي جاءت منها، وإن لم تذكر الملفات شيئًا فسيخبرك بذلك.',
  Client: 'عميل',
  Project: 'مشروع',
  Folder: 'مجلد',
  '1 file': 'ملف واحد',
  '{n} files': 'عدد الملفات: {n}',
  'What it is for': 'الغرض منه',
  'A line about it (optional)': 'سطر عنه (اختياري)',
  'Retail client since 2022. Contact: Dana in procurement.':
    'عميل تجزئة منذ 2022. للتواصل: دانة من المشتريات.',
  'Create folder': 'إنشاء المجلد',

  // One folder
  'updated {date}': 'حُدِّث في {date}',
  'Add files': 'إضافة ملفات',
  'Add a link': 'إضافة رابط',
  'Paste text': 'لصق نص',
  'Check for changes': 'البحث عن تغييرات',
  'Open in File Explorer': 'فتح في مستكشف الملفات',
  'Open in the file manager': 'فتح في مدير الملفات',
  'Delete folder': 'حذف المجلد',
  'Checking the files…': 'جارٍ فحص الملفات…',
  '{added} new, {reread} read again, {removed} gone. Everything else was unchanged and was not read again.':
    'جديد: {added}، قُرئ من جديد: {reread}، اختفى: {removed}. لم يتغيّر الباقي ولم يُقرأ مرة أخرى.',
  'Nothing changed. No file needed reading again.': 'لم يتغيّر شيء، ولم يحتج أي ملف إلى قراءة جديدة.',
  '1 file added.': 'أُضيف ملف واحد.',
  '{n} files added.': 'عدد الملفات المضافة: {n}.',
  '1 was already here.': 'ملف واحد كان موجودًا من قبل.',
  '{n} were already here.': 'كان موجودًا من قبل: {n}.',
  '{name} could not be read: {why}': 'تعذّرت قراءة {name}: {why}',
  'Sub-folders': 'المجلدات الفرعية',
  'All files': 'كل الملفات',
  'Drop files here, or use Add files. PDFs, Word, Excel and CSV exports, slides, web pages, text and pictures of pages.':
    'أفلت الملفات هنا أو استخدم «إضافة ملفات»: ملفات PDF وWord وExcel وCSV، والعروض، وصفحات الويب، والنصوص، وصور الصفحات.',
  'Kept as Markdown on this computer, in {path}. Add files there in File Explorer too, then check for changes.':
    'محفوظ بصيغة Markdown على هذا الكمبيوتر في {path}. يمكنك أيضًا إضافة ملفات هناك من مستكشف الملفات، ثم البحث عن تغييرات.',
  'Kept as Markdown on this computer, in {path}. Add files there in the file manager too, then check for changes.':
    'محفوظ بصيغة Markdown على هذا الكمبيوتر في {path}. يمكنك أيضًا إضافة ملفات هناك من مدير الملفات، ثم البحث عن تغييرات.',
  'Delete this folder?': 'هل تريد حذف هذا المجلد؟',
  '{name} and every file in it go to {bin}. You can restore them from there.':
    'ينتقل {name} وكل ملف فيه إلى {bin}، ويمكنك استعادتها منها.',

  // Its items
  'web page': 'صفحة ويب',
  'pasted text': 'نص ملصق',
  note: 'ملاحظة',
  picture: 'صورة',
  text: 'نص',
  pasted: 'ملصق',
  'written by Dorvane': 'كتبه Dorvane',
  'written in the folder': 'مكتوب في المجلد',
  'not read': 'لم يُقرأ',
  '1 part': 'جزء واحد',
  '{n} parts': 'عدد الأجزاء: {n}',
  '1 page read from a scan': 'صفحة واحدة قُرئت من صورة',
  '{n} pages read from a scan': 'صفحات قُرئت من صور: {n}',
  'Could not be read: {why}': 'تعذّرت القراءة: {why}',
  'Read the link again': 'قراءة الرابط من جديد',
  'Reading the link again…': 'جارٍ قراءة الرابط من جديد…',
  'The page has not changed.': 'لم تتغيّر الصفحة.',
  'The page changed and was read again.': 'تغيّرت الصفحة وقُرئت من جديد.',
  'Open the original': 'فتح الأصل',
  'Remove from folder': 'إزالة من المجلد',

  // Adding a link or a text
  'Reading…': 'جارٍ القراءة…',
  Link: 'الرابط',
  'Developer docs, a policy page, a ticket or a shared PDF. It is read now and kept, so it still answers if the page changes.':
    'مستندات للمطوّرين أو صفحة سياسة أو تذكرة أو ملف PDF مشترك. يُقرأ الآن ويُحفظ، فيبقى مصدرًا للإجابات وإن تغيّرت الصفحة.',
  'Ticket 4312 — checkout fails': 'التذكرة 4312 — الدفع لا يعمل',
  'Paste a ticket, a spec, an email thread or meeting notes.':
    'الصق تذكرة أو مواصفات أو مراسلات بريد أو ملاحظات اجتماع.',
  'Sub-folder (optional)': 'مجلد فرعي (اختياري)',
  Contracts: 'العقود',
  'That is already in this folder.': 'هذا موجود في المجلد من قبل.',
  'Added as {id}: {title}.': 'أُضيف برقم {id}: {title}.',

  // Searching, and reading a part
  'Add files to search this folder': 'أضف ملفات لتبحث في هذا المجلد',
  'Search this folder — a clause, a figure, a name': 'ابحث في هذا المجلد: بند أو رقم أو اسم',
  Clear: 'مسح',
  "The documents don't support that.": 'لا تدعم المستندات ذلك.',
  'Nothing in this folder answers it, so the agent will say so rather than guess.':
    'لا شيء في هذا المجلد يجيب عن ذلك، فسيقول الوكيل هذا بدلًا من أن يخمّن.',
  'Partly covered. Nothing here mentions: {words}': 'الإجابة جزئية. لا شيء هنا يذكر: {words}',
  'read from a scan': 'قُرئ من صورة',
  'sheet {name}, rows {from}-{to}': 'ورقة {name}، الصفوف {from}-{to}',
  'sheet {name}, columns': 'ورقة {name}، الأعمدة',
  'rows {from}-{to}': 'الصفوف {from}-{to}',
  columns: 'الأعمدة',
  'table, rows {from}-{to}': 'الجدول، الصفوف {from}-{to}',
  'table, columns': 'الجدول، الأعمدة',
  'page {n}': 'صفحة {n}',
  'part {n}': 'جزء {n}',
  'slide {n}': 'شريحة {n}',
  'chapter {n}': 'فصل {n}',
  'whole file': 'الملف كاملًا',
  'the picture': 'الصورة',
  'Previous part': 'الجزء السابق',
  'Next part': 'الجزء التالي',
  '{n} of {total}': '{n} من {total}',
  'Open the file': 'افتح الملف',
  'This part is long; the rest is in the file.': 'هذا الجزء طويل، وبقيته في الملف.',

  // On the Agent page
  'All tasks': 'كل المهام',
  'Make a folder for a client or project': 'إنشاء مجلد لعميل أو مشروع',
  'Add files to this folder': 'إضافة ملفات إلى هذا المجلد',
} satisfies ArabicRows;
