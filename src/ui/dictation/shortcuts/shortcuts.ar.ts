// The shortcut sheet, as other pages show it, and the control that changes a shortcut.

export default {
  Change: 'تغيير',
  'Press the new keys… (Esc to cancel)': 'اضغط المفاتيح الجديدة… (Esc للإلغاء)',
  'That is only modifier keys. Hold them and press a letter or a key as well.':
    'هذه مفاتيح تعديل فقط. أبقِها مضغوطة واضغط معها حرفًا أو مفتاحًا آخر.',
  'A shortcut can only have one key besides its modifiers.':
    'لا يقبل الاختصار إلا مفتاحًا واحدًا مع مفاتيح التعديل.',

  'Your shortcuts': 'اختصاراتك',
  "Every key Dorvane listens for, on one page, as it's set right now.":
    'كل مفتاح يستمع إليه Dorvane، في صفحة واحدة، كما هو مضبوط الآن.',
  'Show all': 'عرض الكل',
  Hide: 'إخفاء',
  Dictate: 'الإملاء',
  Tools: 'الأدوات',
  Hold: 'اضغط مطولًا',
  'Right-click': 'نقرة يمنى',

  'Hold Ctrl to dictate': 'اضغط Ctrl مطولًا للإملاء',
  'Hold Ctrl on its own, talk after a second, let go. The words land where your cursor is.':
    'اضغط Ctrl وحده مطولًا وتكلّم بعد ثانية ثم ارفع يدك. يُكتب الكلام عند المؤشر.',
  'Press to start dictating, press again to finish.': 'اضغط لبدء الإملاء، واضغط مرة أخرى لإنهائه.',
  'Hold it, talk, let go. The words go wherever your cursor is.':
    'اضغط مطولًا وتكلّم ثم ارفع يدك. يُكتب الكلام عند المؤشر.',
  'Hands-free': 'دون استخدام اليدين',
  'Talk for as long as you like. Press it again to finish.': 'تكلّم كما تشاء، واضغط مرة أخرى للإنهاء.',
  'Ctrl+Shift': 'Ctrl+Shift',
  'Tap to start or stop dictating. Tap Shift twice for hands-free.':
    'نقرة تبدأ الإملاء أو توقفه. انقر Shift مرتين للإملاء دون استخدام اليدين.',
  'Hold a letter': 'الضغط المطول على حرف',
  'Hold {key}, talk, let go. The words land where your cursor is.':
    'اضغط {key} مطولًا وتكلّم ثم ارفع إصبعك، فيظهر كلامك عند المؤشر.',
  Command: 'أمر',
  'Select text, press it and say what to change.': 'حدّد نصًا، ثم اضغط الاختصار وقل ما تريد تغييره.',
  'Dictation language': 'لغة الإملاء',
  'Pick the language for your next dictation, or keep one until you change it.':
    'اختر لغة إملائك التالي، أو ثبّت لغة حتى تغيّرها.',
  'In a code file, say “code” and what you want: clean code lands at your cursor. In an AI chat, say the files you mean.':
    'في ملف برمجي، قل «code» وما تريده، فتُكتب شيفرة سليمة عند المؤشر. وفي محادثة ذكاء اصطناعي، قل الملفات التي تقصدها.',

  'Talk to the agent': 'تحدّث إلى الوكيل',
  'Hold it, say what to do, let go to send.': 'اضغط مطولًا وقل ما تريد، ثم ارفع يدك للإرسال.',
  'Press it, say what to do, press again to send.': 'اضغط وقل ما تريد، واضغط مرة أخرى للإرسال.',
  'Hold a letter for the agent': 'الضغط المطول على حرف للوكيل',
  'Hold {key}, say what to do, let go to send.': 'اضغط {key} مطولًا وقل ما تريد، ثم ارفع يدك للإرسال.',
  "Say the next thing to the agent's last answer.": 'تابع كلامك على آخر رد من الوكيل.',
  "Stops the agent while it's working.": 'يوقف الوكيل أثناء عمله.',
  'Most spoken tasks wait until your browser is connected.': 'أكثر المهام التي تقولها تنتظر حتى يتصل متصفحك.',
  'Once your browser is connected: {line}': 'بعد أن يتصل متصفحك: {line}',
  'Screen aware': 'مع رؤية الشاشة',
  'Point at something on screen, press it, and ask what it is.':
    'أشر إلى شيء على الشاشة، واضغط الاختصار، واسأل عنه.',
  '“Hey Dorvane”': '«Hey Dorvane»',
  'Say it to start the agent without touching a key.': 'قلها لتشغيل الوكيل دون لمس أي مفتاح.',

  Fix: 'تصحيح',
  "Right-click text you've selected and choose Fix.": 'انقر بالزر الأيمن على نص محدَّد واختر «تصحيح».',
  'Fix selection': 'تصحيح النص المحدَّد',
  'Select text anywhere and press it to clean it up in place.': 'حدّد نصًا في أي مكان واضغطه ليُصحَّح في موضعه.',
  'Dorvane clipboard': 'حافظة Dorvane',
  "Everything you've dictated, newest first. Pick one to put it back.":
    'كل ما أمليته، والأحدث أولًا. اختر نصًا لتعيد كتابته.',
  'Quick note': 'ملاحظة سريعة',
  'Press it and say a note. Say “remind me” or “wake me” with a time, and that is set too.':
    'اضغطه وقل ملاحظتك. وإن قلت «ذكّرني» أو «أيقظني» مع وقت، ضُبط ذلك أيضًا.',
  'Meeting notes': 'ملاحظات الاجتماع',
  "Press it and say a note for the meeting you're in, or the last one.":
    'اضغطه وقل ملاحظة للاجتماع الجاري أو للأخير.',
  'Learn my job': 'تعلّم عملي',
  'Press to start learning; press again to pause or resume. Stop the visible recording to finish it.':
    'اضغط لبدء التعلّم، ومرة أخرى للإيقاف المؤقت أو المتابعة. أوقف التسجيل الظاهر لإنهائه.',
  'Live voice': 'الصوت المباشر',
  'Press to start live voice; press again to stop. Say what to open, search or type.':
    'اضغط لبدء الصوت المباشر، ومرة أخرى لإيقافه. قل ما تريد فتحه أو البحث عنه أو كتابته.',
  'Press it in a code file and say what to write. In an AI chat, say file names.':
    'اضغطه في ملف برمجي وقل ما تريد كتابته. وفي محادثة ذكاء اصطناعي، قل أسماء الملفات.',
  'Reads a document or your selection aloud. Press again to pause.':
    'يقرأ مستندًا أو النص المحدَّد بصوت عالٍ. اضغط مرة أخرى للإيقاف المؤقت.',
  'What song is this': 'ما هذه الأغنية',
  'Press it while a song plays, and Dorvane names it. Press again to stop.':
    'اضغطه أثناء تشغيل أغنية فيخبرك Dorvane باسمها. اضغط مرة أخرى للإيقاف.',
  // A chord that cannot be used, or means something else too
  '“{key}” on its own is not a shortcut — it is that key. Bound here it would fire every time you type it. Hold Ctrl+Alt and press it instead.':
    '«{key}» وحده ليس اختصارًا بل هو المفتاح نفسه، وسيعمل كلما كتبته. اضغط Ctrl+Alt مطولًا ثم اضغطه.',
  'Ctrl+{key} is {owner} in almost every app. Dorvane can see that key but cannot take it away from the app you are typing in, so binding it here would do both every time. Press Alt or Shift with it.':
    'يعني Ctrl+{key} «{owner}» في معظم التطبيقات. يرى Dorvane المفتاح لكنه لا يستطيع حجبه عن التطبيق الذي تكتب فيه، فيحدث الأمران معًا في كل مرة. اضغط معه Alt أو Shift.',
  '{chord} is already {label}. Dorvane can only do one of them on one chord, so the other would stop working.':
    'الاختصار {chord} مستخدم لـ«{label}». لا يؤدي الاختصار الواحد إلا أمرًا واحدًا، فيتوقف الآخر عن العمل.',
  '{chord} is already {label}, which always needs its keys. Choose others.':
    'الاختصار {chord} مستخدم لـ«{label}»، ولا يمكن أخذه منه. اختر مفاتيح أخرى.',
  'The shortcut “{label}” was switched off, as it had the same keys.':
    'أُوقف الاختصار «{label}»، فقد كان على المفاتيح نفسها.',
  '{chord} is {owner}. Windows takes that one before any program sees it, so Dorvane would never receive it — it is the one shortcut that cannot be bound at all.':
    'الاختصار {chord} مخصص لـ«{owner}». يأخذه Windows قبل أن يراه أي برنامج فلا يصل إلى Dorvane أبدًا، وهو الاختصار الوحيد الذي لا يمكن استخدامه.',
  '{chord} is {owner} in most apps — Dorvane watches the keyboard but cannot swallow a key, so it would fire too, every time.':
    'يعني {chord} «{owner}» في معظم التطبيقات. يرى Dorvane المفتاح لكنه لا يستطيع حجبه، فيحدث الأمران معًا في كل مرة.',
  'the Windows security screen': 'شاشة أمان Windows',
  'a Super key shortcut': 'اختصار بمفتاح Super',
  'a Windows key shortcut': 'اختصار بمفتاح Windows',
  'Switch windows': 'التبديل بين النوافذ',
  'Close the window': 'إغلاق النافذة',
  'Send the window to the back': 'إرسال النافذة إلى الخلف',
  'Open the Start menu': 'فتح قائمة ابدأ',
  'Task Manager': 'إدارة المهام',
  'Full screen': 'ملء الشاشة',
  'Developer tools': 'أدوات المطوّر',
  'Take a screenshot': 'التقاط صورة للشاشة',
  'Show the desktop': 'إظهار سطح المكتب',
  'File Explorer': 'مستكشف الملفات',
  'Lock the screen': 'قفل الشاشة',
  Run: 'تشغيل',
  'Task view': 'عرض المهام',
  'Clipboard history': 'سجل الحافظة',
  'Select All': 'تحديد الكل',
  Find: 'البحث',
  New: 'جديد',
  Print: 'الطباعة',
  Reload: 'إعادة التحميل',
  'New Tab': 'تبويب جديد',
  Cut: 'القص',
  Redo: 'الإعادة',
  'Open a terminal': 'فتح نافذة طرفية',
  'Log out': 'تسجيل الخروج',
  'Restart the display': 'إعادة تشغيل الشاشة',
  "Move between the desktop's panels": 'التنقل بين لوحات سطح المكتب',
  'Close a window by clicking it': 'إغلاق نافذة بالنقر عليها',
  "KDE's clipboard menu": 'قائمة الحافظة في KDE',
  'Switch keyboard layout in KDE': 'تبديل تخطيط لوحة المفاتيح في KDE',
  'Record the screen': 'تسجيل الشاشة',
  'System activity in KDE': 'نشاط النظام في KDE',
  'Open the app menu': 'فتح قائمة التطبيقات',
  'Run a command': 'تشغيل أمر',
  'The window menu': 'قائمة النافذة',
  'Move the window': 'نقل النافذة',
  'Resize the window': 'تغيير حجم النافذة',
  'Maximise the window': 'تكبير النافذة',
  'Switch workspace': 'تبديل مساحة العمل',
  'Move the window to another workspace': 'نقل النافذة إلى مساحة عمل أخرى',
  'Switch to a text console': 'الانتقال إلى شاشة نصية',
};
