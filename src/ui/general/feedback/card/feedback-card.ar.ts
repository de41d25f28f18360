// The feedback card.
export default {
  "How's Dorvane working for you?": 'كيف تجد Dorvane؟',
  "Sorry, that one didn't work. What went wrong?": 'نأسف، لم تنجح هذه المهمة. ما الذي حدث؟',
  'You stopped that one. Anything we should know?': 'أوقفت هذه المهمة. هل هناك ما ينبغي أن نعرفه؟',
  "Press {key} and just say it — problems, ideas, anything you'd add.":
    'اضغط {key} وتكلّم — مشكلات أو أفكار أو أي شيء تودّ إضافته.',
  "Hold {key} and just say it — problems, ideas, anything you'd add.":
    'اضغط مطوّلًا على {key} وتكلّم — مشكلات أو أفكار أو أي شيء تودّ إضافته.',
  "Problems, ideas, anything you'd add.": 'مشكلات أو أفكار أو أي شيء تودّ إضافته.',
  'Click and speak': 'انقر وتكلّم',
  'Listening… click to stop': 'أستمع… انقر للإيقاف',
  'Your feedback': 'ملاحظاتك',
  'Or type here — English, Arabic, or both.': 'أو اكتب هنا — بالعربية أو الإنجليزية أو بكلتيهما.',
  'What is it about?': 'عمّ تدور ملاحظتك؟',
  Problem: 'مشكلة',
  Idea: 'فكرة',
  'Love it': 'أعجبني',
  optional: 'اختياري',
  'Attach a screenshot of the Dorvane window': 'أرفق لقطة شاشة لنافذة Dorvane',
  "What's sent?": 'ما الذي يُرسَل؟',
  'Your words and tag, which prompt asked, your Dorvane and {system} versions, the app language, and how that task ended with the names of the steps that failed — not what it was doing or what it saw. A screenshot only if you tick the box.':
    'كلماتك وتصنيفها، وسبب ظهور هذه البطاقة، وإصدارا Dorvane و{system} لديك، ولغة التطبيق، وكيف انتهت تلك المهمة مع أسماء الخطوات التي فشلت — لا ما كانت تفعله ولا ما رأته. ولا تُرسَل لقطة شاشة إلا إذا حدّدت المربع.',
  'Your words and tag, which prompt asked, your Dorvane and {system} versions, the app language and which feature you used last. A screenshot only if you tick the box. Nothing else from what you were doing.':
    'كلماتك وتصنيفها، وسبب ظهور هذه البطاقة، وإصدارا Dorvane و{system} لديك، ولغة التطبيق، وآخر ميزة استخدمتها. ولا تُرسَل لقطة شاشة إلا إذا حدّدت المربع. لا شيء آخر مما كنت تفعله.',
  "Don't ask again": 'لا تسألني مجددًا',
  Later: 'لاحقًا',
  Send: 'إرسال',
  'Sending…': 'جارٍ الإرسال…',
  'Sent. Thank you.': 'تم الإرسال. شكرًا لك.',
  'Saved. Thank you.': 'تم الحفظ. شكرًا لك.',
  'We read every one of these.': 'نقرأ كل ملاحظة تصلنا.',
  'The screenshot could not be attached.': 'تعذّر إرفاق لقطة الشاشة.',
  'Saved. It will send when you sign in.': 'تم الحفظ. ستُرسَل عندما تسجّل الدخول.',
  'Say or type a few words first.': 'قل أو اكتب بضع كلمات أولًا.',
  'Sign in first. Feedback is filed against your Dorvane account.':
    'سجّل الدخول أولًا. تُحفظ الملاحظات باسم حسابك في Dorvane.',
  'Sign in to Dorvane to use dictation here. You can still type.':
    'سجّل الدخول إلى Dorvane لتستخدم الإملاء هنا. ما زال بإمكانك الكتابة.',
  'That did not send. Try again in a moment.': 'تعذّر الإرسال. حاول مرة أخرى بعد قليل.',
};
