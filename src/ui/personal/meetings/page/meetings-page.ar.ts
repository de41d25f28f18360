// The Meetings page and its settings, in Arabic.
export default {
  People: 'الأشخاص',
  'Learned only when you confirm a roster. A guess never becomes something Dorvane claims to know.':
    'تُحفظ فقط حين تؤكد قائمة الحاضرين. لا يتحول التخمين أبدًا إلى شيء يدّعي Dorvane معرفته.',
  'Nobody.': 'لا أحد.',
  'No tool handles': 'لا معرّفات في الأدوات',
  Phrases: 'العبارات',
  "What your team's shorthand means. Learned when you answer a question on a Wrap, so the same thing is never asked twice.":
    'معاني اختصارات فريقك. تُحفظ حين تجيب عن سؤال في ملخص اجتماع، فلا يُسأل عن الشيء نفسه مرتين.',
  'Nothing learned.': 'لا شيء محفوظًا.',
  'Checking the browser helper…': 'جارٍ فحص مساعد المتصفح…',
  'The Dorvane helper in your browser is connected.': 'مساعد Dorvane في متصفحك متصل.',
  "The Dorvane helper isn't connected in your browser, so Dorvane can't tell when you join a call there or who is speaking.":
    'مساعد Dorvane في متصفحك غير متصل، لذا لا يعرف Dorvane متى تنضم إلى مكالمة فيه ولا من يتحدث.',
  'Checking Google Calendar…': 'جارٍ فحص تقويم Google…',
  'Google Calendar is connected.': 'تقويم Google متصل.',
  "Google Calendar isn't connected, so meetings can't be linked to their calendar events.":
    'تقويم Google غير متصل، لذا لا يمكن ربط الاجتماعات بأحداثها.',
  'Connect it in Integrations.': 'اربطه من «التكاملات».',
  'Google Meet and Google Calendar': 'Google Meet وتقويم Google',
  "Dorvane reads the Meet tab through its browser helper: whether you're in the call, and the names on Meet's captions. It never clicks, types or turns anything on in the call.":
    'يقرأ Dorvane تبويب Meet عبر مساعده في متصفحك: هل أنت في المكالمة، والأسماء على ترجمة Meet النصية. ولا ينقر ولا يكتب ولا يشغّل شيئًا في المكالمة أبدًا.',
  'Record when I join a Google Meet, and stop when I leave':
    'التسجيل عند انضمامي إلى Google Meet والتوقف عند مغادرتي',
  "Starts once you're in the call, not in the waiting room. The bar says it started on its own.":
    'يبدأ حين تدخل المكالمة، لا في غرفة الانتظار. ويذكر الشريط أنه بدأ من تلقاء نفسه.',
  'You agreed to tell the people in your calls on {date}.': 'وافقت على إخبار من في مكالماتك بتاريخ {date}.',
  "It can't work right now: the Dorvane helper in your browser isn't connected.":
    'لا يمكن أن يعمل الآن: مساعد Dorvane في متصفحك غير متصل.',
  'Link each meeting to its Google Calendar event': 'ربط كل اجتماع بحدثه في تقويم Google',
  "Adds the event's title, time and invitees to the meeting, read once from your calendar when it starts.":
    'يضيف عنوان الحدث ووقته والمدعوين إلى الاجتماع، ويقرؤها مرة واحدة من تقويمك عند بدئه.',
  'For who said what, turn on captions in Meet (the CC button). Dorvane reads the names on them; it never turns them on for you.':
    'لمعرفة من قال ماذا، شغّل الترجمة النصية في Meet (زر CC). يقرأ Dorvane الأسماء عليها، ولا يشغّلها نيابة عنك أبدًا.',
  'Before you turn this on': 'قبل أن تشغّل هذا',
  "I'll tell them. Turn it on": 'سأخبرهم. شغّله',
  "Dorvane will record every Google Meet you join in your browser, until you leave it. Recording people needs their agreement, and in some places the law requires it. You're responsible for telling everyone in the call. “Tell the room” below can post a line in the chat for you.":
    'سيسجل Dorvane كل مكالمة Google Meet تنضم إليها في متصفحك حتى تغادرها. تسجيل الناس يحتاج إلى موافقتهم، ويفرض القانون ذلك في بعض الأماكن. وعليك إخبار كل من في المكالمة. ويمكن لخيار «إخبار الحاضرين» أدناه أن ينشر سطرًا في الدردشة نيابة عنك.',
  'Ask me': 'اسألني',
  'Offers to take notes. Records nothing until you press yes.':
    'يعرض تدوين الملاحظات، ولا يسجل شيئًا حتى توافق.',
  'Start recording': 'بدء التسجيل',
  'Skips the offer. Every call is recorded without being asked.': 'يتخطى العرض، ويسجل كل مكالمة دون سؤال.',
  'Do nothing': 'عدم فعل شيء',
  'Never offers to take notes. Meet mode starts only when you ask for it.':
    'لا يعرض تدوين الملاحظات أبدًا. ولا يبدأ وضع الاجتماع إلا حين تطلبه.',
  'Deep — after the call': 'عميق — بعد المكالمة',
  'Takes a minute or two on a long meeting, in the background. Fixes names, terms and punctuation. Never changes what anybody said.':
    'يستغرق دقيقة أو دقيقتين في الخلفية للاجتماع الطويل. يصحح الأسماء والمصطلحات وعلامات الترقيم، ولا يغير أبدًا ما قاله أحد.',
  'The transcript exactly as the recogniser produced it. Faster, rougher.':
    'النص كما أنتجه التعرّف على الكلام تمامًا. أسرع وأقل دقة.',
  'Keep the original': 'إبقاء الأصل',
  'Translate to English': 'الترجمة إلى الإنجليزية',
  'Both, side by side': 'كلاهما جنبًا إلى جنب',
  'When a call is detected': 'عند اكتشاف مكالمة',
  'Nothing is ever recorded until one of these says so.': 'لا يُسجَّل أي شيء ما لم يسمح به أحد هذه الخيارات.',
  'Never offered for': 'لا يُعرض أبدًا في',
  'You said never for these. Press one to start being asked again.':
    'اخترت «أبدًا» لهذه. اضغط أحدها ليُعرض عليك من جديد.',
  'Meeting language': 'لغة الاجتماع',
  'Detect is right for most calls and for any meeting with two languages in it. Pinning one is more accurate when you know which it is.':
    'الاكتشاف مناسب لمعظم المكالمات ولأي اجتماع بلغتين. وتثبيت لغة أدق حين تعرفها.',
  Detect: 'اكتشاف',
  'Tidying the transcript': 'تنقيح النص',
  'Runs once when the call ends, over the whole transcript at once — which is what lets a name said clearly at minute forty fix the mangled one at minute two.':
    'يعمل مرة واحدة عند انتهاء المكالمة على النص كله دفعة واحدة — فيصحح اسمٌ نُطق بوضوح في الدقيقة الأربعين الاسمَ المشوّه في الدقيقة الثانية.',
  'Language in the Wrap': 'لغة ملخص الاجتماع',
  'A translation is a view, never a replacement — the meeting as it was held is always kept, and tasks and owners are always read out of the original, because names do not survive translation.':
    'الترجمة عرض لا بديل — يُحفظ الاجتماع دائمًا كما جرى، وتُقرأ المهام وأصحابها دائمًا من الأصل، لأن الأسماء لا تنجو من الترجمة.',
  'Tell the room': 'إخبار الحاضرين',
  'Posts one line in the chat of a Google Meet:': 'ينشر سطرًا واحدًا في دردشة Google Meet:',
  'Keep the audio': 'الاحتفاظ بالصوت',
  'Off by default. The transcript is what you need; the recording is the liability. What is not transcribed yet is kept, encrypted, until it is.':
    'متوقف افتراضيًا. ما تحتاج إليه هو النص؛ أما التسجيل فمسؤولية. ما لم يُدوَّن بعد يُحفظ مشفّرًا إلى أن يُدوَّن.',
  'Your name in meetings': 'اسمك في الاجتماعات',
  'So the roster never has to guess which one is you.': 'كي لا تضطر قائمة الحاضرين إلى تخمين أيهم أنت.',
  Nora: 'نورة',
  'Delete meetings after': 'حذف الاجتماعات بعد',
  'Applied when the app starts. 0 keeps them until you delete them.':
    'يُطبَّق عند بدء التطبيق. القيمة 0 تُبقيها حتى تحذفها.',
  Days: 'عدد الأيام',
  'Delete every meeting for good once it is older than this? Days: {days}. Meetings that go at the next start: {count}.':
    'هل تريد حذف كل اجتماع نهائيًا متى صار أقدم من هذا؟ عدد الأيام: {days}. الاجتماعات التي ستُحذف عند البدء القادم: {count}.',
  'Delete them': 'احذفها',
  "Recording laws differ by country and by US state, and some require everyone's consent. Check what applies where you are before you record a call.":
    'تختلف قوانين التسجيل بين الدول والولايات الأمريكية، ويشترط بعضها موافقة الجميع. تحقق مما يسري حيث أنت قبل أن تسجل مكالمة.',
  'Recording and privacy': 'التسجيل والخصوصية',
  'Dorvane listens to a call, works out who said what, and turns it into finished work and assigned work. Everything it has kept is here.':
    'يستمع Dorvane إلى المكالمة، ويحدد من قال ماذا، ويحوّلها إلى عمل منجز ومهام مسندة. وكل ما حفظه تجده هنا.',
  'That did not work. Nothing was changed.': 'لم ينجح ذلك. لم يتغير شيء.',
  '1 word so far': 'كلمة واحدة حتى الآن',
  '{count} words so far': 'الكلمات حتى الآن: {count}',
  'The live transcript opens beside the call. Type your own notes there as you go.':
    'يُفتح النص المباشر بجانب المكالمة. اكتب ملاحظاتك هناك أثناءها.',
  'The live transcript opens beside the call, on your screen only — Windows keeps that window out of screen shares and recordings. Type your own notes there as you go.':
    'يُفتح النص المباشر بجانب المكالمة، على شاشتك فقط — يُبقي Windows هذه النافذة خارج مشاركة الشاشة والتسجيلات. اكتب ملاحظاتك هناك أثناءها.',
  'Recording — {title}': 'جارٍ التسجيل — {title}',
  'Taking notes — {title}': 'جارٍ تدوين الملاحظات — {title}',
  'Show live transcript': 'إظهار النص المباشر',
  'Writing up the meeting': 'جارٍ كتابة ملخص الاجتماع',
  'Finishing up': 'جارٍ الإنهاء',
  'For a talk with no call to join — a walk, a lunch, a phone on speaker. Writes down everything said near your microphone, word for word, until you stop it. It shows up in Notes too.':
    'لحديث دون مكالمة تنضم إليها — نزهة أو غداء أو هاتف على مكبر الصوت. يدوّن كل ما يقال قرب الميكروفون كلمة بكلمة حتى توقفه. ويظهر في «الملاحظات» أيضًا.',
  'For a talk with no call to join — a walk, a lunch, a phone on speaker. Records everything said near your microphone until you stop it, and writes it down once a speech provider is set. It shows up in Notes too.':
    'لحديث دون مكالمة تنضم إليها — نزهة أو غداء أو هاتف على مكبر الصوت. يسجّل كل ما يقال قرب الميكروفون حتى توقفه، ويدوّنه بعد إعداد مزوّد للكلام. ويظهر في «الملاحظات» أيضًا.',
  '1 question open': 'سؤال واحد مفتوح',
  '{count} questions open': 'الأسئلة المفتوحة: {count}',
  Recent: 'الأخيرة',
  'No meetings.': 'لا اجتماعات.',
  'Start a call and Dorvane will offer to take notes — or use your shortcut and say “take notes”.':
    'ابدأ مكالمة وسيعرض عليك Dorvane تدوين الملاحظات — أو استخدم اختصارك وقل «دوّن ملاحظات الاجتماع».',
  'Start a call and Dorvane will record it — or use your shortcut and say “take notes”.':
    'ابدأ مكالمة وسيسجلها Dorvane — أو استخدم اختصارك وقل «دوّن ملاحظات الاجتماع».',
  'Start a call in the Zoom or Teams app and Dorvane will offer to take notes — or use your shortcut and say “take notes”.':
    'ابدأ مكالمة في تطبيق Zoom أو Teams وسيعرض عليك Dorvane تدوين الملاحظات — أو استخدم اختصارك وقل «دوّن ملاحظات الاجتماع».',
  'Start a call in the Zoom or Teams app and Dorvane will record it — or use your shortcut and say “take notes”.':
    'ابدأ مكالمة في تطبيق Zoom أو Teams وسيسجلها Dorvane — أو استخدم اختصارك وقل «دوّن ملاحظات الاجتماع».',
  'Press “New note”, or use your shortcut and say “take notes”.':
    'اضغط «ملاحظة جديدة»، أو استخدم اختصارك وقل «دوّن ملاحظات الاجتماع».',
  'not finished yet': 'لم يكتمل بعد',
  'Delete "{title}"?': 'حذف «{title}»؟',
  'The transcript, the Wrap and any kept audio go with it. Tasks already assigned in Notion or Linear are not touched.':
    'يُحذف معه النص والملخص وأي صوت محفوظ. ولا تُمس المهام المسندة من قبل في Notion أو Linear.',
  'These tasks go to {target}': 'تذهب هذه المهام إلى {target}',
  'always asks first': 'يسأل أولًا دائمًا',
  'timestamps every {count} min': 'طابع زمني كل {count} دقيقة',
  'used as a hint': 'تُستخدم كتلميح',
  Rules: 'القواعد',
  'Said in your own words, applied after every meeting. “Engineering tasks go to Linear.” “Never email anyone without showing me.”':
    'تقولها بكلماتك وتُطبَّق بعد كل اجتماع. «مهام التطوير تذهب إلى Linear.» «لا ترسل البريد أبدًا دون موافقتي.»',
  'New rule': 'قاعدة جديدة',
  'Engineering tasks go to Linear': 'مهام التطوير تذهب إلى Linear',
  'I am reading this aloud so that Dorvane gets to know my voice. When several of us sit around one microphone, it can then tell which words were mine, and who asked for what.':
    'أقرأ هذا بصوت عالٍ كي يتعرّف Dorvane على صوتي. وحين نجلس معًا حول ميكروفون واحد، يستطيع أن يميّز كلامي من كلام غيري، وأن يعرف من طلب ماذا.',
  'Your voice in meetings': 'صوتك في الاجتماعات',
  'Where several people share your microphone, Dorvane can tell your words from theirs once it knows your voice. What it learns stays on this computer.':
    'حين يشاركك آخرون الميكروفون، يميّز Dorvane كلامك من كلامهم متى عرف صوتك. ويبقى ما يتعلمه على هذا الكمبيوتر.',
  'Known since {date}.': 'معروف منذ {date}.',
  'I have read it': 'انتهيت من القراءة',
  'Read it again': 'القراءة مرة أخرى',
  'Read a sentence aloud': 'قراءة جملة بصوت عالٍ',
  'Forget my voice': 'نسيان صوتي',
};
