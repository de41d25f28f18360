// The Jobs page.

export default {
  'Start job': 'ابدأ المهمة',
  'Planning…': 'جارٍ التخطيط…',
  'Work that takes more than one sitting. Each job is split into milestones, and Dorvane checks what it can of each before it counts.':
    'عمل يحتاج إلى أكثر من جلسة واحدة. تُقسَّم كل مهمة إلى مراحل، ويتحقق Dorvane مما يمكنه التحقق منه في كل مرحلة قبل احتسابها.',
  'It waits without spending anything, and asks before anything it cannot take back.':
    'وهو ينتظر دون أن ينفق شيئًا، ويسألك قبل أي خطوة لا رجعة فيها.',
  'It waits without spending anything, and asks before it pays for or deletes anything.':
    'وهو ينتظر دون أن ينفق شيئًا، ويسألك قبل أن يدفع ثمن أي شيء أو يحذفه.',
  'New job': 'مهمة جديدة',
  'Describe the job, the way you would to a person. Ctrl+Enter to start.':
    'صِف المهمة كما تصفها لشخص. اضغط Ctrl+Enter للبدء.',
  'Or say “start a job to …” to the agent.': 'أو قل للوكيل «ابدأ مهمة لـ…».',
  'Several tasks run at once. Each works in the background unless it says it needs your screen.':
    'تعمل عدة مهام في وقت واحد. كل منها يعمل في الخلفية ما لم يقل إنه يحتاج إلى شاشتك.',
  'Your jobs': 'مهامك الطويلة',
  'Reading your jobs…': 'جارٍ قراءة مهامك…',
  'No jobs. Give it something you would otherwise hand to a person and check on tomorrow.':
    'لا مهام طويلة. كلّفه بشيء كنت ستسلّمه لشخص وتسأل عنه غدًا.',
  'Could not load jobs. Try again.': 'تعذّر تحميل المهام. حاول مرة أخرى.',
  'Could not start this job. Try again.': 'تعذّر بدء هذه المهمة. حاول مرة أخرى.',
  'Running now': 'قيد التشغيل الآن',
  planning: 'في طور التخطيط',
  '{n} of {total} verified': 'تم التحقق من {n} من أصل {total}',
  ', {n} not verified': '، {n} دون تحقق',
  ', {n} skipped': '، تم تخطي {n}',
  '{counts} — now: {item}': '{counts} — الآن: {item}',
  next: 'التالي',
  'Copy the instruction': 'نسخ التعليمات',
  'Copy the result': 'نسخ النتيجة',
  'Turn on': 'تشغيل',
  'No thanks': 'لا، شكرًا',
  Paused: 'في توقف مؤقت',
  Pause: 'إيقاف مؤقت',
  Resume: 'استئناف',
  'Keep going': 'تابِع',
  hide: 'إخفاء',
  'what exactly': 'التفاصيل',
  'waiting on {trigger}': 'تنتظر: {trigger}',
  '1 failed attempt': 'محاولة فاشلة واحدة',
  '{n} failed attempts': 'محاولات فاشلة: {n}',
  'Used {budget}': 'استُهلك {budget}',
  'Budget: {budget}': 'الميزانية: {budget}',
  '{used} of {limit}': '\u2068{used}\u2069 من \u2068{limit}\u2069',
  '{used} of {limit} sends, posts and deletes': 'الإرسال والنشر والحذف: {used} من {limit}',
  'picked back up 1 time after Dorvane closed': 'استؤنفت مرة واحدة بعد إغلاق Dorvane',
  'picked back up {n} times after Dorvane closed': 'مرات الاستئناف بعد إغلاق Dorvane: {n}',
  'Every time {event}, {task}?': 'كلما {event}: {task}؟',
  'Every time {event}: {task}': 'كلما {event}: {task}',
  '{path} changes': 'تغيّر {path}',
  'a file appears at {path}': 'ظهر ملف في {path}',
  '{url} shows "{match}"': 'ظهر «{match}» في {url}',
  '{url} changes': 'تغيّر {url}',
  '{message} comes in': 'وصل {message}',
  'You have done this {n} times. Nothing happens unless you turn it on.':
    'عدد المرات التي فعلت فيها هذا: {n}. لن يحدث شيء ما لم تشغّلها.',
  'You have done this {n} times. Nothing happens unless you turn it on, and anything it would send still asks you first.':
    'عدد المرات التي فعلت فيها هذا: {n}. لن يحدث شيء ما لم تشغّلها، وأي شيء قد ترسله تسألك عنه أولًا.',
  'Windows notifications are not watched. Turn it on in Settings → Agent if a job should wake on one.':
    'إشعارات Windows غير مراقبة. شغّل مراقبتها في الإعدادات ← الوكيل إن أردت أن تستأنف مهمة عملها عند وصول إشعار.',
  'Watching Windows notifications, so a job can wake when one arrives.':
    'تُراقَب إشعارات Windows، فتستأنف المهمة عملها عند وصول إشعار.',
  'Notifications are switched on here but not being watched: {reason}':
    'مراقبة الإشعارات مشغّلة هنا لكنها لا تعمل: {reason}',
  'Windows has notification access turned off for apps (Settings → Privacy & security → Notifications).':
    'وصول التطبيقات إلى الإشعارات متوقف في Windows (الإعدادات ← الخصوصية والأمان ← الإشعارات).',
  'starting…': 'جارٍ البدء…',
  No: 'لا',
  Noticed: 'لاحظنا',
  Automations: 'الأتمتة',
  'Made by the agent when you asked': 'أنشأها الوكيل بطلب منك',
  'Delete this job? It stops and is removed from your list.':
    'هل تريد حذف هذه المهمة؟ ستتوقف وتُزال من قائمتك.',
  'Copy what you asked': 'نسخ ما طلبته',
  'Done when:': 'تكتمل عندما:',
  'Approve all': 'الموافقة على الكل',
  'Decline all': 'رفض الكل',
  'Not done yet': 'لم تُنجَز بعد',
  'Under way': 'قيد التنفيذ',
  Waiting: 'في الانتظار',
  'Waiting for something to happen': 'في انتظار حدوث شيء',
  Proved: 'مُثبَتة',
  'Not proved': 'غير مُثبَتة',
};
