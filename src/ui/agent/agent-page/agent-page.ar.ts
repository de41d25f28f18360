// The agent page, in Arabic.
export default {
  'Your request waits, and goes on by itself once the language model answers.':
    'طلبك ينتظر، ويُستكمل من تلقاء نفسه حين يجيب النموذج اللغوي.',
  "I can't work now. Here is what I need.": 'لا أستطيع العمل الآن. هذا ما أحتاج إليه.',
  "Ask me something, and I'll answer.": 'اسألني عن شيء، وسأجيبك.',
  'Done for now. The rest comes at its time.': 'انتهيت الآن، والباقي في موعده.',
  Tasks: 'المهام',
  'Files for this task': 'ملفات هذه المهمة',
  'That could not be added. Drop the file instead.': 'تعذّرت إضافته. أفلت الملف هنا بدلًا من ذلك.',
  'New task': 'مهمة جديدة',
  'Search your tasks': 'ابحث في مهامك',
  'Your tasks and their results will be kept here.': 'ستُحفظ مهامك ونتائجها هنا.',
  'No task matches “{query}”.': 'لا مهمة تطابق «{query}».',
  'After “{task}”': 'بعد «{task}»',
  'Needs your OK': 'يحتاج إلى موافقتك',
  'Has a question for you': 'لديه سؤال لك',

  'Conversation with the agent': 'المحادثة مع الوكيل',
  Live: 'مباشر',
  'Live · listening': 'مباشر · يستمع',
  'Live voice: talk, and each thing you say is done at once — open apps and sites, search, type. Say “stop” to end it.':
    'الصوت المباشر: تكلّم، ويُنفَّذ كل ما تقوله فورًا — فتح التطبيقات والمواقع، والبحث، والكتابة. قل «توقف» لإنهائه.',
  'Cloud workers · Coming soon': 'وكلاء السحابة · قريبًا',
  'Agents that keep working in the cloud while your computer is off.':
    'وكلاء يواصلون العمل في السحابة وجهازك مغلق.',
  'What should I do?': 'ماذا أفعل لك؟',
  'What should I do in {folder}?': 'ماذا أفعل في {folder}؟',
  "Tell me a task. I'll work on your computer, tell you what I reach as I go, ask before anything another person would see, and hand you the files.":
    'كلّفني بمهمة. سأعمل على جهازك، وأخبرك بما أصل إليه أولًا بأول، وأستأذنك قبل أي شيء قد يراه غيرك، ثم أسلّمك الملفات.',
  "Tell me a task. I'll work on your computer, tell you what I reach as I go, ask before I pay for anything, and hand you the files.":
    'كلّفني بمهمة. سأعمل على جهازك، وأخبرك بما أصل إليه أولًا بأول، وأستأذنك قبل أن أدفع ثمن أي شيء، ثم أسلّمك الملفات.',
  "Ask me something. I'll only read and answer, and change nothing on your computer.":
    'اسألني عن شيء. سأقرأ وأجيب فقط، ولن أغيّر شيئًا على جهازك.',
  "I'll read this folder's index first, answer only from its files with the page they came from, and save what I make into it.":
    'سأقرأ فهرس هذا المجلد أولًا، وأجيب من ملفاته فقط مع ذكر الصفحة، وأحفظ فيه ما أنشئه.',

  'Your voice note': 'رسالتك الصوتية',
  'The plan': 'الخطة',
  'Reached so far': 'ما تم حتى الآن',
  'Files it made': 'الملفات التي أنشأها',
  'Show in folder': 'إظهار في المجلد',

  'Give the agent a task…': 'كلّف الوكيل بمهمة…',
  'A task for {folder}…': 'مهمة لمجلد {folder}…',
  'Answer the agent…': 'أجب الوكيل…',
  "Add something, or change what it's doing…": 'أضف شيئًا، أو غيّر ما يفعله…',
  'Attach files': 'إرفاق ملفات',
  'Work with these files': 'اعمل على هذه الملفات',
  'Got it, adding that.': 'فهمت، سأضيف ذلك.',
  'That did not work.': 'لم ينجح ذلك.',

  Approvals: 'الموافقات',
  'As in Settings': 'كما في الإعدادات',
  'Every step': 'كل خطوة',
  'Asks before every action that changes anything.': 'يستأذن قبل كل إجراء يغيّر أي شيء.',
  'Sends, payments & deletes': 'الإرسال والدفع والحذف',
  'Asks before sending, paying or deleting.': 'يستأذن قبل الإرسال أو الدفع أو الحذف.',
  'Only payments & deletes': 'الدفع والحذف فقط',
  'Sends, posts and saves without stopping. Asks before paying or deleting.':
    'يرسل وينشر ويحفظ دون توقف. يستأذن قبل الدفع أو الحذف.',
  'Approve all — run end to end': 'الموافقة على الكل — من البداية إلى النهاية',
  'Runs the whole task without stopping. Payments still ask you first, and Stop always stops it.':
    'ينفّذ المهمة كلها دون توقف. يبقى الدفع بحاجة إلى إذنك، وزر الإيقاف يوقفه دائمًا.',
};
