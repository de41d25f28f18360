// The rows of the Settings page.

export default {
  'Dorvane runs without a display here, so no keys reach it.':
    'يعمل Dorvane هنا من دون شاشة عرض، فلا تصله أي مفاتيح.',
  'Knowing which app you are dictating into is not on {os} yet; dictation still works everywhere, in one style.':
    'التعرّف على التطبيق الذي تُملي فيه غير متاح على {os} بعد؛ ويعمل الإملاء في كل مكان بأسلوب واحد.',
  'Fix on right-click is not on {os} yet.': 'التصحيح بالزر الأيمن غير متاح على {os} بعد.',
  'For tuning and troubleshooting. The defaults are what Dorvane is tested with.':
    'للضبط الدقيق وحل المشكلات. القيم الافتراضية هي التي يُختبر بها Dorvane.',
  'Figure out unknown commands': 'فهم الأوامر غير المعروفة',
  "When you say a command it doesn't know, it works out what you meant. Takes a moment longer.":
    'حين تقول أمرًا لا يعرفه، يستنتج ما تقصده. يستغرق ذلك لحظة إضافية.',
  'How fast you type': 'سرعة كتابتك',
  'Only used to work out the time that you save.': 'تُستخدم فقط لحساب الوقت الذي توفّره.',
  '30 wpm': '30 كلمة/د',
  '40 wpm': '40 كلمة/د',
  '60 wpm': '60 كلمة/د',
  '80 wpm': '80 كلمة/د',
  'App language': 'لغة التطبيق',
  "What Dorvane's screens are shown in. It changes at once. The languages you dictate in are set under Voice & languages.":
    'اللغة التي تظهر بها شاشات Dorvane، وتتغير فورًا. أما لغات الإملاء فتُضبط من «الصوت واللغات».',
  'Type instead of paste': 'الكتابة بدل اللصق',
  'Off pastes in one go. On types it key by key, for terminals and rename boxes.':
    'عند الإيقاف يُلصق النص دفعة واحدة. وعند التشغيل يُكتب حرفًا حرفًا، وهو أنسب للطرفيات وخانات إعادة التسمية.',
  'Only on Windows. Here your words are pasted in one go.': 'على Windows فقط. أما هنا فيُلصق كلامك دفعة واحدة.',
  'Press Enter after inserting': 'ضغط Enter بعد الإدراج',
  '“When I say so” presses Enter only if you end with “send it” or “enter”.':
    'خيار «حين أطلب» يضغط Enter فقط إذا ختمت كلامك بـ«اضغط Enter» أو «enter».',
  'When I say so': 'حين أطلب',
  'Where the text lands': 'أين يوضع النص',
  'Where your cursor is now, or back in the window you started in. In Dorvane itself, only into a text box with the cursor in it.':
    'حيث المؤشر الآن، أو في النافذة التي بدأت منها. وفي Dorvane نفسه لا يوضع إلا في خانة نص فيها المؤشر.',
  'Where I am now': 'حيث أنا الآن',
  'Where I started': 'حيث بدأت',
  'Keep your dictation on the Windows clipboard': 'إبقاء إملائك في حافظة Windows',
  'Keep your dictation on the clipboard': 'إبقاء إملائك في الحافظة',
  "On, your last dictation stays first in Win+V. Off, what you'd copied before comes back.":
    'عند التشغيل يبقى آخر إملاء في أول قائمة Win+V. وعند الإيقاف يعود ما نسخته قبله.',
  "On, your last dictation stays on the clipboard. Off, what you'd copied before comes back.":
    'عند التشغيل يبقى آخر إملاء في الحافظة. وعند الإيقاف يعود ما نسخته قبله.',
  'Dorvane’s own clipboard': 'حافظة Dorvane الخاصة',
  "A list of everything you've dictated, opened with {chord}.": 'قائمة بكل ما أمليته، تُفتح بالاختصار {chord}.',
  "A list of everything you've dictated.": 'قائمة بكل ما أمليته.',
  'Take the tour': 'خذ جولة',
  'Run the welcome again': 'إعادة خطوات الترحيب',
  'Languages, a practice dictation, a first job, connections and keys. Nothing you set is reset.':
    'اللغات، وإملاء تجريبي، ومهمة أولى، والاتصالات والمفاتيح. لن يُمحى شيء مما ضبطته.',
  'Every release, newest first.': 'كل الإصدارات، من الأحدث إلى الأقدم.',
  'Push-to-talk is always on. Every other shortcut below has its own switch: turn off any that gets in your way.':
    'اختصار «اضغط وتكلّم» يعمل دائمًا. ولكل اختصار آخر أدناه مفتاح تشغيل خاص: أوقف ما يزعجك منها.',
  'Main pages': 'الصفحات الأساسية',
  'All pages': 'كل الصفحات',
  Sidebar: 'الشريط الجانبي',
  'Every page is in the sidebar.': 'كل الصفحات ظاهرة في الشريط الجانبي.',
  'The pages in the sidebar. The rest are under View all.':
    'الصفحات الظاهرة في الشريط الجانبي. تجد الباقي في «كل الصفحات».',
  'Home is always in the sidebar.': 'الصفحة الرئيسية ظاهرة دائمًا في الشريط الجانبي.',
  'Dictation cleanup': 'تنقيح الإملاء',
  'Instant: no clean-up to wait for. Fast: a quick tidy-up. Deep: a careful edit that takes a little longer.':
    'فوري: لا تنقيح تنتظره. سريع: ترتيب خفيف. عميق: تحرير متأنٍّ يستغرق وقتًا أطول قليلًا.',
  'Polish what I say': 'حسّن صياغة كلامي',
  "Rewrites each dictation as if you'd typed it carefully. Never adds a fact. Off by default — or say “polish this”.":
    'يعيد صياغة كل إملاء كأنك كتبته بعناية، دون أن يضيف أي معلومة. متوقف افتراضيًا — أو قل «حسّن صياغة كلامي» في أول كلامك أو آخره.',
  "Start with “code” in a code file and say what you want: clean code goes in at your cursor. In an AI chat, file names you say become the project's real files.":
    'ابدأ بكلمة «code» في ملف برمجي وقل ما تريد، فتُكتب شيفرة سليمة عند المؤشر. وفي محادثات الذكاء الاصطناعي تتحول أسماء الملفات التي تنطقها إلى ملفات المشروع الفعلية.',
  'Clean-up knows English best. In other languages it leaves more as you said it.':
    'يتقن التنقيح الإنجليزية أكثر من غيرها، ويُبقي في اللغات الأخرى مزيدًا من كلامك كما قلته.',
  'Smart formatting': 'التنسيق الذكي',
  'Types filenames, paths, commands and casing requests exactly.':
    'يكتب أسماء الملفات والمسارات والأوامر وحالة الأحرف كما تطلبها تمامًا.',
  'Spoken keys': 'المفاتيح المنطوقة',
  'Say “enter”, “tab”, “new line” or “full stop” to press them.':
    'قل «enter» أو «tab» أو «سطر جديد» أو «نقطة» فتُنفَّذ بدل أن تُكتب.',
  'Say “open WhatsApp” or “send it” and it happens, instead of being typed.':
    'قل «افتح واتساب» أو «أرسلها» فيُنفَّذ الأمر بدل أن يُكتب.',
  'Context awareness': 'مراعاة السياق',
  "Uses the app and field you're in to pick spelling, tone and format.":
    'يستعين بالتطبيق والحقل الذي تكتب فيه لاختيار التهجئة والنبرة والتنسيق.',
  'Fix on right-click': 'التصحيح بالزر الأيمن',
  'Right-click selected text anywhere to get a Fix button.':
    'انقر بالزر الأيمن على نص محدد في أي مكان ليظهر زر التصحيح.',
  'Tone by app': 'النبرة بحسب التطبيق',
  'How Fast and Deep clean-up write in each kind of app.':
    'كيف يكتب التنقيح السريع والعميق في كل نوع من التطبيقات.',
  'Change these on the Style presets page': 'غيّرها من صفحة أنماط الكتابة',
  'Format by app': 'التنسيق بحسب التطبيق',
  'No per-app formats set. Everything is written as prose.': 'لا تنسيق محددًا لأي تطبيق. يُكتب كل شيء نصًا متصلًا.',
  prose: 'نص متصل',
  bullets: 'نقاط',
  code: 'شيفرة',
};
