// What the main process says of books and voices, in Arabic. The braces stand for what it puts in.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Could not download the voice — check the connection and try again. Until then the Windows voice is used.':
    'تعذّر تنزيل الصوت. تحقق من الاتصال وحاول مجددًا. وحتى ذلك الحين يُستخدم صوت Windows.',
  'The downloaded voice was damaged and is being fetched again. The Windows voice is used until it is ready.':
    'كان الصوت الذي نُزِّل تالفًا، ويُنزَّل من جديد. يُستخدم صوت Windows إلى أن يجهز.',
  'The voice could not be loaded. It will try again by itself; until then the Windows voice is used.':
    'تعذّر تحميل الصوت. ستُعاد المحاولة تلقائيًا، وحتى ذلك الحين يُستخدم صوت Windows.',
  'There is not enough disk space for the voice (it needs about 330 MB).':
    'لا مساحة كافية على القرص للصوت (يحتاج إلى نحو 330 ميجابايت).',
  'could not fetch the {language} voice ({status})': 'تعذّر تنزيل الصوت ({language}، {status})',
  'the {language} voice download stopped early ({bytes} bytes)':
    'انقطع تنزيل الصوت ({language}، {bytes} بايت)',

  'Starting…': 'يبدأ…',
  'Downloading the voice — {percent}% ({loaded} of {total} MB)':
    'يُنزَّل الصوت: {percent}% ({loaded} من {total} ميجابايت)',
  'Downloading the voice — {percent}%': 'يُنزَّل الصوت: {percent}%',
  'Downloading the voice…': 'يُنزَّل الصوت…',
  'Downloading the {language} voice… {percent}%': 'يُنزَّل الصوت ({language})… {percent}%',
  'Downloading the {language} voice…': 'يُنزَّل الصوت ({language})…',
  'The download was interrupted. Trying again…': 'انقطع التنزيل. تجري المحاولة من جديد…',
  'The downloaded voice was damaged. Fetching it again…': 'كان الصوت الذي نُزِّل تالفًا. يُنزَّل من جديد…',
  'The downloaded voice was incomplete. Fetching it again…': 'كان الصوت الذي نُزِّل ناقصًا. يُنزَّل من جديد…',
  'Voice ready.': 'الصوت جاهز.',
  '{language} voice ready.': 'الصوت جاهز ({language}).',

  'the book catalogue answered {status}': 'ردّ فهرس الكتب بالرمز {status}',
  'the book catalogue did not answer in time': 'لم يردّ فهرس الكتب في الوقت المحدد',
  'could not reach the book catalogue — {reason}': 'تعذّر الوصول إلى فهرس الكتب: {reason}',
  'the download answered {status}': 'فشل التنزيل بالرمز {status}',
  'the download timed out': 'استغرق التنزيل وقتًا أطول من اللازم',
  'the download was empty': 'لم يصل شيء من التنزيل',
  'could not download that — {reason}': 'تعذّر التنزيل: {reason}',
  'could not save that to {folder} — {reason}': 'تعذّر الحفظ في {folder}: {reason}',
  '{name} could not be opened.': 'تعذّر فتح {name}.',
  '{name} could not be read — {reason}': 'تعذّرت قراءة {name}: {reason}',
  '{name} cannot be read aloud: {reason}. Try searching for the title above — a copy with real text in it will read, and will remember your place.':
    'لا يمكن قراءة {name} بصوت عالٍ: {reason}. جرّب البحث عن العنوان أعلاه، فالنسخة التي فيها نص حقيقي تُقرأ وتحفظ موضعك.',
  '{name} is not a kind of file this can read aloud.': 'لا يمكن قراءة {name} بصوت عالٍ، فنوع الملف غير مدعوم.',
  'There is no readable text in {name}.': 'لا نص مقروءًا في {name}.',
} satisfies ArabicRows;
