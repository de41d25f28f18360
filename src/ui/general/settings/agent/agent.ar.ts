// Arabic for the agent settings.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'In your browser': 'في متصفحك',
  'There is no display here, so the agent works in the tabs of the browser that you connect.':
    'لا توجد شاشة هنا، فيعمل الوكيل في تبويبات المتصفح الذي تربطه.',
  'YOUR WORK': 'عملك',
  'When it asks you first': 'متى يستأذنك',
  'When it asks, click, say yes or no, or press the agent’s key and then Y or X. Stop always works.':
    'حين يسأل، انقر، أو قل نعم أو لا، أو اضغط مفتاح الوكيل ثم Y أو X. والإيقاف يعمل دائمًا.',
  'Tasks you send from Telegram, tasks Claude gives Dorvane and your scheduled tasks all follow this same setting. When one needs your OK, it asks you where you are: in Telegram for a Telegram task, on this screen otherwise (and in Telegram too, if it is linked).':
    'المهام التي ترسلها من Telegram، والتي يسندها Claude إلى Dorvane، ومهامك المجدولة، كلها تتبع هذا الإعداد. وحين تحتاج إحداها إلى موافقتك يسألك حيث أنت: في Telegram لمهام Telegram، وعلى هذه الشاشة لما سواها (وفي Telegram أيضًا إن كان مربوطًا).',
  'Plan selection': 'اختيار الخطة',
  'When a task needs a plan, Dorvane picks the one that fits, or asks you each time.':
    'حين تحتاج المهمة إلى خطة، يختار Dorvane الأنسب أو يسألك كل مرة.',
  'Ask each time': 'اسألني كل مرة',
  'Choose automatically': 'اختر تلقائيًا',
  'Keep jobs running in the background': 'إبقاء المهام تعمل في الخلفية',
  "Starts at login so a waiting job can wake while you're elsewhere. Installed from the Microsoft Store, it opens its window at login; close it and jobs keep running.":
    'يبدأ عند الدخول لتستأنف المهمة المنتظرة عملها في أثناء انشغالك بغيرها. وإن ثُبّت من Microsoft Store فتح نافذته عند الدخول؛ أغلقها وتستمر المهام.',
  "Starts at login with no window, so a waiting job can wake while you're elsewhere.":
    'يبدأ عند الدخول دون نافذة، لتستأنف المهمة المنتظرة عملها في أثناء انشغالك بغيرها.',
  'Watch notifications': 'مراقبة الإشعارات',
  'Watch Windows notifications': 'مراقبة إشعارات Windows',
  'Lets a job wake on a message or email notification. The one that wakes it goes to the language model, and the others stay on this computer.':
    'يتيح للمهمة أن تستأنف عملها عند وصول إشعار برسالة أو بريد. يذهب الإشعار الذي يوقظها إلى النموذج اللغوي، وتبقى سائر الإشعارات على هذا الكمبيوتر.',
  'Show me the terminal': 'أرني النافذة الطرفية',
  'Coding agents, builds and installs run in a window you can watch. Off (the default), they run out of sight and are still logged.':
    'يعمل وكلاء البرمجة والبناء والتثبيت في نافذة يمكنك متابعتها. وعند الإيقاف، وهو الأصل، تعمل بعيدًا عن نظرك ويبقى سجلها محفوظًا.',
  'Coding agent': 'وكيل البرمجة',
  None: 'لا شيء',
  'Looking for the coding tools on this computer…': 'جارٍ البحث عن أدوات البرمجة على هذا الكمبيوتر…',
  'Dorvane writes code itself. Pick a coding agent only if you want code handed to it.':
    'يكتب Dorvane الشيفرة بنفسه. اختر وكيل برمجة فقط إن أردت أن تُسند إليه.',
  'Code is handed to this one unless you name another.': 'تُسند الشيفرة إلى هذا ما لم تسمِّ غيره.',
  'No coding agent found on this computer. Dorvane writes code itself and checks it by running it.':
    'لا يوجد وكيل برمجة على هذا الكمبيوتر. يكتب Dorvane الشيفرة بنفسه ويتحقق منها بتشغيلها.',
  'The one you picked is not installed now, so the first installed one is used.':
    'الوكيل الذي اخترته غير مثبت الآن، لذا يُستخدم أول وكيل مثبت.',
  'Results open in': 'تُفتح النتائج في',
  'When a coding job finishes': 'حين تنتهي مهمة برمجة',
  'Dorvane listens to each job until it ends and checks the work from its job file, the files changed and the tests.':
    'يتابع Dorvane كل مهمة حتى تنتهي، ويراجع العمل من ملف المهمة والملفات التي تغيرت والاختبارات.',
  'Just tell me': 'أخبرني فقط',
  'Check it and continue if unfinished': 'راجع العمل وأكمله إن لم ينتهِ',
  'How it talks to you': 'كيف يكلّمك',
  'Tone only — it never softens a failure.': 'النبرة فقط، فهو لا يلطّف الفشل أبدًا.',
  'How much it writes': 'مقدار ما يكتبه',
  'Separate from how much it reads out.': 'منفصل عن مقدار ما يقرؤه بصوته.',
  'Keep written answers as files': 'حفظ الإجابات المكتوبة في ملفات',
  'On, anything longer than a sentence or two is also saved as Markdown.':
    'عند التفعيل يُحفظ كل ما يزيد على جملة أو اثنتين بصيغة Markdown أيضًا.',
  Warm: 'ودود',
  'Friendly and encouraging, like a colleague who is pleased it worked.':
    'ودود ومشجّع، كزميل يسعده أن الأمر نجح.',
  Plain: 'محايد',
  'Neutral and factual. It tells you what happened.': 'محايد ودقيق. يخبرك بما حدث.',
  Brisk: 'مقتضب',
  'Curt. No greeting, no sign-off, no restating the question.': 'موجز جدًا: بلا تحية ولا ختام ولا إعادة للسؤال.',
  'The whole account': 'التفاصيل كاملة',
  'A sentence or two': 'جملة أو جملتان',
  'Only on the card': 'على البطاقة فقط',
  'Save a file too': 'احفظ ملفًا أيضًا',
  Off: 'متوقف',
  'Fastest and cheapest. It answers by reflex on every turn. Best if your tasks are short.':
    'الأسرع والأرخص. يجيب مباشرةً في كل خطوة، وهو الأنسب للمهام القصيرة.',
  Smart: 'ذكي',
  'It thinks only when the answer depends on it: planning a job with several steps, after something fails, when a page is not what it expected, and before anything it has to ask you about.':
    'يفكر فقط حين تتوقف الإجابة على ذلك: عند تخطيط مهمة من عدة خطوات، وبعد فشل شيء ما، وحين لا تكون الصفحة كما توقعها، وقبل ما عليه أن يستأذنك فيه.',
  'It thinks before every turn. Slower and dearer on simple tasks — reasoning is billed like writing.':
    'يفكر قبل كل خطوة. أبطأ وأغلى في المهام البسيطة، فالتفكير يُحسب بسعر الكتابة.',
  'In the desktop app': 'في تطبيق سطح المكتب',
  'In my browser': 'في متصفحي',
  'How hard it thinks': 'عمق تفكيره',
  'The agent only. Dictation and Fix never think first.': 'للوكيل فقط. الإملاء والتصحيح لا يفكران أولًا.',
  'Real-world actions': 'إجراءات في العالم الحقيقي',
  'Calls, payments and hiring. The agent always asks you first — even when a task says approve all — and checks the receipt, the contract or the end of the call before it says done.':
    'المكالمات والمدفوعات والتوظيف. يستأذنك الوكيل دائمًا، حتى إن قالت المهمة «وافق على الكل»، ويتحقق من الإيصال أو العقد أو نهاية المكالمة قبل أن يعلن الانتهاء.',
  'Calling account': 'حساب الاتصال',
  'Not set — calls are off': 'غير محدد، فالمكالمات متوقفة',
  'Hiring accounts (escrow only)': 'حسابات التوظيف (بحساب ضمان فقط)',
  'Choose only the ones you are signed in to. Nothing is hired anywhere else.':
    'اختر ما سجّلت الدخول إليه فقط. لا يُوظَّف أحد في أي مكان آخر.',
  'Most per task ($)': 'الحد الأقصى للمهمة ($)',
  'Most per month ($)': 'الحد الأقصى للشهر ($)',
  'What you mostly do': 'ما تعمله غالبًا',
  'Optional. Dorvane leans toward the skills for this work; it never adds one a task does not need.':
    'اختياري. يميل Dorvane إلى مهارات هذا العمل، ولا يضيف مهارة لا تحتاجها المهمة.',
  'WHERE IT WORKS': 'أين يعمل',
  'Which desktop the agent uses': 'سطح المكتب الذي يستخدمه الوكيل',
  "Its own desktop keeps the agent's windows out of yours, then puts you back when it finishes.":
    'سطح المكتب الخاص يُبعد نوافذ الوكيل عن نوافذك، ثم يعيدك حين ينتهي.',
  'This desktop': 'سطح المكتب هذا',
  'Its own desktop': 'سطح مكتب خاص به',
  'Notifications when a job finishes': 'إشعارات عند انتهاء المهام',
  'For scheduled tasks, long jobs and coding jobs, which end while you do something else. Each says what came of it.':
    'للمهام المجدولة والمهام الطويلة ومهام البرمجة، التي تنتهي وأنت منشغل بغيرها. يذكر كل إشعار ما انتهت إليه.',
  "The agent's mode": 'وضع الوكيل',
  "Work in the background (don't take over my screen)": 'العمل في الخلفية (دون الاستيلاء على شاشتي)',
  'Browser work happens in a tab behind yours, and files, Office, mail and connected apps are used directly. Several tasks can run at once while you keep typing.':
    'يجري عمل المتصفح في تبويب خلف تبويبك، وتُستخدم الملفات وOffice والبريد والتطبيقات المتصلة مباشرة. يمكن أن تعمل عدة مهام معًا وأنت تكتب.',
  'Use my screen without asking': 'استخدام شاشتي دون استئذان',
  'When a step needs your mouse and keyboard, Dorvane goes ahead instead of asking each time. It still waits for a pause in your typing, and Stop always ends it.':
    'حين تحتاج خطوة إلى الفأرة ولوحة المفاتيح يمضي Dorvane دون أن يسأل كل مرة. لكنه ينتظر توقفك عن الكتابة، والإيقاف ينهيه دائمًا.',
  "Use the screen only when I'm away": 'استخدام الشاشة في غيابي فقط',
  'Instead of asking, a step that needs your screen waits until you have not touched the mouse or keyboard for a minute. A locked screen does not count: nothing can be pressed while it is locked.':
    'بدل السؤال، تنتظر الخطوة التي تحتاج إلى شاشتك حتى تمضي دقيقة دون أن تلمس الفأرة أو لوحة المفاتيح. ولا تُحتسب الشاشة المقفلة: لا يمكن الضغط على شيء وهي مقفلة.',
  'Browser the agent opens links in': 'المتصفح الذي يفتح فيه الوكيل الروابط',
  'Pick the one the Dorvane extension is installed in.': 'اختر المتصفح الذي فيه إضافة Dorvane.',
  'Your email': 'بريدك',
  'What “open my email” opens, and what the agent uses to send mail.':
    'ما تفتحه عبارة «افتح بريدي»، وما يرسل به الوكيل البريد.',
  'Your calendar': 'تقويمك',
  'Your chat app': 'تطبيق محادثاتك',
  'You have not chosen one. Until you do, “My chat app” in a voice shortcut opens Slack.':
    'لم تختر واحدًا بعد. وحتى تختار، يفتح «تطبيق محادثاتي» في الاختصارات الصوتية Slack.',
  'Windows default': 'الافتراضي في Windows',
  'Ask before anything that sends, pays or deletes': 'استأذن قبل أي إرسال أو دفع أو حذف',
  'Ask before every action': 'استأذن قبل كل إجراء',
  'Only ask for payments and deletes': 'استأذن في الدفع والحذف فقط',
  'It works without interrupting you, and stops for what cannot be taken back: sending something to someone, paying, deleting, replacing a file that you did not speak of, or running a command that you could not undo.':
    'يعمل دون أن يقاطعك، ويتوقف عند ما لا رجعة فيه: إرسال شيء إلى أحد، أو الدفع، أو الحذف، أو استبدال ملف لم تتحدث عنه، أو تشغيل أمر لا يمكنك التراجع عنه.',
  'It stops before every action that changes anything, including opening an app or typing into one. Slow on purpose.':
    'يتوقف قبل كل إجراء يغيّر شيئًا، حتى فتح تطبيق أو الكتابة فيه. بطيء عن قصد.',
  'It sends, posts and saves without stopping. It still asks before paying for anything or deleting anything.':
    'يرسل وينشر ويحفظ دون توقف، ويظل يستأذنك قبل أي دفع أو حذف.',
  "A desktop of the agent's own is not on {os} yet; it works on the one in front of you.":
    'سطح المكتب الخاص بالوكيل غير متاح على {os} بعد؛ فهو يعمل على السطح الذي أمامك.',
  'Choosing the browser links open in is not on {os} yet; links open in your default browser.':
    'اختيار المتصفح الذي تُفتح فيه الروابط غير متاح على {os} بعد؛ فتُفتح في متصفحك الافتراضي.',
  'Waking a job when another app shows a notification is not on {os} yet.':
    'استئناف مهمة حين يعرض تطبيق آخر إشعارًا غير متاح على {os} بعد.',
  'NAMING SONGS': 'التعرّف على الأغاني',
  'Where a song plays': 'أين تُشغَّل الأغنية',
  'Which service': 'أي خدمة',
  'this system': 'هذا النظام',
  'To put on a song, Dorvane opens the web player in your browser and clicks the result. Playing in the desktop app is not on {os} yet.':
    'لتشغيل أغنية يفتح Dorvane مشغّل الويب في متصفحك وينقر على النتيجة. التشغيل في تطبيق سطح المكتب غير متاح على {os} بعد.',
  'Where Dorvane puts on a song that it has named. In the desktop app it opens the track and presses play itself — the same way you would, with the pointer if the button will not respond any other way. In the browser it opens the web player and clicks the result. It always checks Windows afterwards to see what is actually coming out of the speakers, and tells you if something else is.':
    'اختر أين يشغّل Dorvane الأغنية بعد التعرّف عليها. في تطبيق سطح المكتب يفتح الأغنية ويضغط زر التشغيل بنفسه كما تفعل أنت، وبالمؤشر إن لم يستجب الزر بغيره. وفي المتصفح يفتح مشغّل الويب وينقر على النتيجة. وبعدها يسأل Windows دائمًا عمّا يخرج من السماعات فعلًا، ويخبرك إن كان شيئًا آخر.',
  'YouTube has no desktop app to drive, so this one opens in your browser whatever is chosen above.':
    'ليس لـ YouTube تطبيق سطح مكتب يمكن تشغيله، فيُفتح في متصفحك أيًا كان الاختيار أعلاه.',
  'Play it after naming it': 'تشغيل الأغنية بعد التعرّف عليها',
  'After "This is…", put the song on and pause the video it was playing under. Say "don\'t play it" to skip once.':
    'بعد أن يذكر اسم الأغنية يشغّلها، ويوقف مؤقتًا الفيديو الذي كانت فيه. قل «بدون تشغيل» لتخطي ذلك مرة واحدة.',
  'After "This is…", put the song on. Say "don\'t play it" to skip once.':
    'بعد أن يذكر اسم الأغنية يشغّلها. قل «بدون تشغيل» لتخطي ذلك مرة واحدة.',
  'Look songs up in your browser': 'البحث عن الأغاني في متصفحك',
  "A fingerprint of the sound goes to Shazam. When that gives nothing, Shazam's web site is asked, and the song's words are searched, in a background browser tab that closes itself. That site listens through the microphone, so the song has to be audible.":
    'تُرسل بصمة الصوت إلى Shazam. وإن لم تُجدِ يُسأل موقع Shazam ويُبحث عن كلمات الأغنية في تبويب خلفي بالمتصفح يُغلق من تلقاء نفسه. يستمع الموقع عبر الميكروفون، فلا بد أن تكون الأغنية مسموعة.',
  'Your own music': 'موسيقاك',
  'Dorvane listens to the songs in a folder of yours once, on this computer. Then it can name them without asking anybody. Those with little accompaniment it knows even when you hum them.':
    'يستمع Dorvane مرة واحدة إلى الأغاني في مجلد لديك، على هذا الكمبيوتر. وبعدها يتعرّف عليها دون أن يسأل أحدًا. وما قلّت فيه الآلات المصاحبة يعرفه حتى إن دندنته.',
  'Songs known from {folder}: {n}': 'الأغاني المعروفة من {folder}: {n}',
  'Listening: {done} of {total}': 'يستمع الآن: {done} من {total}',
  'Another folder': 'مجلد آخر',
  'Choose a folder': 'اختيار مجلد',
  'Look for new songs': 'البحث عن أغانٍ جديدة',
  'Stop using it': 'إيقاف استخدامه',
} satisfies ArabicRows;
