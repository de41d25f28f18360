// Google's products, accounts and data use, in Arabic.
export default {
  connected: 'مرتبط',
  'reconnect needed': 'يلزم الربط من جديد',
  'Take notes on every Google Meet on my calendar, without asking each time':
    'دوّن ملاحظات كل اجتماع Google Meet في تقويمي دون سؤالي كل مرة',
  'Connect {name}': 'اربط {name}',
  'Connect {n} Google services': 'اربط {n} من خدمات Google',
  'Opening Google…': 'جارٍ فتح Google…',
  'Use a different Google account': 'استخدم حساب Google آخر',
  "Dorvane is still in Google's review for Gmail, so Google shows a warning first: choose Advanced, then Continue.":
    'لا يزال Dorvane قيد مراجعة Google بشأن Gmail، لذلك تُظهر Google تحذيرًا أولًا: اختر «إعدادات متقدمة» ثم «متابعة».',
  'Google accounts': 'حسابات Google',
  'Google account': 'حساب Google',
  'used unless you name another': 'يُستخدم ما لم تذكر غيره',
  'Disconnect {account}': 'افصل {account}',
  'Add another Google account': 'أضف حساب Google آخر',
  'When you have more than one, say which in your request, like “from my work email”, or Dorvane asks.':
    'إذا كان لديك أكثر من حساب فاذكر أيها تقصد في طلبك، مثل «من بريد العمل»، وإلا سألك Dorvane.',

  'What Dorvane can do with Google': 'ما يستطيع Dorvane فعله مع Google',
  "Connect opens Google's own page in your browser, where Google asks you to allow each product. Dorvane never sees your Google password.":
    'يفتح الربط صفحة Google نفسها في متصفحك، وهناك تسألك Google عن السماح بكل منتج. لا يرى Dorvane كلمة مرورك في Google أبدًا.',
  'Reconnect needed': 'يلزم الربط من جديد',
  'Not answering': 'لا يجيب',
  'What it reads': 'ما يقرؤه',
  'What it can change': 'ما يستطيع تغييره',
  Nothing: 'لا شيء',
  'Asks you first, every time': 'يستأذنك أولًا في كل مرة',
  'Asks you first, unless you chose otherwise': 'يستأذنك أولًا، ما لم تختر غير ذلك',
  'Does without asking': 'يفعله دون استئذان',
  Limits: 'الحدود',
  'Technical details': 'تفاصيل تقنية',
  'Where your Google data goes': 'أين تذهب بياناتك في Google',
  "Dorvane follows Google's user data policy for everything it receives from Google, including its Limited Use rules.":
    'يتبع Dorvane سياسة Google لبيانات المستخدمين في كل ما يتلقاه منها، بما فيها قواعد الاستخدام المحدود.',
  'Privacy policy': 'سياسة الخصوصية',
  'Test connection': 'اختبر الاتصال',
  'Testing…': 'جارٍ الاختبار…',
  'Google could not be checked right now. Try again in a moment.':
    'تعذّر فحص Google الآن. حاول مرة أخرى بعد لحظة.',
  'Every connected Google product answered.': 'أجابت كل منتجات Google المرتبطة.',
  'Some Google products need attention — see below.':
    'بعض منتجات Google يحتاج إلى انتباهك، كما هو موضح أدناه.',
  'No Google account is connected.': 'لا يوجد حساب Google مرتبط.',
  'Google, Gmail, Google Calendar, Google Docs, Google Sheets, Google Drive and Google Meet are trademarks of Google LLC. Dorvane is not affiliated with or endorsed by Google.':
    'Google وGmail وGoogle Calendar وGoogle Docs وGoogle Sheets وGoogle Drive وGoogle Meet علامات تجارية لشركة Google LLC. لا ينتمي Dorvane إلى Google ولا يحظى بتأييدها.',

  'Dorvane only connects to Google the official way, with the permission you gave. It never asks for your Google password.':
    'لا يتصل Dorvane بـ Google إلا بالطريقة الرسمية وبالإذن الذي منحته. ولا يطلب كلمة مرورك في Google أبدًا.',
  "Dorvane's server keeps the permission Google gave (encrypted) and the address of the account. It does not keep your emails, events, documents, files or transcripts: they pass through to answer you and are not written to Dorvane's database, files or logs.":
    'يحتفظ خادم Dorvane بالإذن الذي منحته Google (مشفّرًا) وبعنوان الحساب. ولا يحتفظ برسائلك ولا أحداثك ولا مستنداتك ولا ملفاتك ولا نصوص اجتماعاتك: فهي تمر عبره للإجابة عنك ولا تُكتب في قاعدة بيانات Dorvane ولا ملفاته ولا سجلاته.',
  'When a request needs Google data, the part it needs is sent to a third-party AI provider to produce the answer. It is not used to train AI models, by Dorvane or by the provider.':
    'عندما يحتاج طلب إلى بيانات من Google، يُرسل الجزء اللازم منها إلى مزوّد ذكاء اصطناعي خارجي لإعداد الإجابة. ولا يستخدمه Dorvane ولا المزوّد لتدريب نماذج الذكاء الاصطناعي.',
  'The permission that Google gave stays encrypted on this computer, with the address of the account. Nothing lies between this computer and Google.':
    'يبقى الإذن الذي منحته Google مشفّرًا على هذا الكمبيوتر، ومعه عنوان الحساب. ولا شيء بين هذا الكمبيوتر وGoogle.',
  'When a request needs Google data, the part it needs is sent to the AI provider that you set up, under its own terms.':
    'عندما يحتاج طلب إلى بيانات من Google، يُرسل الجزء اللازم منها إلى مزوّد الذكاء الاصطناعي الذي أعددته، وفق شروطه.',
  'Answers stay in your history on this computer, where you can delete them.':
    'تبقى الإجابات في سجلك على هذا الكمبيوتر، حيث يمكنك حذفها.',
  'If you do not use a Google account for 180 days, Dorvane revokes its access at Google and deletes the permission.':
    'إذا لم تستخدم حساب Google مدة 180 يومًا، يلغي Dorvane وصوله لدى Google ويحذف الإذن.',
  "Disconnect removes Dorvane's access at Google and deletes the stored permission at once. You can also remove Dorvane at https://myaccount.google.com/permissions.":
    'يزيل الفصل وصول Dorvane لدى Google ويحذف الإذن المحفوظ فورًا. ويمكنك أيضًا إزالة Dorvane من https://myaccount.google.com/permissions.',

  'Sees your events, finds free time, and adds or changes events.':
    'يرى أحداثك ويجد أوقات الفراغ ويضيف الأحداث أو يغيّرها.',
  'The events of your main calendar: their times, places, notes and guests.':
    'أحداث تقويمك الرئيسي: أوقاتها وأماكنها وملاحظاتها وضيوفها.',
  'Events on your main calendar': 'الأحداث في تقويمك الرئيسي',
  'Adding an event': 'إضافة حدث',
  'Changing an event': 'تغيير حدث',
  'Deleting an event': 'حذف حدث',
  'Reading events': 'قراءة الأحداث',
  'Finding free time': 'إيجاد وقت فراغ',
  'It never touches your other calendars or their sharing.': 'لا يمس تقاويمك الأخرى ولا مشاركتها أبدًا.',
  'It looks for free time at most 31 days ahead.': 'يبحث عن أوقات الفراغ لمدة 31 يومًا على الأكثر.',

  'Searches and reads your mail, writes drafts, and sends.': 'يبحث في بريدك ويقرؤه ويكتب المسودات ويرسل.',
  'The messages that a search finds, and the attachments that you ask for.':
    'الرسائل التي يجدها البحث، والمرفقات التي تطلبها.',
  Drafts: 'المسودات',
  'Messages you send': 'الرسائل التي ترسلها',
  'Sending a message': 'إرسال رسالة',
  'Replying to a message': 'الرد على رسالة',
  'Searching and reading': 'البحث والقراءة',
  'Saving a draft': 'حفظ مسودة',
  'It never deletes, moves or labels your mail.': 'لا يحذف بريدك ولا ينقله ولا يصنّفه أبدًا.',
  'It lists at most 25 messages at once.': 'يعرض 25 رسالة على الأكثر في المرة الواحدة.',

  'Makes meeting links, and reads what was said in past meetings.':
    'ينشئ روابط الاجتماعات ويقرأ ما قيل في الاجتماعات السابقة.',
  'Your past meetings, and the transcripts that Google made of them.':
    'اجتماعاتك السابقة، والنصوص التي أعدّتها Google لها.',
  'New meeting links': 'روابط اجتماعات جديدة',
  'Reading past meetings': 'قراءة الاجتماعات السابقة',
  'Making a meeting link': 'إنشاء رابط اجتماع',
  'It never joins or records a meeting through this connection.':
    'لا ينضم إلى اجتماع ولا يسجّله عبر هذا الربط أبدًا.',
  'Google makes transcripts only on some Workspace plans.': 'لا تُعد Google النصوص إلا في بعض خطط Workspace.',

  'Reads your documents, writes new ones and adds to them.': 'يقرأ مستنداتك ويكتب مستندات جديدة ويضيف إليها.',
  'The documents that you name or link to.': 'المستندات التي تسمّيها أو تعطي روابطها.',
  'New documents': 'مستندات جديدة',
  'The end of a document that you name': 'نهاية مستند تسمّيه',
  'Writing to a document': 'الكتابة في مستند',
  'Reading a document': 'قراءة مستند',
  'It never deletes a document.': 'لا يحذف مستندًا أبدًا.',
  'It reads the first 20,000 characters of a document.': 'يقرأ أول 20,000 حرف من المستند.',

  'Reads your spreadsheets, adds rows and changes cells.': 'يقرأ جداولك ويضيف الصفوف ويغيّر الخلايا.',
  'The spreadsheets that you name or link to.': 'الجداول التي تسمّيها أو تعطي روابطها.',
  'New spreadsheets': 'جداول جديدة',
  'Rows and cells that you name': 'الصفوف والخلايا التي تسمّيها',
  'Adding rows': 'إضافة صفوف',
  'Changing cells': 'تغيير خلايا',
  'Reading a spreadsheet': 'قراءة جدول',
  'It never deletes a spreadsheet.': 'لا يحذف جدولًا أبدًا.',
  'It reads the first 200 rows unless you name others.': 'يقرأ أول 200 صف ما لم تذكر غيرها.',

  'Finds and shares the files that Dorvane made or opened.':
    'يجد الملفات التي أنشأها Dorvane أو فتحها ويشاركها.',
  'The names and dates of the files that Dorvane made or opened.':
    'أسماء وتواريخ الملفات التي أنشأها Dorvane أو فتحها.',
  'Who can see such a file': 'من يستطيع رؤية ملف منها',
  'Sharing a file': 'مشاركة ملف',
  'Listing those files': 'عرض تلك الملفات',
  'It never sees the rest of your Drive.': 'لا يرى بقية ملفاتك في Drive أبدًا.',
  'It lists at most 100 files at once.': 'يعرض 100 ملف على الأكثر في المرة الواحدة.',
};
