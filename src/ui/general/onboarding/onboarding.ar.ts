// Arabic for the welcome's looked-up texts.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Help improve Dorvane': 'ساعد في تحسين Dorvane',
  'This is optional and off by default. Turn it on if you want to help make dictation better for everyone.':
    'هذا اختياري ومتوقف افتراضيًا. فعّله إن أردت أن تسهم في تحسين الإملاء للجميع.',
  'Off unless you turn it on': 'متوقف ما لم تفعّله',
  'You can change this later in Settings → Privacy.': 'يمكنك تغيير ذلك لاحقًا من الإعدادات ← الخصوصية.',
  'Dataset consent enabled — thank you': 'تم تفعيل الموافقة، شكرًا لك',
  'Off by default — nothing is sent unless you turn it on': 'متوقف افتراضيًا، ولا يُرسل شيء ما لم تفعّله',
  'What is sent': 'ما الذي يُرسل',
  'When you correct a dictation by hand, the recording and your correction are sent — without your name, account, or any identifiers. Emails, phone numbers, links, and anything that looks like a credential are removed before it leaves this computer.':
    'حين تصحح إملاءً بيدك يُرسل التسجيل وتصحيحك دون اسمك أو حسابك أو أي معرّف. وتُحذف عناوين البريد وأرقام الهواتف والروابط وكل ما يشبه بيانات الدخول قبل أن يغادر هذا الكمبيوتر.',
  'You can turn this off at any time in Settings → Privacy. When you do, anything sent in the last 30 days is deleted from our servers.':
    'يمكنك إيقاف ذلك متى شئت من الإعدادات ← الخصوصية، وعندها يُحذف من خوادمنا كل ما أُرسل في آخر 30 يومًا.',
  'This helps improve recognition in Dorvane. It is never sold, shared, or used for advertising.':
    'يساعد هذا في تحسين التعرّف في Dorvane. ولا يُباع ولا يُشارك ولا يُستخدم في الإعلانات أبدًا.',
  'Read the Privacy Policy': 'اقرأ سياسة الخصوصية',
  'Write me a note': 'اكتب لي ملاحظة',
  'Make a packing list': 'جهّز قائمة سفر',
  "Save today's weather": 'احفظ طقس اليوم',
  'Getting offline dictation ready…': 'جارٍ تجهيز الإملاء دون اتصال…',
  'Downloading offline dictation…': 'جارٍ تنزيل الإملاء دون اتصال…',
  'Offline download paused while you dictate.': 'توقف التنزيل مؤقتًا أثناء إملائك.',
  'Dictation works offline.': 'الإملاء يعمل دون اتصال.',
  'The offline download did not finish. It will try again by itself.':
    'لم يكتمل تنزيل الإملاء دون اتصال، وستُعاد المحاولة تلقائيًا.',
  'Not enough free space on this computer for offline dictation.':
    'لا توجد مساحة كافية على هذا الكمبيوتر للإملاء دون اتصال.',
  'The voice did not download. It will try again by itself.': 'لم يُنزَّل الصوت، وستُعاد المحاولة تلقائيًا.',
  '{host} did not send it (error {status}).': 'لم يرسله {host} (الخطأ {status}).',
  'A web page came in place of the file. Sign in to this network in your browser, and try again.':
    'وصلت صفحة ويب بدل الملف. سجّل الدخول إلى هذه الشبكة من متصفحك، ثم حاول مجددًا.',
  'What {host} sent arrived damaged.': 'وصل ما أرسله {host} تالفًا.',
  '{host} cannot be reached.': 'يتعذّر الوصول إلى {host}.',
} satisfies ArabicRows;
