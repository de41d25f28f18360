// Arabic for the appearance settings.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  "Dorvane is switched off in Task Manager, under Startup apps, so Windows won't start it. Turn it on there.":
    'تطبيق Dorvane معطّل في «إدارة المهام» ضمن تطبيقات بدء التشغيل، لذا لن يشغّله Windows. فعّله من هناك.',
  "Windows didn't take the change. Turn the switch on again to retry.":
    'لم يقبل Windows التغيير. فعّل المفتاح مرة أخرى لإعادة المحاولة.',
  'Show the bar at all times': 'إظهار الشريط دائمًا',
  'Keeps the quiet line on screen between dictations.': 'يُبقي الخط الهادئ على الشاشة بين إملاء وآخر.',
  'Show the agent card at all times': 'إظهار بطاقة الوكيل دائمًا',
  'Shows the agent card between runs. Off, it leaves the screen a little after each run.':
    'يُظهر بطاقة الوكيل بين المهام. وعند إيقافه تختفي البطاقة بعد انتهاء كل مهمة بقليل.',
  'AT STARTUP': 'عند بدء التشغيل',
  'Starts when you sign in, so the keys work before you open anything.':
    'يبدأ عند تسجيل دخولك، فتعمل المفاتيح قبل أن تفتح أي شيء.',
  'Starts with Windows and opens its window when it does. If Dorvane is off in Task Manager, under Startup apps, turn it on there too.':
    'يبدأ مع Windows ويفتح نافذته. إن كان Dorvane معطّلًا في «إدارة المهام» ضمن تطبيقات بدء التشغيل ففعّله هناك أيضًا.',
  'Starts with Windows, so the keys work before you open anything.':
    'يبدأ مع Windows، فتعمل المفاتيح قبل أن تفتح أي شيء.',
  'Launch Dorvane at login': 'تشغيل Dorvane عند الدخول',
  'This copy cannot start by itself, as it is not installed.':
    'لا تبدأ هذه النسخة من تلقاء نفسها، لأنها غير مثبّتة.',
  'Not starting with Windows': 'لا يبدأ مع Windows',
  'Bar size': 'حجم الشريط',
  'Drag for a bigger or smaller bar. It changes on screen as you drag, so aim it against your own display rather than against this number.':
    'اسحب لتكبير الشريط أو تصغيره. يتغير على الشاشة وأنت تسحب، فاضبطه على ما تراه لا على هذا الرقم.',
  'Bar colour': 'لون الشريط',
  'What the bar is made of. Every theme keeps the same four jobs in the same four places — the wave is always the colour that means Dorvane can hear you, and the check is always the colour that means it is finished — so changing this changes how loud the bar is, never what it is telling you.':
    'خامة الشريط. تحفظ كل سمة الأدوار الأربعة في أماكنها الأربعة: الموجة دائمًا باللون الذي يعني أن Dorvane يسمعك، وعلامة الصح دائمًا باللون الذي يعني أنه انتهى. فتغييرها يغيّر بروز الشريط، لا ما يخبرك به.',
  'Top left': 'أعلى اليسار',
  'Top centre': 'أعلى الوسط',
  'Top right': 'أعلى اليمين',
  'Middle left': 'منتصف اليسار',
  Middle: 'المنتصف',
  'Middle right': 'منتصف اليمين',
  'Bottom left': 'أسفل اليسار',
  'Bottom centre': 'أسفل الوسط',
  'Bottom right': 'أسفل اليمين',
  Position: 'الموضع',
  'Pick the bar up and drop it anywhere on screen — it is draggable wherever it happens to be. The nine spots below are the ones that are impossible to hit by hand. The agent card has its own spot and its own nine, below.':
    'أمسك الشريط وأفلته حيث تشاء على الشاشة، فهو قابل للسحب أينما كان. والمواضع التسعة أدناه هي التي يصعب ضبطها باليد. ولبطاقة الوكيل موضعها ومواضعها التسعة في الأسفل.',
  'The card the agent reports in. It has its own spot and its own size. It opens at the top of the screen by default, and the dictation bar at the bottom.':
    'البطاقة التي يخبرك فيها الوكيل بما يفعل. لها موضعها وحجمها: تفتح في أعلى الشاشة ما لم تغيّر ذلك، وشريط الإملاء في أسفلها.',
  'The bar stays exactly where you put it.': 'يبقى الشريط حيث وضعته تمامًا.',
  'The bar moves to whatever you are typing into, then returns.': 'ينتقل الشريط إلى حيث تكتب، ثم يعود.',
  'The bar appears next to the mouse pointer.': 'يظهر الشريط بجوار مؤشر الفأرة.',
  'Moved to the {spot}.': 'نُقل إلى {spot}.',
  'Bar position': 'موضع الشريط',
  'Where the bar sits': 'مكان الشريط أثناء الإملاء',
  'While you are dictating': 'أثناء الإملاء',
  'Stay put': 'يبقى مكانه',
  'Follow the cursor': 'يتبع مؤشر الكتابة',
  'Follow the mouse': 'يتبع الفأرة',
  'Agent card': 'بطاقة الوكيل',
  'Card moved to the {spot}.': 'نُقلت البطاقة إلى {spot}.',
  'Agent card size': 'حجم بطاقة الوكيل',
  'Agent card position': 'موضع بطاقة الوكيل',
  'Back to the standard size': 'العودة إلى الحجم القياسي',
} satisfies ArabicRows;
