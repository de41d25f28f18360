// Home.

export default {
  'Hold {keys} anywhere to talk': 'اضغط مطولًا على {keys} في أي مكان لتتكلم',
  'Change shortcuts': 'غيّر الاختصارات',
  'Your day': 'يومك',
  Yesterday: 'أمس',
  'For today': 'لهذا اليوم',
  'Writing your day…': 'نكتب ملخص يومك…',
  'Ask about my day': 'اسأل عن يومي',
  'What did I get done yesterday, and what is still open?': 'ماذا أنجزت أمس، وما الذي بقي مفتوحًا؟',
  'Start live voice': 'ابدأ الصوت المباشر',
  'Stop live voice': 'أوقف الصوت المباشر',
  'Could not change live voice. Try again.': 'تعذّر تغيير الصوت المباشر. حاول مجددًا.',
  'Listening. Say what to open, search or type. Say “stop” to end.':
    'أستمع إليك. قل ما تريد فتحه أو البحث عنه أو كتابته، وقل «توقف» للإنهاء.',
  'Live voice is off. Turn it on to act as you speak.': 'الصوت المباشر متوقف. شغّله لينفّذ وأنت تتكلم.',
  'What your words do': 'ما تفعله كلماتك',
  Type: 'اكتب',
  Do: 'نفّذ',
  'Tell Dorvane what to do, like “check Search Console for pages that dropped”':
    'قل لـ Dorvane ما يفعله، مثل «راجع Search Console بحثًا عن صفحات تراجعت»',
  'Say it instead': 'قلها بصوتك',
  'Files for this task': 'ملفات هذه المهمة',
  'That could not be added. Drop the file instead.': 'تعذّرت إضافته. أفلت الملف هنا بدلًا من ذلك.',
  'Type mode runs wherever your cursor is. Hold {keys} in any app and Dorvane writes what you say.':
    'وضع الكتابة يعمل حيث يوجد المؤشر. اضغط مطولًا على {keys} في أي تطبيق فيكتب Dorvane ما تقوله.',
  'Browse days': 'تصفّح الأيام',
  'Previous day': 'اليوم السابق',
  'Next day': 'اليوم التالي',
  'Nothing yet today. Hold your shortcut and say something — it lands here either way, typed or done.':
    'لا شيء اليوم بعد. اضغط على اختصارك وقل شيئًا، وسيظهر هنا سواء كُتب أو نُفّذ.',
  'Nothing recorded on this day.': 'لم يُسجَّل شيء في هذا اليوم.',
  'Copy transcript': 'نسخ النص',
  'Edit transcript': 'تعديل النص',
  'Fix this — the dictionary will remember': 'صحّح هذا وسيتذكره القاموس',
  'Kept safe until speech-to-text is ready.': 'محفوظ بأمان حتى يصبح تحويل الكلام إلى نص جاهزًا.',
  'Kept safe. It will be typed or copied when the connection is back.':
    'محفوظ بأمان. سيُكتب أو يُنسخ عند عودة الاتصال.',
  'Came back when the connection did.': 'عاد بعودة الاتصال.',
  'Open your progress': 'افتح تقدّمك',
  XP: 'نقطة',
  'of {n}': 'من {n}',
  'Your {n}-day streak ended. Start a new one today.': 'انتهت سلسلة أيامك الـ{n}. ابدأ سلسلة جديدة اليوم.',
  'Use Dorvane today to start a streak.': 'استخدم Dorvane اليوم لتبدأ سلسلة.',
  'Goal reached. See you tomorrow.': 'حققت هدفك. نراك غدًا.',
  'Today counts. Keep going for your goal.': 'احتُسب اليوم. واصل نحو هدفك.',
  'Your streak ends at midnight. One dictation keeps it.': 'تنتهي سلسلتك عند منتصف الليل. إملاء واحد يُبقيها.',
  'Use Dorvane today to keep it going.': 'استخدم Dorvane اليوم لتستمر السلسلة.',
  "TODAY'S TIP": 'نصيحة اليوم',
  'Got it': 'فهمت',
  'Nothing scheduled. Say “every weekday at nine…” while talking to the agent and it saves itself here.':
    'لا شيء مجدول. قل «كل يوم عمل في التاسعة…» وأنت تحدّث الوكيل فيُحفظ هنا تلقائيًا.',
  'saved by dictating this week, against typing at {wpm} wpm':
    'وفّرها الإملاء هذا الأسبوع، مقارنةً بكتابة {wpm} كلمة في الدقيقة',
  'saved by the agent this week, against doing it yourself': 'وفّرها الوكيل هذا الأسبوع، مقارنةً بإنجازها بنفسك',
  '{n} dictation typed': 'كُتب {n} إملاء',
  '{n} dictations typed': 'الإملاءات المكتوبة: {n}',
  '{n} task done for you': 'أُنجزت لك {n} مهمة',
  '{n} tasks done for you': 'المهام المنجزة لك: {n}',
  'Press {keys} anywhere to talk': 'اضغط {keys} في أي مكان لتتكلم',
  'Type mode runs wherever your cursor is. Press {keys} in any app and Dorvane writes what you say.':
    'وضع الكتابة يعمل حيث يوجد المؤشر. اضغط {keys} في أي تطبيق فيكتب Dorvane ما تقوله.',
};
