export default {
  'Fast, Deep, polishing and Quillet need a language model':
    'يحتاج «سريع» و«عميق» وتحسين الصياغة وQuillet إلى نموذج لغوي',
  'This needs a language model': 'يحتاج هذا إلى نموذج لغوي',
  'Until there is one, your words are tidied by simple rules alone.':
    'وإلى أن يتوفر، تُنقَّح كلماتك بقواعد بسيطة وحدها.',
  'Spoken translation needs a language model': 'تحتاج الترجمة بالصوت إلى نموذج لغوي',
  'Unknown commands need a language model': 'تحتاج الأوامر غير المعروفة إلى نموذج لغوي',
  'Until there is one, your words are typed instead.': 'وإلى أن يتوفر، تُكتب كلماتك كما قلتها.',
  'The agent needs a language model': 'يحتاج الوكيل إلى نموذج لغوي',
  'One that runs on this computer will do, or a provider of your choice.':
    'يكفي نموذج يعمل على هذا الكمبيوتر، أو أي مزوّد تختاره.',
  'Set it up': 'إعداد',
  'Dictation is waiting for its speech model': 'الإملاء ينتظر نموذج الكلام',
  'You can use a speech provider instead.': 'يمكنك استخدام مزوّد للكلام بدلًا منه.',
  'Meetings need a speech provider': 'تحتاج الاجتماعات إلى مزوّد للكلام',
  'You can record without one, but nothing is written down until it is set.':
    'يمكنك التسجيل من دونه، لكن لا يُدوَّن شيء إلى أن تُعدّه.',
  'Summaries and tasks need a language model': 'تحتاج الملخصات والمهام إلى نموذج لغوي',
  'Until there is one, a meeting has its transcript alone.': 'وإلى أن يتوفر، لا يُحفظ من الاجتماع إلا نصه.',
  'Use the provider': 'استخدم المزوّد',
  'A speech provider is set, but dictation is turned into text on this computer only.':
    'هناك مزوّد للكلام، لكن الإملاء يُحوَّل إلى نص على هذا الكمبيوتر فقط.',
  'This provider writes down meetings and videos. Should it write down your dictation too? So far that is done on this computer.':
    'يكتب هذا المزوّد ما يقال في الاجتماعات ومقاطع الفيديو. هل تريد أن يكتب إملاءك أيضًا؟ يجري ذلك حتى الآن على هذا الكمبيوتر.',
  'Keep dictation here': 'أبقِ الإملاء هنا',

  'The language model does not answer': 'النموذج اللغوي لا يجيب',
  'The provider of the language model refuses the key': 'يرفض مزوّد النموذج اللغوي المفتاح',
  'The provider needs the name of a language model': 'يحتاج المزوّد إلى اسم نموذج لغوي',
  'The speech provider does not answer': 'مزوّد الكلام لا يجيب',
  'The speech provider refuses the key': 'يرفض مزوّد الكلام المفتاح',
  'The speech provider needs the name of a model': 'يحتاج مزوّد الكلام إلى اسم نموذج',

  MODELS: 'النماذج',
  'Language model': 'النموذج اللغوي',
  'Speech provider': 'مزوّد الكلام',
  'None. The agent cannot work without one.': 'لا يوجد، ولا يعمل الوكيل من دونه.',
  'None. Dictation is transcribed on this computer.': 'لا يوجد. يُحوَّل الإملاء إلى نص على هذا الكمبيوتر.',
  'None. Dictation is waiting for its speech model.': 'لا يوجد. الإملاء ينتظر نموذج الكلام.',
  'Only for meetings and videos: dictation is transcribed on this computer':
    'للاجتماعات ومقاطع الفيديو فقط: يُحوَّل الإملاء إلى نص على هذا الكمبيوتر',

  "The agent thinks with it, and it can tidy your dictation. Any provider that speaks OpenAI's API will do, hosted or on this computer.":
    'به يفكّر الوكيل، ويمكنه تنقيح إملائك. يصلح أي مزوّد يدعم واجهة OpenAI البرمجية، على الإنترنت أو على هذا الكمبيوتر.',
  'It writes down meetings and videos, and dictation if you like. Without one, dictation is transcribed on this computer, and meetings wait.':
    'يكتب ما يقال في الاجتماعات ومقاطع الفيديو، وإملاءك إن شئت. ومن دونه يُحوَّل الإملاء إلى نص على هذا الكمبيوتر، وتنتظر الاجتماعات.',
  '{name} answers on this computer. Use it, or give another address. Set its context length to 32,000 or more, or the agent loses part of its instructions.':
    'يعمل {name} على هذا الكمبيوتر. استخدمه، أو أدخل عنوانًا آخر. واضبط طول السياق فيه على 32,000 أو أكثر، وإلا ضاع على الوكيل جزء من تعليماته.',
  'The provider that you have set already has models for this too. Use it, or give another address.':
    'لدى المزوّد الذي أعددته نماذج لهذا أيضًا. استخدمه، أو أدخل عنوانًا آخر.',
  'What the environment sets wins, and cannot be changed here.':
    'ما تحدده متغيرات البيئة هو الساري، ولا يمكن تغييره هنا.',
  Address: 'العنوان',
  Model: 'النموذج',
  Key: 'المفتاح',
  'A key is saved. Type another to replace it.': 'هناك مفتاح محفوظ. اكتب غيره لاستبداله.',
  'Only if it needs one.': 'فقط إن كان مطلوبًا.',
  'Save and test': 'احفظ واختبر',
  'Saved. None is used now.': 'تم الحفظ. لا يُستخدم أي مزوّد الآن.',

  '{model} answered in {seconds} s.': 'أجاب {model} خلال {seconds} ث.',
  'This is not a web address. It begins with http:// or https://.':
    'هذا ليس عنوان ويب. يبدأ العنوان بـ http://‎ أو https://‎.',
  'Nothing answers at this address. Check it and your connection, and that the provider is running.':
    'لا أحد يجيب على هذا العنوان. راجعه وراجع اتصالك، وتأكد من أن المزوّد يعمل.',
  'It did not answer in time. A smaller model may be faster.':
    'لم يجب في الوقت المحدد. قد يكون نموذج أصغر أسرع.',
  'The address seems wrong: something answers there, but no model.':
    'يبدو أن العنوان غير صحيح: هناك من يجيب، لكنه ليس نموذجًا.',
  'It usually ends in /v1, as in {example}.': 'ينتهي العنوان عادةً بـ ‎/v1، مثل {example}.',
  'The provider refuses the key.': 'يرفض المزوّد المفتاح.',
  'This provider wants a key.': 'يطلب هذا المزوّد مفتاحًا.',
  'Say which model to use, then test again.': 'حدّد النموذج المطلوب، ثم اختبر مجددًا.',
  'Choose one': 'اختر نموذجًا',
  'Nothing was changed: what was set before stays in use.': 'لم يتغيّر شيء، ويبقى ما كان محددًا قيد الاستخدام.',
  'This is not saved yet.': 'لم يُحفظ هذا بعد.',
  'To save it all the same, enter the name of its model and test again.':
    'لحفظه رغم ذلك، اكتب اسم نموذجه ثم اختبره مجددًا.',
  'Save it all the same': 'احفظه رغم ذلك',
  'The provider has no model of this name.': 'ليس لدى المزوّد نموذج بهذا الاسم.',
  'The provider answered with an error.': 'أجاب المزوّد بخطأ.',
  'Something answered, but not as a model does. Check the address.':
    'هناك من أجاب، لكن ليس كما يجيب نموذج. راجع العنوان.',
};
