// Arabic for the Ask and Study pages, and for what the main process says there.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'What do you want to know?': 'ماذا تريد أن تعرف؟',
  "Answers come from your meetings, notes, what you've said and the apps you connected. To have work done, give it to the agent on the Agent page.":
    'تأتي الإجابات من اجتماعاتك وملاحظاتك وما قلته والتطبيقات التي ربطتها. ولإنجاز عملٍ ما، أعطه للوكيل في صفحة الوكيل.',
  'The latest {n} chats are kept.': 'تُحفظ أحدث {n} محادثة.',
  'Ask anything…': 'اسأل عن أي شيء…',
  'Ask a follow-up…': 'اسأل سؤالًا آخر…',
  'What are you learning?': 'ماذا تتعلّم؟',
  'Your teacher adapts to what you know and keeps this study chat so you can continue later.':
    'يراعي معلّمك ما تعرفه ويحتفظ بهذه المحادثة لتكمل لاحقًا.',
  'Your teacher adapts to what you know. This study chat is not kept.':
    'يراعي معلّمك ما تعرفه. لا تُحفظ هذه المحادثة.',
  'What would you like to learn?': 'ماذا تودّ أن تتعلّم؟',
  'Answer or ask your teacher…': 'أجب أو اسأل معلّمك…',

  'What do you know about me?': 'ماذا تعرف عني؟',
  'What do you know about me — my work, my projects and what I prefer?':
    'ماذا تعرف عني: عملي ومشاريعي وتفضيلاتي؟',
  'What did I dictate today?': 'ماذا أمليت اليوم؟',
  'What did I dictate today, and into which apps?': 'ماذا أمليت اليوم، وفي أي تطبيقات؟',
  'What did Dorvane do for me?': 'ماذا أنجز لي Dorvane؟',
  'What did Dorvane do for me this week, and what did it make?':
    'ماذا أنجز لي Dorvane هذا الأسبوع، وماذا أنشأ؟',
  'Catch me up on this week': 'أطلعني على هذا الأسبوع',
  'Catch me up on this week: my meetings, what was decided, important emails, and anything I need to do.':
    'أطلعني على هذا الأسبوع: اجتماعاتي وما تقرّر والرسائل المهمة وكل ما عليّ فعله.',
  "What did I tell people I'd do today?": 'ماذا قلت للناس إنني سأفعله اليوم؟',
  'My todos this week': 'مهامي هذا الأسبوع',
  'List everything I took on in my meetings this week, who I promised it to, and when it is due.':
    'اذكر كل ما التزمت به في اجتماعات هذا الأسبوع، ولمن وعدت به، وموعد تسليمه.',
  'What was decided this week?': 'ماذا تقرّر هذا الأسبوع؟',
  'What was decided in my meetings this week?': 'ماذا تقرّر في اجتماعاتي هذا الأسبوع؟',
  'Prepare me for a call': 'جهّزني لمكالمة',
  'Prepare me for my next call with {person}: what we last talked about, what I promised, and what is still open.':
    'جهّزني لمكالمتي القادمة مع {person}: آخر ما تحدثنا عنه، وما وعدت به، وما بقي مفتوحًا.',
  'What did someone say about…': 'ماذا قال شخص ما عن…',
  'What did {person} say about {topic}?': 'ماذا قال {person} عن {topic}؟',
  "How has someone's view changed?": 'كيف تغيّر رأي شخص ما؟',
  "What is {person}'s opinion on {topic}, and how has it changed over time?":
    'ما رأي {person} في {topic}، وكيف تغيّر مع الوقت؟',
  'List recent todos': 'اذكر المهام الأخيرة',
  'List the todos from this meeting: what, who owns it, and by when if that was said.':
    'اذكر مهام هذا الاجتماع: المهمة وصاحبها وموعدها إن ذُكر.',
  'Write follow-up email': 'اكتب رسالة متابعة',
  'Write the follow-up email I should send after this meeting, to the people in it: what we decided, who is doing what, and what is still open. Plain and short.':
    'اكتب رسالة المتابعة التي عليّ إرسالها بعد هذا الاجتماع إلى المشاركين فيه: ما قرّرناه، ومن سيفعل ماذا، وما بقي مفتوحًا. بوضوح وإيجاز.',
  'What did I miss?': 'ماذا فاتني؟',
  'I missed this meeting. What happened, what was decided, and is there anything I need to do?':
    'فاتني هذا الاجتماع. ماذا حدث، وماذا تقرّر، وهل عليّ فعل شيء؟',
  'Summarise in Arabic': 'لخّص بالعربية',
  'Summarise in English': 'لخّص بالإنجليزية',
  'Summarise this meeting in English: what was discussed, what was decided, and who is doing what.':
    'لخّص هذا الاجتماع بالإنجليزية: ما نوقش، وما تقرّر، ومن سيفعل ماذا.',
  'Teach me something new': 'علّمني شيئًا جديدًا',
  'Teach me {topic} from where I am now, one step at a time': 'علّمني {topic} من مستواي الحالي، خطوة بخطوة',
  'Quiz me': 'اختبرني',
  'Quiz me on {topic}, one question at a time, and tell me what I got wrong':
    'اختبرني في {topic}، سؤالًا بعد سؤال، وأخبرني بما أخطأت فيه',
  'Make me a study plan': 'ضع لي خطة دراسة',
  'Make me a 2-week study plan for {topic} that fits my days':
    'ضع لي خطة دراسة لمدة أسبوعين في {topic} تناسب أيامي',
  topic: 'موضوع',
  blank: 'فراغ',
  'You fill in the blanks': 'تملأ أنت الفراغات',
  'Fill in the {name} first.': 'املأ أولًا: {name}.',

  "Listening… press the microphone when you're done": 'أستمع… اضغط الميكروفون عندما تنتهي',
  'Writing down what you said…': 'أكتب ما قلته…',
  "Couldn't make out the recording.": 'تعذّر فهم التسجيل.',
  "The microphone isn't available.": 'الميكروفون غير متاح.',
  'Stop listening': 'إيقاف الاستماع',
  'Say your question': 'قل سؤالك',
  'Enter to send · Shift+Enter for a new line': 'Enter للإرسال · Shift+Enter لسطر جديد',

  Chats: 'المحادثات',
  'Show chats': 'عرض المحادثات',
  'Chat history': 'سجل المحادثات',
  'New chat': 'محادثة جديدة',
  'Search your chats': 'ابحث في محادثاتك',
  'No chats match that.': 'لا توجد محادثات مطابقة.',
  'Your chats will be kept here.': 'ستُحفظ محادثاتك هنا.',
  'Delete this chat': 'حذف هذه المحادثة',
  'Delete this chat?': 'حذف هذه المحادثة؟',
  'Clear this chat': 'مسح هذه المحادثة',
  'Previous 7 days': 'آخر 7 أيام',
  'Previous 30 days': 'آخر 30 يومًا',
  Older: 'أقدم',
  'Agent page': 'صفحة الوكيل',
  'Give the agent a task on the Agent page': 'أعطِ الوكيل مهمة في صفحة الوكيل',
  'Share this chat with your team or by email': 'شارك هذه المحادثة مع فريقك أو بالبريد',
  'Continue anywhere': 'أكمل من أي مكان',
  'Keep talking from your phone, the web or Telegram': 'أكمل الحديث من هاتفك أو الويب أو Telegram',
  'This chat could not be shared. Try again in a moment.': 'تعذّرت مشاركة هذه المحادثة. حاول بعد قليل.',
  'No study streak': 'لا سلسلة مذاكرة',
  'No streak': 'لا سلسلة',
  '{n}-day study streak': 'سلسلة مذاكرة من {n} يوم',
  'Jump to the latest': 'إلى الأحدث',

  meetings: 'الاجتماعات',
  notes: 'الملاحظات',
  memory: 'الذاكرة',
  "what you've said": 'ما قلته',
  "Dorvane's work": 'ما أنجزه Dorvane',
  files: 'الملفات',
  mail: 'البريد',
  calendar: 'التقويم',
  Drive: 'Drive',
  Notion: 'Notion',
  Slack: 'Slack',
  Gmail: 'Gmail',
  Calendar: 'التقويم',
  'Looking through your {sources}': 'أبحث في {sources}',
  "Searching your meetings, notes and what you've said": 'البحث في اجتماعاتك وملاحظاتك وما قلته',
  'Found 1 thing': 'عُثر على نتيجة واحدة',
  'Found {count} things': 'عُثر على {count} نتائج',
  'Nothing matching in your own records': 'لا شيء مطابق في سجلاتك',
  'Choosing which apps to look in': 'اختيار التطبيقات التي يُبحث فيها',
  'Reading your {app}': 'قراءة {app}',
  'Found {count} in {app}': 'عُثر على {count} في {app}',
  'Nothing in {app}': 'لا شيء في {app}',
  'Reading this meeting': 'قراءة هذا الاجتماع',
  'Reading your meetings and notes': 'قراءة اجتماعاتك وملاحظاتك',
  'Checking what Dorvane remembers about you': 'مراجعة ما يتذكره Dorvane عنك',
  'Looking again for “{words}”': 'البحث مجددًا عن «{words}»',
  'Reading one meeting further': 'قراءة اجتماع واحد بتوسّع',
  'Writing the answer': 'كتابة الإجابة',
  'Wrote the answer': 'كُتبت الإجابة',
  'Worked for {seconds}s · 1 step': 'عمل {seconds} ث · خطوة واحدة',
  'Worked for {seconds}s · {count} steps': 'عمل {seconds} ث · {count} خطوات',

  'Ask again': 'اسأل مجددًا',
  'Copy code': 'نسخ الشيفرة',
  'Show all sources': 'عرض كل المصادر',
  Source: 'المصدر',
  Note: 'ملاحظة',
  Memory: 'الذاكرة',
  'What you said': 'ما قلته',
  Reminder: 'تذكير',
  'File or page': 'ملف أو صفحة',
  Promise: 'وعد',
  'in {app}': 'في {app}',
  'Due {when}': 'موعده {when}',
  'Dorvane answered': 'أجاب Dorvane',
  'This is no longer on this computer.': 'لم يعد هذا على هذا الكمبيوتر.',
  'That could not be opened. It may have been moved or deleted.': 'تعذّر فتح ذلك. ربما نُقل أو حُذف.',
  'Open in your browser': 'افتح في متصفحك',
  'Open the file': 'افتح الملف',
  'Go to Notes': 'إلى الملاحظات',

  'Save as a note': 'حفظ كملاحظة',
  'Make tasks': 'تحويل إلى مهام',
  'Remind me': 'ذكّرني',
  'Email it': 'إرسال بالبريد',
  'Add to calendar': 'إضافة إلى التقويم',
  'Ask Dorvane to do it': 'اطلب من Dorvane تنفيذه',
  'Save to Google Docs': 'حفظ في مستندات Google',
  'When? For example: tomorrow at 9': 'متى؟ مثلًا: غدًا الساعة 9',
  'Set reminder': 'ضبط التذكير',
  'To whom? A name or an email address': 'إلى من؟ اسم أو عنوان بريد',
  'Write the email': 'كتابة الرسالة',
  "When? Leave empty to use the answer's own date": 'متى؟ اتركه فارغًا لاستخدام تاريخ الإجابة',
  'More actions': 'إجراءات أخرى',
  'Reminder set for {when}.': 'ضُبط التذكير في {when}.',
  'Open in Google Docs': 'افتح في مستندات Google',
  'Saved to Notes.': 'حُفظت في الملاحظات.',
  'Saved 1 task to Notes.': 'حُفظت مهمة واحدة في الملاحظات.',
  'Saved 1 task to Notes, with a reminder.': 'حُفظت مهمة واحدة في الملاحظات، مع تذكير.',
  'Saved {count} tasks to Notes.': 'حُفظت {count} مهام في الملاحظات.',
  'Saved {count} tasks to Notes, {reminders} with a reminder.':
    'حُفظت {count} مهام في الملاحظات، {reminders} منها مع تذكير.',
  'There was nothing in that answer to make into tasks.': 'لا شيء في تلك الإجابة يصلح أن يكون مهامًا.',
  'Reminder set.': 'ضُبط التذكير.',
  'When should I remind you? Say a time, like tomorrow at 9.': 'متى أذكّرك؟ اذكر وقتًا، مثل غدًا الساعة 9.',
  'Handed to Dorvane. It asks you before it sends, pays for or deletes anything.':
    'سُلّمت إلى Dorvane. يسألك قبل أن يرسل أي شيء أو يدفع ثمنه أو يحذفه.',
  'Ask something first, then say what to do with the answer.': 'اسأل أولًا، ثم قل ما الذي تفعله بالإجابة.',
  "That didn't work. The answer is still here — try again.": 'لم ينجح ذلك. الإجابة ما زالت هنا، حاول مجددًا.',

  "On it — I'm doing this now. The result will appear here when it's done.":
    'أعمل على ذلك الآن. ستظهر النتيجة هنا عند الانتهاء.',
  'Saved as a scheduled task.': 'حُفظت كمهمة مجدولة.',
  "I couldn't start on that. Your request is still here — try again in a moment.":
    'تعذّر البدء في ذلك. طلبك ما زال هنا، حاول بعد قليل.',
  'This stopped when Dorvane closed. Try again to pick it up.':
    'توقّف هذا عند إغلاق Dorvane. حاول مجددًا لإكماله.',
  "No new task was needed for this. Dorvane's bar shows how it went.":
    'لم يحتج هذا إلى مهمة جديدة. يعرض شريط Dorvane ما جرى.',
  'Dorvane is doing this': 'Dorvane يعمل على هذا',
  'Time so far': 'الوقت حتى الآن',
  'Working on it': 'العمل جارٍ',
  'Waiting for you on the agent card': 'بانتظارك في بطاقة الوكيل',
  'You can keep asking while this runs.': 'يمكنك متابعة الأسئلة أثناء ذلك.',
  'Stopping…': 'جارٍ الإيقاف…',
  'Done · took {value}s': 'تم · استغرق {value} ث',
  'Done · took {value} min': 'تم · استغرق {value} د',
  'Saved to Scheduled': 'حُفظت في المجدولة',
  'Open Scheduled': 'افتح المجدولة',
  "That didn't get done": 'لم يُنجز ذلك',

  'Stopped. Your question is back in the box.': 'أُوقف. عاد سؤالك إلى الخانة.',
  'Ask something first.': 'اسأل أولًا.',
  "Dorvane's server needs an update before it can answer. Your question is still here — try again a little later.":
    'يحتاج خادم Dorvane إلى تحديث قبل أن يجيب. سؤالك ما زال هنا، حاول لاحقًا.',
  "Dorvane couldn't get an answer just now. Your question is still here — ask it again in a moment.":
    'لم يتمكن Dorvane من الإجابة الآن. سؤالك ما زال هنا، اسأل مجددًا بعد قليل.',
  'Something went wrong looking through your meetings, notes and apps. Your question is still here.':
    'حدث خطأ أثناء البحث في اجتماعاتك وملاحظاتك وتطبيقاتك. سؤالك ما زال هنا.',
  'Privacy mode changed. Ask again in the current mode.': 'تغيّر وضع الخصوصية. اسأل مجددًا في الوضع الحالي.',
  'Something went wrong reading this meeting. Your question is still here.':
    'حدث خطأ أثناء قراءة هذا الاجتماع. سؤالك ما زال هنا.',

  'Saved to Google Docs as "{title}".': 'حُفظ في مستندات Google باسم «{title}».',
  'Added to "{title}" in Google Docs.': 'أُضيف إلى «{title}» في مستندات Google.',
  'Saved to Google Docs as "{title}", but reading it back did not show all of it. Open it to check.':
    'حُفظ في مستندات Google باسم «{title}»، لكن قراءته من جديد لم تُظهره كاملًا. افتحه وتحقّق منه.',
  "Google Docs isn't connected yet. Google's page is open in your browser: allow Dorvane there, then try again.":
    'مستندات Google غير مرتبطة بعد. صفحة Google مفتوحة في متصفحك: اسمح لـ Dorvane هناك، ثم حاول مرة أخرى.',
  "Google Docs isn't connected yet. Finish connecting on Google's page in your browser, then try again.":
    'مستندات Google غير مرتبطة بعد. أكمل الربط في صفحة Google في متصفحك، ثم حاول مرة أخرى.',
  "Google Docs isn't connected yet. Open Integrations and connect Google Docs, then try again.":
    'مستندات Google غير مرتبطة بعد. افتح «التكاملات» واربط مستندات Google، ثم حاول مرة أخرى.',
  'Sign in to Dorvane first, then connect Google Docs.':
    'سجّل الدخول إلى Dorvane أولًا، ثم اربط مستندات Google.',
  "There's nothing to save yet.": 'لا يوجد ما يُحفظ بعد.',
  '"{title}" is empty.': '«{title}» فارغ.',
  'No Google Doc called "{name}" that Dorvane can see. Google shows Dorvane only the docs it saved or opened. Paste the doc\'s link instead.':
    'لا يوجد مستند Google باسم «{name}» يستطيع Dorvane رؤيته. لا تُظهر Google لـ Dorvane إلا المستندات التي حفظها أو فتحها. الصق رابط المستند بدلًا من ذلك.',
  "Dorvane hasn't saved or opened any Google Docs yet. Paste a doc's link instead.":
    'لم يحفظ Dorvane أو يفتح أي مستند Google بعد. الصق رابط مستند بدلًا من ذلك.',
  "That Google Doc couldn't be opened. Check the link, and that your connected Google account can see it.":
    'تعذّر فتح مستند Google هذا. تحقّق من الرابط، ومن أن حساب Google المرتبط يستطيع رؤيته.',
  'a paragraph is too long': 'إحدى الفقرات أطول من اللازم',
  "Google Docs didn't take it. Google says:": 'لم تقبله مستندات Google، وتقول:',
  "Google Docs didn't take it. Try again in a moment.":
    'لم تقبل مستندات Google الطلب. حاول مرة أخرى بعد لحظة.',
  'Reading "{title}" aloud.': 'جارٍ قراءة «{title}» بصوت عالٍ.',
  '"{title}" is open in the reader. Press play to start.': '«{title}» مفتوح في القارئ. اضغط تشغيل للبدء.',
} satisfies ArabicRows;
