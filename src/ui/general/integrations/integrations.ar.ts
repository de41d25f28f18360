// The Integrations page and the browser helper's panel, in Arabic.
export default {
  'Your browser is not connected': 'متصفحك غير متصل',
  'Connect it': 'اربطه',
  'Connect your browser': 'اربط متصفحك',
  'Without a display, it is where the agent does all its work.': 'من دون شاشة عرض، لا يعمل الوكيل إلا من خلاله.',
  'The agent needs it to work in your own tabs.': 'يحتاج إليه الوكيل ليعمل في تبويباتك.',
  'The agent needs it to work in your own tabs, and for most tasks that you say instead of typing.':
    'يحتاج إليه الوكيل ليعمل في تبويباتك، ولأكثر المهام التي تقولها بدل أن تكتبها.',
  '{browser} helper': 'مساعد {browser}',
  Connected: 'متصل',
  'Not connected': 'غير متصل',
  'A small {browser} extension lets Dorvane read and act on pages in the {browser} you are signed into. It talks only to Dorvane on this computer.':
    'إضافة صغيرة لـ {browser} تتيح لـ Dorvane قراءة الصفحات والتصرف فيها في المتصفح الذي سجّلت الدخول فيه. لا تتواصل إلا مع Dorvane على هذا الكمبيوتر.',
  'Not the same as Chrome DevTools under Agent, which opens its own browser signed into nothing.':
    'وهي غير Chrome DevTools في قسم الوكيل، الذي يفتح متصفحًا خاصًا به بلا أي تسجيل دخول.',
  'Most spoken tasks wait until the helper is connected.': 'أكثر المهام التي تقولها تنتظر حتى يتصل المساعد.',
  'Reload the helper': 'أعد تحميل المساعد',
  'The helper in {browser} is {version}. Dorvane needs {min} or newer: open the extensions page and press the reload arrow on Dorvane.':
    'المساعد في {browser} هو {version}. يحتاج Dorvane إلى {min} أو أحدث: افتح صفحة الإضافات واضغط سهم إعادة التحميل على Dorvane.',
  'an older version': 'إصدار أقدم',
  'Open the extensions page': 'افتح صفحة الإضافات',
  'Could not open it. Paste {address} into the address bar of {browser}.':
    'تعذّر فتحها. الصق {address} في شريط العنوان في {browser}.',
  'Your browser': 'متصفحك',
  '1. Open the extensions page': '1. افتح صفحة الإضافات',
  'Paste {address} into the address bar of {browser}. Turn on Developer mode there.':
    'الصق {address} في شريط العنوان في {browser}. فعّل فيها وضع المطوّر (Developer\u00a0mode).',
  '2. Load the helper': '2. حمّل المساعد',
  'Press Load unpacked on that page, and choose this folder:':
    'اضغط أول زر أعلى تلك الصفحة (Load unpacked)، واختر هذا المجلد:',
  'Press Load unpacked on that page, and choose this folder. If you paste it there, click Open: the Enter key may only close the window.':
    'اضغط أول زر أعلى تلك الصفحة (Load unpacked)، واختر هذا المجلد. إن لصقت مساره هناك فانقر زر الفتح (Open)، فقد يكتفي مفتاح Enter بإغلاق النافذة.',
  '1. Download the helper': '1. نزّل المساعد',
  "This opens Dorvane's helper page, where the download is.":
    'يفتح هذا صفحة مساعد Dorvane، وفيها ملف التنزيل.',
  'Download the helper': 'نزّل المساعد',
  '2. Follow the steps on that page': '2. اتبع الخطوات في تلك الصفحة',
  'Unzip the download, open {address} in {browser}, turn on Developer mode, press Load unpacked and choose the unzipped folder.':
    'فكّ ضغط الملف، وافتح {address} في {browser}، وفعّل «وضع المطوّر»، ثم اضغط أول زر أعلى الصفحة (Load unpacked) واختر المجلد الناتج.',
  'Copy the extensions page address': 'انسخ عنوان صفحة الإضافات',
  'Show the folder': 'اعرض المجلد',
  '3. Connect': '3. الربط',
  Connect: 'ربط',
  'Now click the Dorvane icon in {browser}, which may be behind its puzzle piece, and press Connect to Dorvane. This moves on by itself.':
    'الآن انقر أيقونة Dorvane في {browser}، وقد تكون خلف أيقونة الإضافات، واضغط «الاتصال بـ Dorvane\u200f» (Connect to Dorvane). ستتقدم هذه الصفحة من تلقاء نفسها.',
  '{browser} did not connect in time. Press Connect again when the helper is loaded.':
    'لم يتصل {browser} في الوقت المتاح. اضغط «ربط» مرة أخرى بعد تحميل المساعد.',
  'Uses the Dorvane account you are signed into. No code to copy.':
    'يستخدم حساب Dorvane الذي سجّلت الدخول به. لا رمز تنسخه.',
  'Not installed any more?': 'لم يعد مثبّتًا؟',
  'Connected. Dorvane can use your {browser} now.': 'تم الاتصال. يستطيع Dorvane استخدام {browser} الآن.',
  'Test it': 'جرّبه',
  'Asks {browser} what it has open right now.': 'يسأل {browser} عمّا هو مفتوح فيه الآن.',
  'Asking {browser}…': 'جارٍ سؤال {browser}…',
  'No answer from {browser}.': 'لا ردّ من {browser}.',
  '{n} tab open — you are on “{title}”.': 'التبويبات المفتوحة: {n} — أنت في «{title}».',
  '{n} tab open.': 'التبويبات المفتوحة: {n}.',
  '{n} tabs open — you are on “{title}”.': 'التبويبات المفتوحة: {n} — أنت في «{title}».',
  '{n} tabs open.': 'التبويبات المفتوحة: {n}.',
  Disconnect: 'قطع الاتصال',
  'Use a pairing code instead': 'استخدم رمز اقتران بدلًا من ذلك',
  'Paste this into the extension, under Use a pairing code instead. Without a code or a connection the extension is refused, so nothing else on this computer can drive your browser.':
    'الصق هذا في الإضافة تحت «استخدم رمز اقتران بدلًا من ذلك». من دون رمز أو ربط تُرفض الإضافة، فلا يستطيع شيء آخر على هذا الكمبيوتر التحكم في متصفحك.',
  'Pairing code': 'رمز الاقتران',
};
