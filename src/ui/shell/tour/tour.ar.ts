// The guided tour.

export default {
  'Speak, and it is written': 'تكلّم، ونحن نكتب',
  'In any app, hold {pushKey} and talk. Let go, and your words land where the cursor is. This window is for everything else.':
    'في أي تطبيق، اضغط مطولًا على {pushKey} وتكلّم. ارفع يدك فتظهر كلماتك عند المؤشر. أما هذه النافذة فلكل ما عدا ذلك.',
  'Your pages': 'صفحاتك',
  'These pages are always at hand. Rest the pointer on an icon to see its name.':
    'هذه الصفحات في متناولك دائمًا. ضع المؤشر على أي أيقونة لترى اسمها.',
  'The rest is one click away': 'والباقي على بُعد نقرة',
  'View all lists every page, with a line about what it is for.':
    'يسرد «كل الصفحات» جميع الصفحات، مع سطر يشرح فائدة كل منها.',
  'Open View all': 'افتح «كل الصفحات»',
  'Your streak and daily goal': 'سلسلتك وهدفك اليومي',
  'Dictating and finished tasks earn XP toward the daily goal that you pick. Use Dorvane each day to grow your streak; a freeze covers a day you miss. Open it to see your level, challenges and achievements.':
    'الإملاء والمهام المنجزة تكسبك نقاط خبرة تقرّبك من الهدف اليومي الذي تختاره. استخدم Dorvane كل يوم لتطول سلسلتك، والتجميد يعوّض يومًا يفوتك. افتحها لترى مستواك وتحدياتك وإنجازاتك.',
  'How Dorvane works for you is set here, by subject. What you switch or choose holds at once.':
    'هنا تضبط طريقة عمل Dorvane، بحسب الموضوع. ما تشغّله أو توقفه أو تختاره يسري فورًا.',
  'Make the sidebar yours': 'رتّب الشريط الجانبي كما تحب',
  'Show the main pages, all of them, or only the ones you pick.':
    'اعرض الصفحات الأساسية، أو كلها، أو ما تختاره منها فقط.',
  'Try one of the choices': 'جرّب أحد الخيارات',
  'Change your shortcuts': 'غيّر اختصاراتك',
  'Push-to-talk is {pushKey}. To change a shortcut, press “Change” beside it, then the keys you want.':
    'اختصار «اضغط وتكلّم» هو {pushKey}. لتغيير اختصار، اضغط «تغيير» بجانبه ثم المفاتيح التي تريدها.',
  'Turn off what gets in your way': 'أوقف ما يزعجك',
  'Every shortcut on this list but push-to-talk has its own switch.':
    'لكل اختصار في هذه القائمة مفتاح تشغيل خاص به، عدا «اضغط وتكلّم».',
  'Flip this switch, then flip it back': 'بدّل هذا المفتاح ثم أعده كما كان',
  "That's the tour": 'انتهت الجولة',
  'Now press {pushKey} in any app and say something. You can take the tour again from Help, in Settings.':
    'الآن اضغط {pushKey} في أي تطبيق وقل شيئًا. يمكنك إعادة الجولة من «المساعدة» في الإعدادات.',
  'You can take the tour again from Help, in Settings.': 'يمكنك إعادة الجولة من «المساعدة» في الإعدادات.',
  'Now hold {pushKey} in any app and say something. You can take the tour again from Help, in Settings.':
    'الآن اضغط مطولًا على {pushKey} في أي تطبيق وقل شيئًا. يمكنك إعادة الجولة من «المساعدة» في الإعدادات.',
  'A quick tour': 'جولة سريعة',
  'New here? Take the tour': 'جديد هنا؟ ابدأ بجولة',
  'What each page is for, and where to change how Dorvane works.':
    'فائدة كل صفحة، وأين تضبط طريقة عمل Dorvane.',
  'Every page, Settings, and how to change or turn off your shortcuts.':
    'كل الصفحات، والإعدادات، وكيف تغيّر اختصاراتك أو توقفها.',
  'Every page, and Settings.': 'كل الصفحات، والإعدادات.',
  'Start the tour': 'ابدأ الجولة',
  'Leave the tour': 'مغادرة الجولة',
  'Skip this step': 'تخطَّ هذه الخطوة',
  'In any app, press {pushKey} and talk. Press it again, and your words land where the cursor is. This window is for everything else.':
    'في أي تطبيق، اضغط {pushKey} وتكلّم. اضغطه مرة أخرى فتظهر كلماتك عند المؤشر. أما هذه النافذة فلكل ما عدا ذلك.',
};
