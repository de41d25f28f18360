// The Skills page.

export default {
  'Teach Dorvane your way of doing a task. Write the steps or import them, and it follows them when a task fits.':
    'علّم Dorvane طريقتك في أداء مهمة. اكتب الخطوات أو استوردها، فيتبعها حين تناسب المهمة.',
  Write: 'اكتب',
  Import: 'استيراد',
  Title: 'العنوان',
  'Post on LinkedIn': 'انشر على LinkedIn',
  'When it applies': 'متى تُستخدم',
  'When I ask to post something on LinkedIn': 'حين أطلب نشر شيء على LinkedIn',
  Steps: 'الخطوات',
  '1. Open linkedin.com/feed\n2. Click “Start a post”\n3. …':
    '1. افتح linkedin.com/feed\n2. انقر «Start a post»\n3. …',
  Submit: 'احفظ',
  'Choose a file…': 'اختر ملفًا…',
  '…or paste a link to a SKILL.md': '…أو الصق رابطًا إلى ملف SKILL.md',
  'Reading…': 'جارٍ القراءة…',
  'A .skill package, SKILL.md, .md or .txt, up to {mb} MB. Imported files are only read, never run.':
    'حزمة ‎.skill أو ملف SKILL.md أو ‎.md أو ‎.txt حتى {mb} ميجابايت. الملفات المستوردة تُقرأ فقط ولا تُشغَّل أبدًا.',
  'Imported. Check it, change anything you like, then submit.':
    'تم الاستيراد. راجعها وغيّر ما تشاء، ثم اضغط «احفظ».',
  "Sent. Dorvane uses it for you now. You'll get a notification when it's added for everyone.":
    'أُرسلت. يستخدمها Dorvane لك من الآن، وسيصلك إشعار حين تُضاف للجميع.',
  'Saved. Dorvane uses it for you now.': 'حُفظت. يستخدمها Dorvane لك من الآن.',
  'Saved. Dorvane uses it for you now, and sends it for review as soon as it is online.':
    'حُفظت. يستخدمها Dorvane لك من الآن، ويرسلها للمراجعة حالما يتصل بالإنترنت.',
  'That did not work.': 'لم ينجح ذلك.',
  '{n} added for everyone': '{n} أُضيفت للجميع',
  '{n} waiting for review': '{n} في انتظار المراجعة',
  '{n} not sent yet': '{n} لم تُرسل بعد',
  'You get a notification when a skill you sent is added.': 'يصلك إشعار حين تُضاف مهارة أرسلتها.',
  'What the agent learned by itself': 'ما تعلّمه الوكيل بنفسه',
  'It tries these again when the same problem comes up.': 'يجرّب هذه الحلول مجددًا حين تتكرر المشكلة نفسها.',
};
