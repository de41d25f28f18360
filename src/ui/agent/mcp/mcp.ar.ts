// Tool servers, in Settings and on the Integrations page, in Arabic.
export default {
  'For people who add their own tools to the agent. Each one is a program Dorvane runs in the background, and the agent can use what it offers.':
    'لمن يضيفون أدواتهم الخاصة إلى الوكيل. كل منها برنامج يشغّله Dorvane في الخلفية، ويستطيع الوكيل استخدام ما يقدّمه.',
  'Network requests, the console, performance traces, device emulation and protocol-level input: things a browser extension cannot reach. It drives a browser that Dorvane launches, not the one you are signed into, so use it to inspect and test pages, not to act on your own accounts.':
    'طلبات الشبكة ووحدة التحكم وتتبّع الأداء ومحاكاة الأجهزة والإدخال على مستوى البروتوكول: أشياء لا تصل إليها إضافات المتصفح. يتحكم في متصفح يشغّله Dorvane، لا في المتصفح الذي سجّلت الدخول فيه، فاستخدمه لفحص الصفحات واختبارها، لا للتصرف في حساباتك.',
  'Tool server': 'خادم أدوات',
  name: 'الاسم',
  'command, e.g. npx': 'الأمر، مثل npx',
  arguments: 'الوسائط',
  'Add a server': 'أضف خادمًا',

  'Custom connectors': 'موصّلات مخصّصة',
  'Any tool server, by its address': 'أي خادم أدوات، بعنوانه',
  'Connect any tool server by its address, the way you add a custom connector in Claude. Sign in once, and the agent can use what it offers in its tasks.':
    'اربط أي خادم أدوات بعنوانه، كما تضيف موصّلًا مخصّصًا في Claude. سجّل الدخول مرة واحدة، فيستطيع الوكيل استخدام ما يقدّمه في مهامه.',
  'Tools that change things ask you first.': 'الأدوات التي تغيّر شيئًا تستأذنك أولًا.',
  'Server address': 'عنوان الخادم',
  'Server address, e.g. {address}': 'عنوان الخادم، مثل {address}',
  'How it signs in': 'طريقة تسجيل الدخول',
  'Sign in with the browser': 'تسجيل الدخول بالمتصفح',
  'A key': 'مفتاح',
  'No sign-in': 'بلا تسجيل دخول',
  Key: 'المفتاح',
  'Header (optional), e.g. X-Api-Key': 'الترويسة (اختيارية)، مثل X-Api-Key',
  'Popular servers': 'خوادم شائعة',
  Added: 'أُضيف',
  'Add {name}': 'أضف {name}',

  'Sign in': 'تسجيل الدخول',
  'Sign out': 'تسجيل الخروج',
  'Needs you to sign in': 'يحتاج إلى تسجيل دخولك',
  'Connecting…': 'جارٍ الربط…',
  'Not working': 'لا يعمل',
  '{tools} tools ({writes} can change things), {resources} resources, {prompts} prompts':
    'الأدوات: {tools} (منها {writes} قد تغيّر شيئًا)، الموارد: {resources}، الموجّهات: {prompts}',
  'This computer cannot encrypt saved sign-ins, so this one lasts until Dorvane closes.':
    'لا يستطيع هذا الكمبيوتر تشفير بيانات الدخول المحفوظة، فتبقى هذه حتى يُغلق Dorvane.',
  'Client ID': 'معرّف العميل',
  'Client secret (if it gave one)': 'سرّ العميل (إن وُجد)',
  'Register Dorvane in the developer settings of this server, with the redirect address {address}.':
    'سجّل Dorvane في إعدادات المطوّرين لهذا الخادم، وضع {address} عنوانًا لإعادة التوجيه.',
  'Finish in your browser, or try again': 'أكمل في متصفحك، أو حاول مجددًا',
  'What it can do': 'ما يستطيع فعله',
  Hide: 'إخفاء',
  'Replace the key': 'استبدل المفتاح',
  Tools: 'الأدوات',
  Resources: 'الموارد',
  Prompts: 'الموجّهات',
  'Nothing yet. It shows here once the server is connected.': 'لا شيء بعد. يظهر هنا عند اتصال الخادم.',
  'Use {tool}': 'استخدم {tool}',
  'changes things': 'تغيّر شيئًا',
  'When to ask': 'متى تستأذن',
  'Ask before use': 'استأذن قبل الاستخدام',
  "Don't ask": 'لا تستأذن',

  // What the program answers.
  "Paste the server's address.": 'الصق عنوان الخادم.',
  'That is not a web address.': 'هذا ليس عنوان ويب.',
  'The address must start with https://.': 'يجب أن يبدأ العنوان بـ https://.',
  'Put a key in the key field, not in the address.': 'ضع المفتاح في خانة المفتاح، لا في العنوان.',
  'That server is already connected.': 'هذا الخادم مرتبط بالفعل.',
  'The server did not accept this key.': 'لم يقبل الخادم هذا المفتاح.',
  'Dorvane could not reach this server. Check the address and your connection.':
    'تعذّر على Dorvane الوصول إلى هذا الخادم. تحقق من العنوان ومن اتصالك.',
  'The sign-in was cancelled.': 'أُلغي تسجيل الدخول.',
  'The sign-in took too long. Try again.': 'استغرق تسجيل الدخول وقتًا طويلًا. حاول مرة أخرى.',
  'The sign-in has expired. Sign in again.': 'انتهت صلاحية تسجيل الدخول. سجّل الدخول من جديد.',
  'The sign-in answer did not match the request. Try again.':
    'لم يطابق جواب تسجيل الدخول الطلب. حاول مرة أخرى.',
  'The sign-in answer came from a different server. Try again.':
    'جاء جواب تسجيل الدخول من خادم آخر. حاول مرة أخرى.',
  'This server asks for a sign-in but does not say where. Connect it with a key instead, if it has one.':
    'يطلب هذا الخادم تسجيل الدخول ولا يذكر أين. اربطه بمفتاح بدلًا من ذلك، إن كان له مفتاح.',
  'This server does not let apps register themselves. Paste a client ID from its developer settings.':
    'لا يسمح هذا الخادم للتطبيقات بتسجيل نفسها. الصق معرّف عميل من إعدادات المطوّرين فيه.',
  "The server's sign-in details are for a different address.":
    'بيانات تسجيل الدخول في الخادم تخص عنوانًا آخر.',
  "The server's sign-in does not support the secure method this app requires (PKCE S256).":
    'لا يدعم تسجيل الدخول في الخادم الطريقة الآمنة التي يشترطها هذا التطبيق (PKCE S256).',
  "The server's sign-in page is not a secure address.": 'عنوان صفحة تسجيل الدخول في الخادم غير آمن.',
  'Restarting…': 'جارٍ إعادة التشغيل…',
  'Restart all': 'إعادة تشغيل الكل',
  'Not running': 'لا يعمل',
  'Running — 0 tools (it started but exposed nothing)': 'يعمل، لكنه لا يقدّم أي أداة',
  'Running — 1 tool': 'يعمل — أداة واحدة',
  'Running — {n} tools': 'يعمل — الأدوات: {n}',
};
