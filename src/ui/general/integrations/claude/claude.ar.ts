// The panel of outside assistants, in Arabic.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'Use Dorvane from Claude and Claude Code': 'استخدم Dorvane من Claude وClaude Code',
  'Let Claude search your dictations and notes, read what Dorvane remembers, and — if you allow it — give Dorvane a task on this computer. Dorvane must be open for Claude to reach it.':
    'دع Claude يبحث في إملاءاتك وملاحظاتك، ويقرأ ما يتذكره Dorvane، ويسند إلى Dorvane مهمة على هذا الكمبيوتر إن سمحت بذلك. يجب أن يكون Dorvane مفتوحًا ليصل إليه Claude.',
  'Only programs on this computer can connect, each with an access key.':
    'لا يمكن أن تتصل إلا البرامج التي على هذا الكمبيوتر، ولكل منها مفتاح وصول.',
  'Connect Claude': 'ربط Claude',
  'No key or code needed: add Dorvane as a custom connector in Claude, then sign in with the Google account you use for Dorvane.':
    'لا حاجة إلى مفتاح أو رمز: أضف Dorvane موصّلًا مخصّصًا في Claude، ثم سجّل الدخول بحساب Google الذي تستخدمه مع Dorvane.',
  'Copy the connector link': 'انسخ رابط الموصّل',
  "Open Claude's connectors": 'افتح موصّلات Claude',
  'then Add custom connector, paste the link, and sign in.':
    'ثم اختر إضافة موصّل مخصّص، والصق الرابط، وسجّل الدخول.',
  'Connector link': 'رابط الموصّل',
  'Run this once in a terminal; Claude Code opens the browser to sign in.':
    'شغّل هذا مرة واحدة في نافذة الأوامر، فيفتح Claude Code المتصفح لتسجيل الدخول.',
  'Claude Code command': 'أمر Claude Code',
  'Connected apps': 'التطبيقات المتصلة',
  'Connected {date}': 'اتصل في {date}',
  'Or use an access key': 'أو استخدم مفتاح وصول',
  'Access keys': 'مفاتيح الوصول',
  'Only for apps that cannot sign in. Claude and Claude Code do not need one.':
    'للتطبيقات التي لا تستطيع تسجيل الدخول فقط. لا يحتاج إليه Claude ولا Claude Code.',
  'Name, e.g. Claude on my laptop': 'الاسم، مثل: Claude على كمبيوتري المحمول',
  'What Claude may do': 'ما يُسمح لـ Claude به',
  'Make an access key': 'إنشاء مفتاح وصول',
  'The key could not be made.': 'تعذّر إنشاء المفتاح.',
  'Dorvane could not list your access keys.': 'تعذّر على Dorvane عرض مفاتيح وصولك.',
  'Dorvane could not reach its server.': 'تعذّر على Dorvane الوصول إلى خادمه.',
  'Copy it now. It is not shown again.': 'انسخه الآن، فلن يظهر مرة أخرى.',
  'The new access key': 'مفتاح الوصول الجديد',
  'In Claude: Settings → Connectors → Add custom connector, and paste this address:':
    'في Claude: الإعدادات ← الموصّلات ← إضافة موصّل مخصّص، ثم الصق هذا العنوان:',
  'In an app on this computer that takes the address of an MCP server, paste this:':
    'في تطبيق على هذا الكمبيوتر يقبل عنوان خادم MCP، الصق هذا:',
  'Address with the key': 'العنوان مع المفتاح',
  'In Claude Code, run:': 'في Claude Code، شغّل:',
  'Read only': 'القراءة فقط',
  'Read and save': 'القراءة والحفظ',
  'Read and run tasks': 'القراءة وتشغيل المهام',
  'Read, save and run tasks': 'القراءة والحفظ وتشغيل المهام',
  'Made {date}': 'أُنشئ في {date}',
  'Last used {date}': 'آخر استخدام {date}',
  'Never used': 'لم يُستخدم بعد',
  Revoke: 'إلغاء',
  'Answer Claude from this computer': 'أجِب Claude من هذا الكمبيوتر',
  'Claude may start tasks here': 'يمكن لـ Claude بدء مهام هنا',
  'A task from Claude works at the level you chose in Settings → Agent → When it asks you first, like a task you typed. When it needs your OK, it asks on this screen, and in Telegram if it is linked.':
    'تعمل مهمة Claude بالمستوى الذي اخترته في الإعدادات ← الوكيل ← متى يستأذنك، كأنك كتبتها. وحين تحتاج إلى موافقتك تسألك على هذه الشاشة، وفي Telegram إن كان مربوطًا.',
  'What Claude can do': 'ما يستطيع Claude فعله',
  'Each needs the permission you gave when you connected. Switch any of them off here.':
    'يحتاج كل منها إلى الإذن الذي منحته عند الربط. أوقف ما تشاء منها هنا.',
  'Read: short matching pieces, never everything': 'القراءة: مقاطع قصيرة مطابقة، لا كل شيء',
  'Save into Dorvane': 'الحفظ في Dorvane',
  'Run tasks on this computer': 'تشغيل المهام على هذا الكمبيوتر',
  'Search your dictations (short matching pieces)': 'البحث في إملاءاتك (مقاطع قصيرة مطابقة)',
  'List your notes': 'عرض قائمة ملاحظاتك',
  'Read a note': 'قراءة ملاحظة',
  'Search what Dorvane remembers': 'البحث في ما يتذكره Dorvane',
  'See your recent tasks': 'الاطلاع على مهامك الأخيرة',
  'Save a note': 'حفظ ملاحظة',
  'Remember a fact': 'تذكّر معلومة',
  'Schedule a task': 'جدولة مهمة',
  'Start a task on this computer': 'بدء مهمة على هذا الكمبيوتر',
  'Recent activity from Claude': 'نشاط Claude الأخير',
  'Nothing yet.': 'لا شيء بعد.',
  'Not allowed': 'غير مسموح',
  'Did not work': 'لم ينجح',
} satisfies ArabicRows;
