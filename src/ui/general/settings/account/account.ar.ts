// Arabic for the account settings.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'Everything that Dorvane holds about you, in one .zip file in Downloads. Passwords and payment cards are left out.':
    'كل ما يحتفظ به Dorvane عنك، في ملف ZIP واحد في التنزيلات، ما عدا كلمات المرور وبطاقات الدفع.',
  'Everything on this computer and everything our server holds about you, in one .zip file in Downloads. Passwords and payment cards are left out.':
    'كل ما على هذا الكمبيوتر وكل ما يحفظه خادمنا عنك، في ملف ZIP واحد في التنزيلات، ما عدا كلمات المرور وبطاقات الدفع.',
  'Exported everything into one file in Downloads — {n} files.':
    'صُدّر كل شيء في ملف واحد في التنزيلات. عدد الملفات فيه: {n}.',
  'Exported everything into one file in Downloads — {n} files, {recordings} of them recordings.':
    'صُدّر كل شيء في ملف واحد في التنزيلات. عدد الملفات فيه: {n}، وعدد التسجيلات منها: {recordings}.',
  'Your older dictations and requests could not be read, and are not included.':
    'تعذّرت قراءة إملاءاتك وطلباتك الأقدم، فلم تُضمَّن.',
  'What the server holds was not included: {reason}': 'لم يُضمَّن ما يحفظه الخادم: {reason}',
  'the server did not answer.': 'لم يردّ الخادم.',
  'The export failed: {reason}': 'فشل التصدير: {reason}',
  'The recordings could not be deleted.': 'تعذّر حذف التسجيلات.',
  'The account could not be deleted.': 'تعذّر حذف الحساب.',
  'The workspace could not be loaded.': 'تعذّر تحميل مساحة العمل.',
  'Exporting…': 'جارٍ التصدير…',
  'Deleting…': 'جارٍ الحذف…',
  'Delete everything': 'حذف كل شيء',
  'Keep it': 'أبقِه',
  'Delete account': 'حذف الحساب',
  'Your account and everything kept under it. Files on this computer stay yours until you remove Dorvane. It cannot be undone.':
    'حسابك وكل ما حُفظ تحته. تبقى الملفات على هذا الكمبيوتر لك إلى أن تزيل Dorvane. لا يمكن التراجع عن ذلك.',
  'Your account and everything our server holds about you. Files on this computer stay yours until you remove Dorvane. It cannot be undone.':
    'حسابك وكل ما يحفظه خادمنا عنك. تبقى الملفات على هذا الكمبيوتر لك إلى أن تزيل Dorvane. لا يمكن التراجع عن ذلك.',
  'Not signed in': 'لم تسجّل الدخول',
  'Export my data': 'تصدير بياناتي',
  'Delete my account': 'حذف حسابي',
  'While you use Dorvane': 'أثناء استخدامك Dorvane',
  'Only when you use it': 'عند استخدامه فقط',
  'Only if you turn it on': 'إن فعّلته فقط',
  'Never leaves this computer': 'لا يغادر هذا الكمبيوتر أبدًا',
  "We don't listen all the time.": 'لا نستمع طوال الوقت.',
  'The microphone is on only while you dictate, talk to the agent, use live voice, record a meeting, show how a job is done, or ask which song is playing. Your history, notes, meetings and memory are kept on this computer. Below is what leaves it.':
    'لا يعمل الميكروفون إلا حين تُملي، أو تكلّم الوكيل، أو تستخدم الصوت المباشر، أو تسجّل اجتماعًا، أو تشرح عملًا وأنت تؤديه، أو تسأل عن أغنية تُشغَّل. يُحفظ سجلك وملاحظاتك واجتماعاتك وذاكرتك على هذا الكمبيوتر. وفي ما يلي ما يغادره.',
  'The microphone waits for “Hey Dorvane”.': 'الميكروفون ينتظر عبارة «Hey Dorvane».',
  'For that it stays open, and the listening is done on this computer. You can turn it off in Settings, under Keyboard shortcuts. Your history, notes, meetings and memory are kept on this computer. Below is what leaves it.':
    'لذلك يبقى مفتوحًا، ويجري الاستماع على هذا الكمبيوتر. يمكنك إيقاف ذلك من الإعدادات، ضمن «اختصارات لوحة المفاتيح». يُحفظ سجلك وملاحظاتك واجتماعاتك وذاكرتك على هذا الكمبيوتر. وفي ما يلي ما يغادره.',
  '“To a program here” means that it stays on this computer, unless that program sends it on.':
    '«إلى برنامج هنا» تعني أنه يبقى على هذا الكمبيوتر، ما لم يرسله ذلك البرنامج إلى غيره.',
  'To a program here': 'إلى برنامج هنا',
  'Share anonymous improvement data': 'مشاركة بيانات تحسين مجهولة الهوية',
  'Helps us find and fix what goes wrong: categories and counts only, sent separately from your account and never linked to it. Never your words, files or pages. Turning it off stops it and deletes anything waiting to be sent.':
    'تساعدنا على اكتشاف الأخطاء وإصلاحها: فئات وأعداد فقط، تُرسل منفصلة عن حسابك ولا تُربط به أبدًا، وليس فيها كلماتك أو ملفاتك أو صفحاتك. وإيقافها يوقف الإرسال ويحذف ما ينتظره.',
  'Categories and counts only, never your words, files or pages. Nobody gets them unless an online service is set up.':
    'فئات وأعداد فقط، وليس فيها كلماتك أو ملفاتك أو صفحاتك. ولا يتلقاها أحد ما لم تُضبط خدمة على الإنترنت.',
  'Keep my voice on this computer': 'إبقاء صوتي على هذا الكمبيوتر',
  'Dictation is turned into text on this computer only, even when you are online. It is a little less accurate, and the offline version downloads once. Meetings, videos, cleaning up the text and the agent still use the cloud while you are online.':
    'يُحوَّل الإملاء إلى نص على هذا الكمبيوتر فقط، حتى مع وجود اتصال. دقته أقل قليلًا، وتُنزَّل النسخة المحلية مرة واحدة. وتظل الاجتماعات ومقاطع الفيديو وتنقيح النص والوكيل تستخدم السحابة ما دام الاتصال موجودًا.',
  'Dictation is turned into text on this computer only, even when you are online. It is a little less accurate, and the offline version downloads once. Meetings and videos still go to your speech provider, if there is one, and what is cleaned up to your language model.':
    'يُحوَّل الإملاء إلى نص على هذا الكمبيوتر فقط، حتى مع وجود اتصال. دقته أقل قليلًا، وتُنزَّل النسخة المحلية مرة واحدة. وتظل الاجتماعات ومقاطع الفيديو تذهب إلى مزوّد الكلام، إن وُجد، وما يُنقَّح إلى نموذجك اللغوي.',
  'Help improve recognition': 'المساعدة في تحسين التعرّف',
  'Off unless you turn it on. When you correct a dictation by hand, its recording and your correction are sent without your name or account, with emails, numbers and links removed. Turn it off any time: what was sent in the last 30 days is deleted, and nothing more is sent.':
    'متوقف ما لم تفعّله. حين تصحح إملاءً بيدك يُرسل تسجيله وتصحيحك دون اسمك أو حسابك، بعد حذف عناوين البريد والأرقام والروابط. أوقفه متى شئت: يُحذف ما أُرسل في آخر 30 يومًا، ولا يُرسل شيء بعده.',
  'Export everything': 'تصدير كل شيء',
  'Delete stored recordings': 'حذف التسجيلات المخزّنة',
  'Recordings our server still holds from earlier versions, and dataset recordings still linked to you.':
    'التسجيلات التي ما زال خادمنا يحفظها من إصدارات سابقة، وتسجيلات مجموعة البيانات التي ما زالت مرتبطة بك.',
  'Delete recordings': 'حذف التسجيلات',
  'How we protect your data': 'كيف نحمي بياناتك',
  'Stays here': 'يبقى هنا',
  'Not sent': 'لا يُرسل',
  'Sent when used': 'يُرسل عند الاستخدام',
  'That did not work. Try again.': 'لم ينجح ذلك. حاول مرة أخرى.',
  owner: 'المالك',
  joined: 'انضم',
  invited: 'مدعو',
  'Until {date}': 'حتى {date}',
  Invite: 'دعوة',
  'Your voice, to be turned into text': 'صوتك، لتحويله إلى نص',
  'Recordings of dictations and spoken requests go to the speech provider, with words that help to spell them, unless you keep your voice on this computer.':
    'تذهب تسجيلات الإملاء والطلبات المنطوقة إلى مزوّد الكلام، ومعها كلمات تساعد على كتابتها صحيحة، ما لم تُبقِ صوتك على هذا الكمبيوتر.',
  'Meetings and videos, to be written down': 'الاجتماعات ومقاطع الفيديو، لكتابة ما يقال فيها',
  'Their sound goes to the speech provider, even if you keep your voice on this computer. So do voice notes from Telegram, and what is heard during “Learn my job”.':
    'يذهب صوتها إلى مزوّد الكلام، حتى إن أبقيت صوتك على هذا الكمبيوتر. وكذلك الرسائل الصوتية من Telegram، وما يُسمع أثناء «تعلّم عملي».',
  'Dictated text, to be cleaned up or carried out': 'النص المُملى، لتنقيحه أو لتنفيذ ما فيه من أوامر',
  'What is cleaned up goes to the language model, with what helps to spell it. So does what sounds like a command, with the names of the program and of the window in front.':
    'يذهب ما يُنقَّح إلى النموذج اللغوي، ومعه ما يساعد على كتابته صحيحًا. ويذهب إليه كذلك ما يبدو أمرًا، ومعه اسم البرنامج واسم النافذة التي أمامك.',
  'Text that you select to have it changed': 'النص الذي تحدده لتغييره',
  "It goes to the language model, with what you say about it. With a request for code go the names of your project's files.":
    'يذهب إلى النموذج اللغوي مع ما تقوله عنه. ومع طلب كتابة الشيفرة تذهب أسماء ملفات مشروعك.',
  'The words in your dictionary': 'الكلمات التي في قاموسك',
  'The language model is asked whether they are names, and how they are spelled.':
    'يُسأل النموذج اللغوي هل هي أسماء، وكيف تُكتب.',
  'Your day in numbers': 'يومك بالأرقام',
  'For the card on Home, the language model gets how much you dictated and had done the day before, and in which programs.':
    'لإعداد البطاقة التي في الصفحة الرئيسية، يعرف النموذج اللغوي كم أمليت وكم أُنجز لك في اليوم السابق، وفي أي برامج.',
  'Coding jobs': 'مهام البرمجة',
  'A coding agent on this computer sends what it is handed, and what it reads of your project, to its own model.':
    'وكيل البرمجة الذي على هذا الكمبيوتر يرسل إلى نموذجه ما يُكلَّف به وما يقرؤه من مشروعك.',
  'What you ask the agent, or on the Ask page': 'ما تطلبه من الوكيل أو تسأل عنه في صفحة «اسأل»',
  'Your request goes to the language model, with what is read for it (pages, files, screenshots, notes, memories), your earlier requests, and examples of how you write.':
    'يذهب طلبك إلى النموذج اللغوي، مع ما يُقرأ لأجله (من صفحات وملفات ولقطات شاشة وملاحظات وذكريات)، وطلباتك السابقة، وأمثلة من كتابتك.',
  'Meetings, to be summed up': 'الاجتماعات، لتلخيصها',
  'What was said goes to the language model, with your notes on it.':
    'يذهب ما قيل إلى النموذج اللغوي، مع ملاحظاتك عليه.',
  'What the agent looks up': 'ما يبحث عنه الوكيل',
  'Its questions go to Google or DuckDuckGo. It may also look up there how a task of yours is done, before it starts. The sounds and music that it looks for go to Openverse.':
    'تذهب أسئلته إلى Google أو DuckDuckGo. وقد يبحث هناك أيضًا عن كيفية إنجاز مهمتك قبل أن يبدأ. وما يبحث عنه من أصوات وموسيقى يذهب إلى Openverse.',
  'A job that you show it': 'عمل تريه إياه',
  'After “Learn my job”, the items that you leave ticked go to the language model, screenshots among them.':
    'بعد «تعلّم عملي» تذهب العناصر التي تترك علامتها إلى النموذج اللغوي، ومنها لقطات الشاشة.',
  'Skills that you add': 'المهارات التي تضيفها',
  'They are sent for review, to be added for everyone. Where no online service is set up, they stay on this computer.':
    'تُرسل للمراجعة لتُضاف للجميع. وإن لم تُضبط خدمة على الإنترنت فتبقى على هذا الكمبيوتر.',
  'Usage counts and errors': 'أعداد الاستخدام والأخطاء',
  'Which features ran and how they ended. Where no online service is set up, they stay on this computer.':
    'أي الميزات عملت وكيف انتهت. وإن لم تُضبط خدمة على الإنترنت فتبقى على هذا الكمبيوتر.',
  'Anonymous improvement data': 'بيانات تحسين مجهولة الهوية',
  'Counts and timings without your words. Where no online service is set up, they stay on this computer.':
    'أعداد وأزمنة دون كلماتك. وإن لم تُضبط خدمة على الإنترنت فتبقى على هذا الكمبيوتر.',
  'Recordings and corrections for the speech dataset': 'تسجيلات وتصحيحات لمجموعة بيانات الكلام',
  'Samples of your voice with the text you corrected, to improve recognition.':
    'عينات من صوتك مع النص الذي صححته، لتحسين التعرّف.',
  'Requests to services you connected': 'الطلبات إلى الخدمات التي ربطتها',
  'What the agent reads from or writes to each of them.': 'ما يقرؤه الوكيل من كل منها أو يكتبه إليها.',
  'Requests to tool servers you added': 'الطلبات إلى خوادم الأدوات التي أضفتها',
  'What the agent passes to their tools.': 'ما يمرّره الوكيل إلى أدواتها.',
  'Telegram messages': 'رسائل Telegram',
  'What outside assistants look up': 'ما يبحث عنه المساعدون الخارجيون',
  'An assistant that you gave access, such as Claude, gets the pieces of your dictations, notes and memory that it searches for, and passes them to its own model.':
    'المساعد الذي منحته الوصول، مثل Claude، يحصل على ما يبحث عنه من مقاطع إملاءاتك وملاحظاتك وذاكرتك، ويمرّرها إلى نموذجه.',
  'What your bot may know while this computer is off': 'ما يمكن لبوتك معرفته وهذا الكمبيوتر مغلق',
  'A copy of your confirmed memory, but nothing sensitive, of your notes and of your recent Ask chats stays on your Dorvane server until you switch this off.':
    'تبقى على خادم Dorvane الخاص بك نسخة من ذاكرتك المؤكدة، دون أي شيء حساس، ومن ملاحظاتك ومحادثات «اسأل» الأخيرة، إلى أن توقف هذا.',
  'What you send the agent from Telegram, and its replies.': 'ما ترسله إلى الوكيل من Telegram، وردوده.',
  'Songs that were named': 'الأغاني التي تم التعرف عليها',
  'Dorvane remembers them, with the words it heard, to know a song again.':
    'يتذكرها Dorvane، مع الكلمات التي سمعها، ليتعرف على الأغنية مرة أخرى.',
  'Delete the list': 'حذف القائمة',
  'Delete the list of songs? This cannot be undone.': 'هل تريد حذف قائمة الأغاني؟ لا يمكن التراجع عن هذا.',
  'Song look-ups': 'البحث عن الأغاني',
  'Searches for free books': 'البحث عن الكتب المجانية',
  'When you search for a free book in Read aloud, the words of your search go to an index of Project Gutenberg. The book that you choose comes from there.':
    'عندما تبحث عن كتاب مجاني في «القراءة بصوت عالٍ»، تذهب كلمات بحثك إلى فهرس لمشروع Gutenberg، ومنه يأتي الكتاب الذي تختاره.',
  'When you ask what is playing, a fingerprint of the sound goes to Shazam, or Shazam listens on its web site. A few words of the song may be searched on the web.':
    'حين تسأل عمّا يُشغَّل تُرسل بصمة الصوت إلى Shazam، أو يستمع Shazam على موقعه. وقد يُبحث في الويب عن بضع كلمات من الأغنية.',
  'Listening for “Hey Dorvane”': 'الاستماع لعبارة «Hey Dorvane»',
  'The listening is done on this computer. A few seconds that sound like those words are then turned into text as a dictation is, to make sure.':
    'يجري الاستماع على هذا الكمبيوتر. ثم تُحوَّل الثواني القليلة التي تشبه هذه العبارة إلى نص، كما يُحوَّل الإملاء، للتأكد منها.',
  'Passwords and cards in your wallet': 'كلمات المرور والبطاقات في محفظتك',
  'They stay encrypted on this computer. No model sees them.':
    'تبقى مشفّرة على هذا الكمبيوتر. لا يراها أي نموذج.',
  'Your local account was deleted. Your history and settings are still on this computer.':
    'حُذف حسابك المحلي. ما زال سجلك وإعداداتك على هذا الكمبيوتر.',
  'Deleted {n} recordings.': 'عدد التسجيلات المحذوفة: {n}.',
  'Deleted 1 recording.': 'حُذف تسجيل واحد.',
} satisfies ArabicRows;
