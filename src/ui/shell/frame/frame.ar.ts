// The rail, its sheet and its menu.

export default {
  'Skip to the page': 'الانتقال إلى الصفحة',
  'Your change was not saved': 'لم يُحفظ تغييرك',
  'The welcome goes on where you left it.': 'خطوات الترحيب بانتظارك، وتُكملها من حيث توقفت.',
  'Back to the welcome': 'العودة إلى خطوات الترحيب',
  "Tell Dorvane something, and see today's work, typed or done.":
    'قل لـ Dorvane ما تريد، وتابع ما كُتب وما أُنجز اليوم.',
  'Ask one question across your meetings, notes, dictations and connected apps.':
    'اطرح سؤالًا واحدًا على اجتماعاتك وملاحظاتك وإملاءاتك والتطبيقات التي ربطتها.',
  'Give the agent work and follow it like a chat: progress, questions, approvals and the files it made.':
    'كلّف الوكيل بعمل وتابعه كمحادثة: التقدّم والأسئلة والموافقات والملفات التي أنشأها.',
  "Keep each client's or project's files in a folder the AI answers from. With a hosted service, chat with your team and the AI together.":
    'احفظ ملفات كل عميل أو مشروع في مجلد يجيب منه الذكاء الاصطناعي. ومع خدمة مستضافة، تحدّث مع فريقك ومعه معًا.',
  'Learn step by step with a teacher that keeps your study chat for next time.':
    'تعلّم خطوة بخطوة مع معلّم يحفظ محادثتك للمرة القادمة.',
  'Notes you said or typed, with reminders and alarms.': 'ملاحظات قلتها أو كتبتها، مع التذكيرات والمنبّهات.',
  'Names and words Dorvane should always spell your way.': 'أسماء وكلمات يكتبها Dorvane دائمًا على طريقتك.',
  'Your logins, payment methods, secret keys and identity, kept encrypted on this computer.':
    'بيانات دخولك ووسائل الدفع والمفاتيح السرية والهوية، محفوظة مشفّرة على هذا الكمبيوتر.',
  'Books, PDFs and pages read to you on this computer.': 'كتب وملفات PDF وصفحات تُقرأ لك على هذا الكمبيوتر.',
  'Longer work the agent does for you while you do something else.':
    'أعمال أطول ينجزها الوكيل بينما تتفرّغ لغيرها.',
  'Tasks that run by themselves at the times you set.': 'مهام تعمل من تلقاء نفسها في الأوقات التي تحددها.',
  'Recordings, transcripts and notes from your calls.': 'تسجيلات مكالماتك ونصوصها وملاحظاتها.',
  'The accounts and apps the agent may use for you.':
    'الحسابات والتطبيقات التي يجوز للوكيل استخدامها نيابةً عنك.',
  'Teach the agent a new task by adding a skill.': 'علّم الوكيل مهمة جديدة بإضافة مهارة.',
  'Say a short phrase and a saved block of text is typed.': 'قل عبارة قصيرة فيُكتب نص محفوظ.',
  'Say a phrase and a set of steps runs. Not your keyboard keys.':
    'قل عبارة فتُنفَّذ مجموعة خطوات. وهي غير اختصارات لوحة المفاتيح.',
  'How your dictations come out, such as formal or casual.': 'كيف يظهر ما تمليه، كالرسمي أو البسيط.',
  'Your streak, daily goal, level, challenges and achievements.':
    'سلسلتك وهدفك اليومي ومستواك وتحدياتك وإنجازاتك.',
  "Everyone's streaks and XP, and where you stand. Hide yourself any time.":
    'سلاسل الجميع ونقاط خبرتهم وترتيبك بينهم. يمكنك إخفاء نفسك متى شئت.',
  "Your company's seats, people, teams, budgets and invites.":
    'مقاعد شركتك وأفرادها وفرقها وميزانياتها ودعواتها.',
  'What your team and company have shared, each item with who it came from.':
    'ما شاركه فريقك وشركتك، ومع كل عنصر اسم من شاركه.',
  "The company's own knowledge, and the Business mind that gathers it.":
    'معرفة الشركة الخاصة، وعقل الشركة الذي يجمعها.',
  'SIGNED IN AS': 'الحساب الحالي',
  'Account settings': 'إعدادات الحساب',
  'Choose what the sidebar shows': 'اختر ما يظهر في الشريط الجانبي',
  'Windows is blocking the microphone': 'نظام Windows يحظر الميكروفون',
  'Open microphone settings': 'فتح إعدادات الميكروفون',
  "Dorvane can't hear you until “Let desktop apps access your microphone” is on in Windows settings.":
    'لن يسمعك Dorvane حتى تفعّل «السماح لتطبيقات سطح المكتب بالوصول إلى الميكروفون» في إعدادات Windows.',
  'View all': 'كل الصفحات',
  Beta: 'تجريبي',
};
