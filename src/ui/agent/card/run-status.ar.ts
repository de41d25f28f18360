// What a run says it is doing, in Arabic. The main process writes these lines, and the agent card looks them up.
export default {
  // Between the steps
  Thinking: 'جارٍ التفكير',
  Starting: 'جارٍ البدء',
  'Writing the plan': 'جارٍ كتابة الخطة',
  'Rewriting the plan': 'جارٍ إعادة كتابة الخطة',
  'Looking up how this is done': 'جارٍ البحث عن طريقة إنجاز هذا',
  'Looking up how to do this': 'جارٍ البحث عن طريقة للقيام بهذا',
  'Trying a different approach': 'أجرّب طريقة أخرى',
  'Checking what changed': 'أتحقق مما تغيّر',
  'Saved my place, carrying on': 'حفظت موضعي وأتابع',
  'Taking a moment longer — still on it': 'يستغرق الأمر وقتًا أطول قليلًا — ما زلت أعمل عليه',
  'Your internet connection dropped — waiting for it to come back': 'انقطع اتصالك بالإنترنت — أنتظر عودته',
  'The language model does not answer — waiting for it to come back': 'النموذج اللغوي لا يجيب — أنتظر عودته',
  'Asking the language model again': 'أسأل النموذج اللغوي مرة أخرى',
  'Working without eyes — no model that can see is available':
    'أعمل دون رؤية الشاشة — لا يتوفر نموذج يستطيع الرؤية',
  'Waiting for your browser to reconnect': 'أنتظر عودة اتصال متصفحك',
  'Waiting for the desktop controls': 'أنتظر أدوات التحكم في سطح المكتب',
  'Waiting for "{holder}" to finish with the screen': 'أنتظر أن ينتهي «{holder}» من الشاشة',
  'Waiting for "{holder}" to finish with the browser': 'أنتظر أن ينتهي «{holder}» من المتصفح',
  'Waiting until you step away to use the screen': 'أنتظر حتى تبتعد لأستخدم الشاشة',
  'Saving that as a task': 'أحفظ ذلك كمهمة',
  'Not saved': 'لم يُحفظ',

  // Hearing the person
  'Listening to you': 'أستمع إليك',
  'Heard: {text}': 'سمعت: {text}',
  'Wrapping up': 'أُنهي العمل الآن',
  'Got it, carrying on': 'فهمت، سأتابع',
  'Got it, adding that': 'فهمت، سأضيف ذلك',
  'Live: say what to do': 'مباشر: قل ما تريد',
  'Live voice off': 'الصوت المباشر متوقف',
  'The task could not be started': 'تعذّر بدء المهمة',
  "I didn't catch an action in that": 'لم أجد في ذلك ما أنفّذه',

  // Asking for the screen, and whether to go on
  'Can I use the screen for about 10 seconds?': 'هل يمكنني استخدام الشاشة نحو 10 ثوانٍ؟',
  'Can I use the screen for about 20 seconds?': 'هل يمكنني استخدام الشاشة نحو 20 ثانية؟',
  'Can I use the screen for about 30 seconds?': 'هل يمكنني استخدام الشاشة نحو 30 ثانية؟',
  'Can I use the screen for about a minute?': 'هل يمكنني استخدام الشاشة نحو دقيقة؟',
  "This step needs a desktop app with no other way in, so it uses your mouse and keyboard. It starts when you pause typing. Choose Don't and the job carries on with everything that does not need your screen.":
    'تحتاج هذه الخطوة إلى تطبيق على سطح المكتب لا سبيل آخر إليه، فتستخدم الفأرة ولوحة المفاتيح. تبدأ حين تتوقف عن الكتابة. اختر «لا أوافق» ليستمر العمل في كل ما لا يحتاج إلى شاشتك.',
  'I need your screen for one step — now or later?': 'أحتاج إلى شاشتك لخطوة واحدة — الآن أم لاحقًا؟',
  'The next step needs your mouse, keyboard and screen. Choose Now and it happens straight away — your own input keeps working and nothing waits on it. Otherwise it waits and the job carries on with what does not need your screen.':
    'تحتاج الخطوة التالية إلى الفأرة ولوحة المفاتيح والشاشة. اختر «الآن» لتُنفَّذ فورًا، وتبقى لوحة مفاتيحك وفأرتك تعملان دون انتظار. وإلا انتظرت الخطوة واستمر العمل فيما لا يحتاج إلى شاشتك.',
  '{n} consecutive turns with no change to any page, file, note or to-do item':
    'لم تتغيّر أي صفحة أو ملف أو ملاحظة أو بند من الخطة. عدد الخطوات: {n}',
  'The same call came back with the same answer {n} times': 'عاد الطلب نفسه بالإجابة نفسها {n} مرات',
  'The same screen reached {n} times with nothing achieved in between':
    'وصلت إلى الشاشة نفسها {n} مرات دون إنجاز شيء بينها',
  '{n} pointer actions in a row with nothing achieved': 'نقرات متتالية لم تنجز شيئًا: {n}',
  'The same {tool} call failed {n} times in a row': 'فشل طلب {tool} نفسه {n} مرات متتالية',
  'Spent {spent} in this stretch against a {budget} budget':
    'أُنفق {spent} في هذه المرحلة، وميزانيتها {budget}',
  'If you say no, the work ends here, and everything done so far is kept.':
    'إذا رفضت، ينتهي العمل هنا ويُحفظ كل ما أُنجز حتى الآن.',

  // A coding agent that was answered
  'Sent your reply to {label}': 'أُرسل ردّك إلى {label}',
  '{label} is asking you something': '{label} يسألك عن شيء',
  '{label} finished': 'انتهى {label}',
  '{label} did not finish': 'لم يُكمل {label} عمله',
};
