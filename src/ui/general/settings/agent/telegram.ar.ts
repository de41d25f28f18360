// The settings for Telegram, in Arabic.
export default {
  'Do tasks I send on Telegram': 'نفّذ المهام التي أرسلها على Telegram',
  'Message your Dorvane bot on Telegram from your phone — text, a voice note, a photo or a file — and your computer does the task and reports back in the chat. Your computer has to be on.':
    'راسل بوت Dorvane الخاص بك على Telegram من هاتفك، نصًا أو رسالة صوتية أو صورة أو ملفًا، فينفذ جهازك المهمة ويخبرك بالنتيجة في المحادثة. يجب أن يكون جهازك قيد التشغيل.',
  'Linked to {account}. Tasks you send there run on this computer.':
    'مرتبط بـ {account}. المهام التي ترسلها هناك تُنفذ على هذا الكمبيوتر.',
  'Linked. Tasks you send there run on this computer.':
    'مرتبط. المهام التي ترسلها هناك تُنفذ على هذا الكمبيوتر.',
  'Linked, but switched off. Messages wait until you ask the agent to check Telegram.':
    'مرتبط، لكنه متوقف. تنتظر الرسائل حتى تطلب من الوكيل أن يراجع Telegram.',
  'Not linked. Connect Telegram on the Integrations page first.':
    'غير مرتبط. اربط Telegram أولًا من صفحة «التكاملات».',
  "Let my workspace's agents run on this computer": 'اسمح لوكلاء مساحة عملي بالعمل على هذا الكمبيوتر',
  'When someone in your company gives a task to an agent assigned to this computer, it runs here, on the bar, where you can watch and stop it. Off: only your own tasks run here.':
    'عندما يسند شخص في شركتك مهمة إلى وكيل مخصص لهذا الكمبيوتر، تُنفذ هنا على الشريط حيث يمكنك متابعتها وإيقافها. عند الإيقاف: تُنفذ هنا مهامك أنت فقط.',
  'Answer me while this computer is off': 'أجبني وهذا الكمبيوتر مغلق',
  "Ask the bot about your memory, notes and recent chats, or to remind you at a time, even when this computer is off. Jobs that need the computer wait and run by themselves when it's back on, or at the time you ask.":
    'اسأل البوت عن ذاكرتك وملاحظاتك ومحادثاتك الأخيرة، أو اطلب منه أن يذكّرك في وقت معين، حتى وهذا الكمبيوتر مغلق. المهام التي تحتاج إلى الكمبيوتر تنتظر وتبدأ وحدها عندما يعود للعمل، أو في الوقت الذي تطلبه.',
  "To do this, an encrypted copy of your confirmed memory (never anything marked sensitive), your notes and recent Ask chats is kept on Dorvane's server. Switching this off deletes it.":
    'لهذا تُحفظ على خادم Dorvane نسخة مشفرة من ذاكرتك المؤكدة (دون أي شيء عليه علامة «حساس») وملاحظاتك ومحادثات «اسأل» الأخيرة. إيقاف هذا الخيار يحذفها.',
  'Voice notes in Telegram': 'رسائل صوتية في Telegram',
  "The bot answers with a voice note as well as the text, in the agent's voice and the reply's language. Until you change it, this follows whether the agent replies with sound.":
    'يجيب البوت برسالة صوتية مع النص، بصوت الوكيل وبلغة الرد. وما لم تغيّر هذا الخيار فهو يتبع إعداد ردّ الوكيل بالصوت.',
  'Tell me on Telegram': 'أخبرني على Telegram',
  'When a task you started on this computer finishes, needs your OK, asks you something or fails. Approve or deny from the chat and it happens here. Tasks you send from Telegram always report back there.':
    'عندما تنتهي مهمة بدأتها على هذا الكمبيوتر، أو تحتاج موافقتك، أو تسألك شيئًا، أو تفشل. وافق أو ارفض من المحادثة فيحدث ذلك هنا. المهام التي ترسلها من Telegram تخبرك بنتيجتها هناك دائمًا.',
  Always: 'دائمًا',
  "Only when I'm away from the computer": 'في غيابي عن الكمبيوتر فقط',
  Never: 'أبدًا',
  'Away means the screen is locked, or nothing touched for':
    'الغياب يعني أن الشاشة مقفلة، أو أن الجهاز لم يلمسه أحد منذ',
  '{n} minutes': '{n} د',
};
