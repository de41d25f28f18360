// Arabic for the updates settings.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  "You're using the {line} Beta — thanks for helping us improve it.":
    'أنت تستخدم النسخة التجريبية {line}. شكرًا لمساعدتك في تحسينها.',
  'Give feedback any time.': 'أرسل ملاحظاتك في أي وقت.',
  'Where builds come from': 'مصدر الإصدارات',
  'A folder for now, or a network share. The app reads whichever is set here.':
    'مجلد في الوقت الحالي، أو مشاركة على الشبكة. يقرأ التطبيق ما تحدده هنا.',
  'Check now': 'تحقق الآن',
  'Some new features need the latest server.': 'بعض الميزات الجديدة تحتاج إلى أحدث خادم.',
  "Everything works meanwhile. They switch on by themselves once Dorvane's server is updated, with nothing for you to do.":
    'كل شيء يعمل حتى ذلك الحين، وستُفعَّل وحدها عند تحديث خادم Dorvane دون أن تفعل شيئًا.',
  Build: 'البنية',
  'Installed from the Microsoft Store, which keeps Dorvane up to date.':
    'مثبَّت من Microsoft Store، وهو يتولى تحديث Dorvane.',
  'Dorvane {version} is available — {size}, built {date}.':
    'يتوفر Dorvane {version} بحجم {size}، وقد صدر في {date}.',
  'Nobody has answered yet whether there is a newer version.': 'لم يُعرف بعد هل يوجد إصدار أحدث.',
  'No service tells this copy of new versions. Look for them where you got it.':
    'لا توجد خدمة تُعلم هذه النسخة بالإصدارات الجديدة. ابحث عنها حيث حصلت عليها.',
  'This is the newest build in your feed.': 'هذا أحدث إصدار متاح لك.',
  'Last checked {when}.': 'آخر تحقق: {when}.',
  'New versions install on their own when Dorvane starts, or while you are away and nothing is running.':
    'تُثبَّت الإصدارات الجديدة من تلقاء نفسها حين يبدأ Dorvane، أو في غيابك حين لا يعمل شيء.',
  never: 'لم يحدث بعد',
  'Installing…': 'جارٍ التثبيت…',
  'Install now': 'ثبّت الآن',
  'Download and install': 'تنزيل وتثبيت',
  'What changed in {version}': 'ما الجديد في {version}',
  'See everything that changed': 'اطّلع على كل التغييرات',
  'The download did not finish.': 'لم يكتمل التنزيل.',
  'Looking in {folder}. Installers are named {name}, and old ones are kept so any build can be rolled back to.':
    'يُبحث في {folder}. اسم ملف التثبيت {name}، وتُحفظ الملفات القديمة ليمكن الرجوع إلى أي نسخة.',
} satisfies ArabicRows;
