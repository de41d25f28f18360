// The Scheduled page.

export default {
  'Tasks you set up once.': 'مهام تُعدّها مرة واحدة.',
  'Say “every weekday at nine…” while talking to the agent and it lands here.':
    'قل «كل يوم عمل في التاسعة…» وأنت تتحدث إلى الوكيل فتظهر هنا.',
  'Nothing saved. Hold {key} and say what should happen, and when. Reminders are on the Notes page.':
    'لا شيء محفوظ. اضغط مطولًا على {key} وقل ما تريد أن يحدث ومتى. أما التذكيرات ففي صفحة «الملاحظات».',
  'Nothing saved. Write on the Agent page what should happen, and when.':
    'لا شيء محفوظ. اكتب في صفحة الوكيل ما تريد أن يحدث ومتى.',
  'You have not said yes to it yet. Switch it on, and it runs.': 'لم توافق عليها بعد. شغّلها لتعمل في موعدها.',
  'its time is past, so it will not run again': 'فات موعدها، فلن تعمل مجددًا',
  'its time has come, so it starts as soon as it can': 'حان موعدها، وستبدأ في أقرب وقت ممكن',
  'running now': 'تعمل الآن',
  'runs by itself': 'تعمل من تلقاء نفسها',
  'no result recorded': 'لم تُسجَّل نتيجة',
  'Run now': 'شغّل الآن',
  'Last run': 'آخر تشغيل',
  'Copy the instruction': 'نسخ التعليمات',
  'Edit the instruction': 'تعديل التعليمات',
  'That task no longer exists.': 'هذه المهمة لم تعد موجودة.',
  'A task needs an instruction.': 'تحتاج المهمة إلى تعليمات.',
  'Recent runs': 'آخر مرات التشغيل',
  'Runs of scheduled tasks show here.': 'تظهر هنا مرات تشغيل المهام المجدولة.',
  "It didn't finish last time. Trying again at {time}.":
    'لم تكتمل في المرة السابقة. ستُعاد المحاولة في {time}.',
  'Job history ({n})': 'سجل المهمة ({n})',
  'Hide the job history': 'إخفاء سجل المهمة',
  "Didn't finish": 'لم تكتمل',
  'Run late: Dorvane was not running': 'شُغّلت متأخرة، لأن Dorvane لم يكن يعمل',
  'Tried again ({n} of 3)': 'محاولة جديدة ({n} من 3)',
  'Tried again': 'أُعيدت المحاولة',
  'On schedule': 'في موعدها',
};
