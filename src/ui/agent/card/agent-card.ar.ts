// The agent card, in Arabic.
export default {
  // The bar
  'Hold {keys} and say what to do': 'اضغط مطولًا على {keys} وقل ما تريد',
  'Your tasks show here': 'تظهر مهامك هنا',
  'Listening — let go, or press again, to send': 'جارٍ الاستماع — ارفع يدك أو اضغط مرة أخرى للإرسال',
  'Listening — stop talking to send': 'جارٍ الاستماع — توقف عن الكلام للإرسال',
  'Listening — stop talking to send it to the task': 'جارٍ الاستماع — توقف عن الكلام لإرساله إلى المهمة',
  'Drag to move the bar': 'اسحب لنقل الشريط',
  'Stop this task': 'إيقاف هذه المهمة',
  'Stop this task (or press {key})': 'إيقاف هذه المهمة (أو اضغط {key})',
  'Pause the voice': 'إيقاف الصوت مؤقتًا',
  'Ask a follow-up — or press {key} from anywhere': 'اسأل سؤالًا آخر — أو اضغط {key} من أي مكان',
  '1 other task running — open the list': 'تعمل مهمة أخرى — افتح القائمة',
  '{n} other tasks running — open the list': 'المهام الأخرى العاملة: {n} — افتح القائمة',
  'Show the details': 'إظهار التفاصيل',
  'Hide the details': 'إخفاء التفاصيل',
  Working: 'جارٍ العمل',
  'Working out what you said': 'أحاول فهم ما قلته',
  'I did not catch that': 'لم أسمع ذلك جيدًا',
  'That did not sound like “Hey Dorvane”': 'لم يبدُ ذلك مثل «Hey Dorvane»',
  'The microphone is not available': 'الميكروفون غير متاح',
  'Speech-to-text is not set up. Check the speech provider in Settings, then Agent.':
    'تحويل الكلام إلى نص غير مُعدّ. راجع مزوّد الكلام في الإعدادات، ثم الوكيل.',
  'No connection to the transcription service. Nothing was captured — check your network and try again.':
    'لا اتصال بخدمة تحويل الكلام إلى نص. لم يُسجَّل شيء — تحقق من الشبكة وحاول مجددًا.',
  'The transcription service is rate-limiting this key. Wait a few seconds and try again.':
    'بلغ هذا المفتاح حدّ خدمة تحويل الكلام إلى نص. انتظر بضع ثوانٍ وحاول مجددًا.',
  'That did not transcribe, and nothing was captured. Try saying it again.':
    'تعذّر تحويل ذلك إلى نص ولم يُسجَّل شيء. حاول قوله مجددًا.',
  'Reached {done} of {total} — saved my place, carrying on': 'وصلت إلى {done} من {total} — حفظت موضعي وأتابع',
  'Reached {n} actions in — saved my place, carrying on': 'نفّذت {n} من الإجراءات — حفظت موضعي وأتابع',
  'Said, but not done yet': 'قيل ولم يُنفَّذ بعد',
  'Kept. Connect your browser, then press “Start”.': 'حُفظ طلبك. اربط متصفحك ثم اضغط «ابدأ».',
  'Set up a language model': 'أعدّ نموذجًا لغويًا',
  'Kept. Set up a language model, then press “Start”.': 'حُفظ طلبك. أعدّ نموذجًا لغويًا، ثم اضغط «ابدأ».',
  'Kept. Connect your browser and set up a language model, then press “Start”.':
    'حُفظ طلبك. اربط متصفحك وأعدّ نموذجًا لغويًا، ثم اضغط «ابدأ».',
  'Your request of {time}': 'طلبك في {time}',
  'Interrupted when Dorvane last closed': 'انقطعت عند إغلاق Dorvane آخر مرة',
  'Started by your automation': 'بدأته أتمتتك',
  'Turn this off': 'أوقف هذه الأتمتة',
  'Press {key} to reply': 'اضغط {key} للرد',
  'Send it now': 'أرسله الآن',
  'Voice controls': 'التحكم في الصوت',
  'Stop talking': 'توقف عن الكلام',
  'Ask mode': 'وضع السؤال',
  'Agent mode': 'وضع الوكيل',
  'Only reads and answers. It never clicks, types, sends or changes a file.':
    'يقرأ ويجيب فقط. لا ينقر ولا يكتب ولا يرسل ولا يغيّر أي ملف.',
  'Does the work: opens, types, sends and saves for you.': 'ينجز العمل: يفتح ويكتب ويرسل ويحفظ نيابةً عنك.',
  '{n} in the background': '{n} في الخلفية',
  'Needs your answer': 'يحتاج إلى ردّك',
  'working in the {tab} tab': 'يعمل في تبويب {tab}',
  'Using the screen': 'يستخدم الشاشة',
  'Waiting for a pause in your typing': 'ينتظر توقفك عن الكتابة',
  'Waiting until you step away': 'ينتظر حتى تبتعد',
  'Working in the background': 'يعمل في الخلفية',

  // Confirmations and questions
  'Confirm this?': 'هل تؤكد هذا؟',
  'Go ahead': 'تابع',
  "Don't": 'لا تفعل',
  Allow: 'السماح',
  Run: 'تشغيل',
  Now: 'الآن',
  'Use the screen': 'استخدام الشاشة',
  Message: 'الرسالة',
  'Everyone who can see your posts': 'كل من يمكنه رؤية منشوراتك',
  'If you say yes, this happens:': 'إذا وافقت، فسيحدث هذا:',
  'More lines below: {count}': 'أسطر أخرى في الأسفل: {count}',
  'Or say “send it”.': 'أو قل «أرسلها».',
  "Asked by Dorvane's own rules, not by the agent.": 'تسألك عن هذا قواعد Dorvane نفسها، لا الوكيل.',
  'Type your answer': 'اكتب إجابتك',
  'Ask a follow-up': 'اسأل سؤالًا آخر',
  'Tell it something while it works': 'قل له شيئًا وهو يعمل',
  'Say it instead': 'قلها بصوتك',

  // Progress and results
  '{done} of {total} done': 'أُنجز {done} من {total}',
  verified: 'مؤكَّد',
  'The app checked this itself and it satisfies something you asked for.':
    'تحقق التطبيق من هذا بنفسه، وهو يحقق شيئًا مما طلبته.',
  ' — tried again': ' — أُعيدت المحاولة',
  Made: 'أنشأ',
  'Copy the answer': 'نسخ الإجابة',
  'Copy the raw key events these hotkeys saw': 'انسخ أحداث المفاتيح الخام التي رصدتها الاختصارات',
  'Also running': 'يعمل أيضًا',
  'Other jobs': 'مهام أخرى',
  '{n} jobs at once': '{n} مهام في وقت واحد',

  // Work that goes on in the background
  "I'll keep going in the background, and tell you when it's done.": 'سأواصل في الخلفية، وأخبرك عندما أنتهي.',
  'No estimate yet: the first wait of this kind. {n} h so far.':
    'لا تقدير بعد: هذا أول انتظار من نوعه. مضت {n} ساعة.',
  'No estimate yet: the first wait of this kind. {n} min so far.':
    'لا تقدير بعد: هذا أول انتظار من نوعه. مضت {n} دقيقة.',
  'Last time this took about {high} hours. {n} h so far.':
    'استغرق هذا آخر مرة نحو {high} ساعة. مضت {n} ساعة.',
  'Last time this took about {high} min. {n} min so far.':
    'استغرق هذا آخر مرة نحو {high} دقيقة. مضت {n} دقيقة.',
  'Taking longer than usual ({low} to {high} hours). {n} h so far.':
    'يستغرق أطول من المعتاد (من {low} ساعة إلى {high} ساعة). مضت {n} ساعة.',
  'Taking longer than usual ({low} to {high} min). {n} min so far.':
    'يستغرق أطول من المعتاد (من {low} دقيقة إلى {high} دقيقة). مضت {n} دقيقة.',
  'Usually {low} to {high} hours. {n} h so far.': 'عادةً من {low} ساعة إلى {high} ساعة. مضت {n} ساعة.',
  'Usually {low} to {high} min. {n} min so far.': 'عادةً من {low} دقيقة إلى {high} دقيقة. مضت {n} دقيقة.',
  'Dorvane lost track of this task.': 'فقد Dorvane أثر هذه المهمة.',
  'Stop the task': 'إيقاف المهمة',
  'Recognised on this computer': 'تم التعرف عليه على هذا الكمبيوتر',
  'Copy key trace': 'نسخ سجل المفاتيح',
  'Key trace copied': 'تم نسخ سجل المفاتيح',
};
