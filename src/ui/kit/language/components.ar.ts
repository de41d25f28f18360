// The texts of the kit's own components.

export default {
  'Your answer': 'إجابتك',
  Hour: 'الساعة',
  Minute: 'الدقيقة',
  'Morning or afternoon': 'صباحًا أو مساءً',
  'Show more ({n} left)': 'عرض المزيد (بقي {n})',
  "This couldn't be loaded": 'تعذّر التحميل',
  'Nothing was lost. Try again in a moment.': 'لم تفقد شيئًا. حاول مجددًا بعد قليل.',
  "This page didn't load": 'لم تُحمَّل هذه الصفحة',
  "Something in here couldn't be read. Your meetings and transcripts are safe — this is only the page that shows them.":
    'تعذّرت قراءة شيء هنا. اجتماعاتك ونصوصك بأمان — المشكلة في الصفحة التي تعرضها فقط.',
  Reload: 'إعادة التحميل',
  'The disk is full. Free some space, then try again.': 'القرص ممتلئ. أخلِ بعض المساحة، ثم حاول مجددًا.',
  'Another program is using that file. Close it there, then try again.':
    'يستخدم برنامج آخر هذا الملف. أغلقه هناك، ثم حاول مجددًا.',
  'That file or folder cannot be changed. It may be open in another program, or only for reading.':
    'لا يمكن تغيير هذا الملف أو المجلد. ربما كان مفتوحًا في برنامج آخر أو للقراءة فقط.',
  'That disk can only be read. Choose another place.': 'هذا القرص للقراءة فقط. اختر مكانًا آخر.',
  'That file or folder is not there any more. It was moved or deleted, or its drive is not connected.':
    'لم يعد هذا الملف أو المجلد في مكانه. نُقل أو حُذف، أو أن قرصه غير موصول.',
  'The drive does not answer. Check that it is connected, then try again.':
    'القرص لا يستجيب. تأكد من أنه موصول، ثم حاول مجددًا.',
  'That name is too long. Make it shorter, then try again.': 'هذا الاسم طويل جدًا. اختصره، ثم حاول مجددًا.',
  'There is no connection. Check the internet, then try again.':
    'لا يوجد اتصال. تحقق من الإنترنت، ثم حاول مجددًا.',
  'The connection failed. Try again in a moment.': 'فشل الاتصال. حاول مجددًا بعد قليل.',
  'What Dorvane keeps encrypted is locked. Nothing is lost: unlock your keyring, or sign in to Windows as usual, and it opens by itself.':
    'ما يحفظه Dorvane مشفّرًا مقفل. لم يضِع شيء: افتح قفل حلقة المفاتيح، أو سجّل الدخول إلى Windows كالمعتاد، وسيُفتح تلقائيًا.',
  'Something that Dorvane keeps cannot be read right now. Another program may be using it. Try again in a moment.':
    'تتعذر الآن قراءة شيء يحفظه Dorvane. ربما يستخدمه برنامج آخر. حاول مجددًا بعد قليل.',
  'No particular role': 'بلا دور محدد',
  'Dorvane picks what each task needs, with no leaning.':
    'يختار Dorvane ما تحتاجه كل مهمة، دون ميل إلى مجال بعينه.',
  Researcher: 'باحث',
  'Papers, sources, surveys, interviews and statistics.': 'الأبحاث والمصادر والاستبيانات والمقابلات والإحصاء.',
  Teacher: 'معلّم',
  'Lesson plans, tests and rubrics, courses and clear explanations.':
    'خطط الدروس والاختبارات ومعايير التقييم والدورات والشرح الواضح.',
  'Office work': 'عمل مكتبي',
  'Email, reports, spreadsheets, expenses and team processes.':
    'البريد والتقارير وجداول البيانات والمصروفات وإجراءات الفريق.',
  Developer: 'مطوّر',
  'Debugging, tests, Git, databases and deploying.': 'تتبّع الأخطاء والاختبارات وGit وقواعد البيانات والنشر.',
  IT: 'تقنية المعلومات',
  'Fixing computers and networks, accounts and access, security.':
    'إصلاح الأجهزة والشبكات، والحسابات والصلاحيات، والأمان.',
  'AI builder': 'مطوّر ذكاء اصطناعي',
  'Prompts, agents and chatbots, automations and testing AI.':
    'الموجّهات والوكلاء وروبوتات المحادثة والأتمتة واختبار الذكاء الاصطناعي.',
  Student: 'طالب',
  'Notes, homework help, essays, revision and applications.':
    'الملاحظات والمساعدة في الواجبات والمقالات والمراجعة وطلبات التقديم.',
  'Fewer settings': 'إعدادات أقل',
  'More settings': 'إعدادات أخرى',
  "Speaker names from Meet's captions.": 'أسماء المتحدثين مأخوذة من ترجمة Meet.',
  'Turn on captions in Meet (CC) so Dorvane knows who said what.':
    'شغّل الترجمة (CC) في Meet ليعرف Dorvane من قال ماذا.',
  "The Dorvane helper in your browser isn't connected, so speaker names come from the audio alone.":
    'مساعد Dorvane في متصفحك غير متصل، لذا تُستنتج أسماء المتحدثين من الصوت وحده.',
  'Your mic': 'ميكروفونك',
  'From memory': 'من الذاكرة',
  Guess: 'تخمين',
  'Started because you joined Google Meet. It stops when you leave.':
    'بدأ لأنك انضممت إلى Google Meet، ويتوقف حين تغادر.',
  "Who's this?": 'من هذا؟',
  "Dorvane didn't hear this line; it's from Meet's captions.":
    'لم يسمع Dorvane هذا السطر، بل أخذه من ترجمة Meet.',
  'from Meet': 'من Meet',
  'no shortcut set': 'لا يوجد اختصار',
  'Incognito: nothing is saved but what you set up, and memory is read-only.':
    'الوضع الخفي: لا يُحفظ شيء سوى ما تضبطه بنفسك، والذاكرة للقراءة فقط.',
  'Your dictations are not added to History.': 'لا تُضاف إملاءاتك إلى السجل.',
  'Ask chats and agent tasks are not saved.': 'لا تُحفظ محادثات «اسأل» ولا مهام الوكيل.',
  'Dorvane can read your memory but adds nothing to it.':
    'يستطيع Dorvane قراءة ذاكرتك لكنه لا يضيف إليها شيئًا.',
  'Notes, meetings and scheduled tasks are read-only.': 'الملاحظات والاجتماعات والمهام المجدولة للقراءة فقط.',
  'What you set up is saved: settings, dictionary, snippets, folders, reminders and alarms.':
    'يُحفظ ما تضبطه بنفسك: الإعدادات والقاموس والمقتطفات والمجلدات والتذكيرات والمنبّهات.',
  'Tasks are read-only in Incognito.': 'المهام للقراءة فقط في الوضع الخفي.',
  'Memory is read-only in Incognito.': 'الذاكرة للقراءة فقط في الوضع الخفي.',
  'Meetings are read-only in Incognito.': 'الاجتماعات للقراءة فقط في الوضع الخفي.',
  'What the agent writes into files stays, with a copy of the earlier file for 14 days.':
    'يبقى ما يكتبه الوكيل في الملفات، ومعه نسخة من الملف السابق مدة 14 يومًا.',
  'Usage details and points for this time are not kept.': 'لا تُحفظ تفاصيل الاستخدام ولا النقاط خلال هذه المدة.',
  'Nothing is added here while Incognito is on.': 'لا يُضاف شيء هنا ما دام الوضع الخفي مفعّلًا.',
  'Restarting Dorvane ends incognito.': 'إعادة تشغيل Dorvane تنهي الوضع الخفي.',
  'What incognito keeps': 'ما يحفظه الوضع الخفي',
  'Nothing is saved but what you set up, and memory is read-only':
    'لا يُحفظ شيء سوى ما تضبطه بنفسك، والذاكرة للقراءة فقط',
  Incognito: 'الوضع الخفي',
  "That didn't work. Try again.": 'لم ينجح ذلك. حاول مجددًا.',
  'Incognito is off.': 'أُوقف الوضع الخفي.',
};
