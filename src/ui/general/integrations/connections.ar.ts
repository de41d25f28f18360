// The Integrations page's cards, and connecting services in the welcome and in Settings, in Arabic.
export default {
  'Google, Slack and Notion, connected once.': 'اربط Google وSlack وNotion مرة واحدة.',
  'The agent reads when you ask, and asks you before anything is sent, posted or changed.':
    'يقرأ الوكيل عندما تطلب، ويستأذنك قبل أن يرسل شيئًا أو ينشره أو يغيّره.',
  'The agent uses them when you ask, and asks you before it spends or deletes anything.':
    'يستخدمها الوكيل عندما تطلب، ويستأذنك قبل أن ينفق مالًا أو يحذف شيئًا.',
  'For WhatsApp, Discord, X, Todoist and the rest it uses your browser while its helper is connected, where you are already signed in.':
    'أما WhatsApp وDiscord وX وTodoist وسواها فيستخدمها من متصفحك ما دام مساعده مرتبطًا، حيث سجّلت الدخول من قبل.',
  'For WhatsApp, Discord, X, Todoist and the rest it uses your own apps, and your browser while its helper is connected, where you are already signed in.':
    'أما WhatsApp وDiscord وX وTodoist وسواها فيستخدمها من تطبيقاتك، ومن متصفحك ما دام مساعده مرتبطًا، حيث سجّلت الدخول من قبل.',
  'Checking what is connected…': 'جارٍ معرفة ما هو مرتبط…',
  'Connected services belong to your Dorvane account. Sign in first.':
    'الخدمات المرتبطة تابعة لحسابك في Dorvane. سجّل الدخول أولًا.',
  'Ready to connect': 'جاهزة للربط',
  'Not set up yet': 'لم تُعَدّ بعد',
  "These appear here once Dorvane's server has been set up to connect them.":
    'تظهر هنا بعد إعداد خادم Dorvane لربطها.',
  'In a Google Cloud project of your own, make a client of the type “Desktop app”, and copy its id and secret.':
    'في مشروع لك على Google Cloud أنشئ عميلًا من النوع «Desktop app»، ثم انسخ معرّفه وسرّه.',
  'Make an app, install it to your workspace, and copy its user token, which begins with xoxp-.':
    'أنشئ تطبيقًا وثبّته في مساحة عملك، ثم انسخ رمز المستخدم الذي يبدأ بـ xoxp-‎.',
  'Make an internal integration and copy its secret. Then add it to each page that the agent may use.':
    'أنشئ تكاملًا داخليًا وانسخ سرّه، ثم أضفه إلى كل صفحة يُسمح للوكيل باستخدامها.',
  'Send /newbot to @BotFather, choose a name, and copy the token that it gives.':
    'أرسل ‎/newbot إلى ‎@BotFather واختر اسمًا، ثم انسخ الرمز الذي يعطيه.',
  'Make an OAuth app with “Enable Device Flow” ticked, and copy its client id.':
    'أنشئ تطبيق OAuth مع تفعيل «Enable Device Flow»، ثم انسخ معرّف العميل.',
  'Open the page': 'افتح الصفحة',
  'Through this helper the agent works in your own tabs.': 'به يعمل الوكيل في تبويباتك.',
  'Client id': 'معرّف العميل',
  'Client secret': 'سر العميل',
  Token: 'الرمز',
  'Fill in every field.': 'املأ كل الحقول.',
  Manage: 'إدارة',
  'Disconnect Google': 'افصل Google',
  'Disconnecting…': 'جارٍ الفصل…',
  'Choosing…': 'جارٍ الاختيار…',
  'Opening…': 'جارٍ الفتح…',
  'Choose folder': 'اختر مجلدًا',
  'Change folder': 'غيّر المجلد',
  'More ways to connect': 'طرق أخرى للربط',
  'How the agent works in your browser': 'كيف يعمل الوكيل في متصفحك',
  'Copy the code': 'انسخ الرمز',
  'Enter this code on the GitHub page that opened.': 'أدخل هذا الرمز في صفحة GitHub التي فُتحت.',
  'Open it again': 'افتحها مرة أخرى',

  "Not set up on Dorvane's server yet.": 'لم تُعَدّ على خادم Dorvane بعد.',
  'Calendar, Gmail, Meet, Docs, Sheets and Drive, on one Google consent.':
    'التقويم وGmail وMeet والمستندات وجداول البيانات وDrive، بموافقة واحدة من Google.',
  'Repositories, issues and pull requests, with your own GitHub account.':
    'المستودعات والمشكلات وطلبات السحب، بحسابك على GitHub.',
  'Nothing is connected.': 'لا شيء مرتبط.',
  '{label} is connected.': '{label} مرتبط.',
  '{n} connected: {labels} and {last}.': 'المرتبط {n}: {labels} و{last}.',

  'The agent can read your calendar, find free time, and add or change events.':
    'يستطيع الوكيل قراءة تقويمك وإيجاد أوقات الفراغ وإضافة الأحداث أو تغييرها.',
  'Lets the agent read your calendar, find free time, and add or change events.':
    'يتيح للوكيل قراءة تقويمك وإيجاد أوقات الفراغ وإضافة الأحداث أو تغييرها.',
  'The agent can search and read your mail, write drafts, and send after you agree.':
    'يستطيع الوكيل البحث في بريدك وقراءته وكتابة المسودات والإرسال بعد موافقتك.',
  'Lets the agent search and read your mail, write drafts, and send after you agree.':
    'يتيح للوكيل البحث في بريدك وقراءته وكتابة المسودات والإرسال بعد موافقتك.',
  'The agent can make meeting links and read the transcripts of past meetings.':
    'يستطيع الوكيل إنشاء روابط الاجتماعات وقراءة نصوص الاجتماعات السابقة.',
  'Lets the agent make meeting links and read the transcripts of past meetings.':
    'يتيح للوكيل إنشاء روابط الاجتماعات وقراءة نصوص الاجتماعات السابقة.',
  'The agent can read your documents, write new ones and add to them.':
    'يستطيع الوكيل قراءة مستنداتك وكتابة مستندات جديدة والإضافة إليها.',
  'Lets the agent read your documents, write new ones and add to them.':
    'يتيح للوكيل قراءة مستنداتك وكتابة مستندات جديدة والإضافة إليها.',
  'The agent can read your spreadsheets, add rows and change cells.':
    'يستطيع الوكيل قراءة جداولك وإضافة الصفوف وتغيير الخلايا.',
  'Lets the agent read your spreadsheets, add rows and change cells.':
    'يتيح للوكيل قراءة جداولك وإضافة الصفوف وتغيير الخلايا.',
  'The agent can find and share the files that Dorvane made or opened.':
    'يستطيع الوكيل إيجاد الملفات التي أنشأها Dorvane أو فتحها ومشاركتها.',
  'Lets the agent find and share the files that Dorvane makes or opens.':
    'يتيح للوكيل إيجاد الملفات التي ينشئها Dorvane أو يفتحها ومشاركتها.',
  'The agent can read and search your conversations, and post as you after you agree.':
    'يستطيع الوكيل قراءة محادثاتك والبحث فيها والنشر باسمك بعد موافقتك.',
  'Lets the agent read and search your conversations, and post as you after you agree.':
    'يتيح للوكيل قراءة محادثاتك والبحث فيها والنشر باسمك بعد موافقتك.',
  'The agent can find and read the pages that you shared with it, and write new ones.':
    'يستطيع الوكيل إيجاد الصفحات التي شاركتها معه وقراءتها وكتابة صفحات جديدة.',
  'Lets the agent find and read the pages that you share with it, and write new ones.':
    'يتيح للوكيل إيجاد الصفحات التي تشاركها معه وقراءتها وكتابة صفحات جديدة.',
  'The agent can read your notes, search them and add to them.':
    'يستطيع الوكيل قراءة ملاحظاتك والبحث فيها والإضافة إليها.',
  'Choose the folder of your vault. Your notes stay where they are.':
    'اختر مجلد خزنتك. تبقى ملاحظاتك في مكانها.',
  'You can send the agent work from your phone, and get its answers there.':
    'يمكنك تكليف الوكيل بالعمل من هاتفك وتلقي إجاباته عليه.',
  'Send the agent work from your phone, and get its answers there.':
    'كلّف الوكيل بالعمل من هاتفك، وتلقَّ إجاباته عليه.',

  'Connected services': 'الخدمات المرتبطة',
  'Open Integrations': 'افتح التكاملات',
  'Sign in to connect services.': 'سجّل الدخول لربط الخدمات.',
  'Google, Slack, Notion and others are managed on the Integrations page. For everything else the agent uses your browser while its helper is connected.':
    'تُدار Google وSlack وNotion وغيرها من صفحة التكاملات. وفيما عداها يستخدم الوكيل متصفحك ما دام مساعده مرتبطًا.',
  'Google, Slack, Notion and others are managed on the Integrations page. For everything else the agent uses your own apps, and your browser while its helper is connected.':
    'تُدار Google وSlack وNotion وغيرها من صفحة التكاملات. وفيما عداها يستخدم الوكيل تطبيقاتك، ومتصفحك ما دام مساعده مرتبطًا.',
  'No services can be connected to this account yet.': 'لا يمكن ربط أي خدمة بهذا الحساب بعد.',
  'Connected as {account}.': 'مرتبط باسم {account}.',
  'Connected.': 'مرتبط.',
  'Tick more below to add them.': 'حدّد المزيد أدناه لإضافته.',
  'Tick what the agent may use. Google asks you once for all of them, and you can add more later.':
    'حدّد ما يجوز للوكيل استخدامه. تسألك Google مرة واحدة عنها كلها، ويمكنك إضافة المزيد لاحقًا.',

  // What the program answers to a press.
  'Finish connecting in your browser.': 'أكمل الربط في متصفحك.',
  'The server answered with an unexpected address.': 'أجاب الخادم بعنوان غير متوقع.',
  'Tick at least one Google product.': 'حدّد منتجًا واحدًا من Google على الأقل.',
  'No folder was chosen.': 'لم يُختر أي مجلد.',
  'Obsidian is disconnected. Your notes are untouched.': 'تم فصل Obsidian. ملاحظاتك كما هي.',
  "Google ended Dorvane's access. Connect it again to keep using it.":
    'أنهت Google وصول Dorvane. اربطه مرة أخرى لمواصلة استخدامه.',
  'The GitHub code expired before it was entered. Press Connect again.':
    'انتهت صلاحية رمز GitHub قبل إدخاله. اضغط «ربط» مرة أخرى.',
  'GitHub access was declined, so nothing was connected.': 'رُفض الوصول إلى GitHub، فلم يُربط شيء.',
  'GitHub could not be reached.': 'تعذّر الوصول إلى GitHub.',
  "GitHub sign-in is switched off for this app. Its owner has to enable the device flow in the app's settings on GitHub.":
    'تسجيل الدخول عبر GitHub متوقف لهذا التطبيق. على مالكه تفعيل device flow في إعدادات التطبيق على GitHub.',
  'GitHub stopped answering. Check the connection and press Connect again.':
    'توقف GitHub عن الرد. تحقّق من الاتصال واضغط «ربط» مرة أخرى.',
  'GitHub connected without repository access, so the tools could not use it. Press Connect again and allow it.':
    'ارتبط GitHub دون الوصول إلى المستودعات، فلا تستطيع الأدوات استخدامه. اضغط «ربط» مرة أخرى واسمح به.',
  'That account could not be disconnected.': 'تعذّر فصل هذا الحساب.',
  'That is not a folder Dorvane can open.': 'هذا ليس مجلدًا يستطيع Dorvane فتحه.',
  'Scan the code with your phone, or open Telegram on this computer, then press Start.':
    'امسح الرمز بهاتفك، أو افتح Telegram على هذا الكمبيوتر، ثم اضغط «ابدأ».',
  'This bot sends its messages to a web address (a webhook), so another program uses it. Make a bot of its own for Dorvane.':
    'يرسل هذا البوت رسائله إلى عنوان ويب (webhook)، أي أن برنامجًا آخر يستخدمه. أنشئ لـ Dorvane بوتًا خاصًا به.',
};
