// What is said of books and voices, in Arabic.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Could not download the voice — check the connection and try again.':
    'تعذّر تنزيل الصوت. تحقق من الاتصال وحاول مجددًا.',
  'The downloaded voice was damaged and is being fetched again.': 'كان الصوت الذي نُزِّل تالفًا، ويُنزَّل من جديد.',
  'The voice could not be loaded. It will try again by itself.': 'تعذّر تحميل الصوت. ستُعاد المحاولة تلقائيًا.',
  'The voice could not be loaded.': 'تعذّر تحميل الصوت.',
  'Until then the Windows voice is used.': 'وحتى ذلك الحين يُستخدم صوت Windows.',
  'Until then nothing is read aloud.': 'وحتى ذلك الحين لا يُقرأ شيء بصوت مسموع.',
  'The voice for {language} is not downloaded yet — about {size} MB, once.':
    'لم يُنزَّل بعد صوت اللغة {language}: نحو {size} ميجابايت مرة واحدة.',
  'Until then {language} is not read aloud.': 'وحتى ذلك الحين لا تُقرأ {language} بصوت مسموع.',
  'There is not enough disk space for the voice (it needs about 330 MB).':
    'لا مساحة كافية على القرص للصوت (يحتاج إلى نحو 330 ميجابايت).',
  'The voice loaded, but there is no window to play it in. Restart Dorvane.':
    'حُمِّل الصوت، لكن لا نافذة لتشغيله فيها. أعد تشغيل Dorvane.',
  'Could not play that voice. Try again in a moment.': 'تعذّر تشغيل هذا الصوت. حاول مجددًا بعد قليل.',
  'Reading {language} aloud is not supported yet.': 'القراءة بصوت عالٍ بهذه اللغة غير متاحة بعد ({language}).',
  'Reading this language aloud is not supported yet.': 'القراءة بصوت عالٍ بهذه اللغة غير متاحة بعد.',
  'There is no local voice for this language yet.': 'لا صوت محليًا لهذه اللغة بعد.',
  'Arabic pronunciation': 'النطق العربي',
  Italian: 'الإيطالية',
  Portuguese: 'البرتغالية',
  Russian: 'الروسية',
  Turkish: 'التركية',
  Polish: 'البولندية',
  Dutch: 'الهولندية',
  Persian: 'الفارسية',
  Ukrainian: 'الأوكرانية',
  'the {language} voice that was downloaded is not one': 'ما نُزِّل ليس صوتًا ({language})',
  'The {language} voice is not downloaded yet, and cannot be now: {reason}':
    'لم يُنزَّل الصوت بعد ({language})، ولا يمكن تنزيله الآن: {reason}',
  'could not fetch the {language} voice ({status})': 'تعذّر تنزيل الصوت ({language}، {status})',
  'the {language} voice download stopped early ({bytes} bytes)':
    'انقطع تنزيل الصوت ({language}، {bytes} بايت)',

  'Starting…': 'جارٍ البدء…',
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

  'could not start reading': 'تعذّر بدء القراءة',
  'There is no book open.': 'لا كتاب مفتوحًا.',
  'There is nothing in that selection to read.': 'لا شيء في هذا التحديد يُقرأ.',
  'There is nothing on the shelf to carry on with.': 'لا شيء على الرف لمتابعته.',
  'that is not a kind of book this can fetch': 'لا يمكن تنزيل هذا النوع من الكتب',
  'that address is not one to download from': 'لا يمكن التنزيل من هذا العنوان',
  'that file is far larger than a book should be': 'حجم هذا الملف أكبر بكثير من حجم كتاب',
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
