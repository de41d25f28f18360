// What the mascots say.

export default {
  'Look at you go! That one was big.': 'ما أروعك! كان هذا إنجازًا كبيرًا.',
  "{n} days in a row. I'm so proud of us.": 'أيامنا المتتالية صارت {n}. أنا فخور بنا.',
  'Today counts. See you tomorrow?': 'احتُسب اليوم. أراك غدًا؟',
  "I'm here whenever you want to talk.": 'أنا هنا متى أردت الحديث.',
  "Today isn't counted yet. One dictation is all it takes.": 'لم يُحتسب اليوم بعد. يكفي إملاء واحد.',
  "It's getting late… our {n}-day streak ends at midnight.":
    'تأخر الوقت… سلسلة أيامنا الـ{n} تنتهي عند منتصف الليل.',
  'Our {n}-day streak ended. I miss you. Start a new one with me?':
    'انقطعت سلسلة أيامنا الـ{n}. اشتقت إليك. هل نبدأ سلسلة جديدة؟',
  "It's so quiet without you. Say something?": 'المكان هادئ جدًا من دونك. هلّا قلت شيئًا؟',
  "On it. I'll tell you what I reach as I go.": 'بدأت العمل. سأخبرك بما أصل إليه أولًا بأول.',
  'I need you for a second.': 'أحتاج إليك لحظة.',
  'Working on it.': 'أعمل على ذلك.',
  'I need your answer to go on.': 'أحتاج إلى إجابتك لأتابع.',
  "Done. Here's what I did.": 'انتهيت. إليك ما فعلته.',
  'Done, and the files are ready.': 'انتهيت، والملفات جاهزة.',
  "I got part of the way. Here's where it stands.": 'أنجزت جزءًا من العمل. إليك ما وصلت إليه.',
  "That didn't work. Here's what happened.": 'لم ينجح ذلك. إليك ما حدث.',
  "Tell me what to do, and I'll do it.": 'أخبرني بما تريد وسأفعله.',
  Hatchling: 'الصغير',
  Listener: 'المستمع',
  Talker: 'المتحدث',
  Pro: 'المحترف',
  Legend: 'الأسطورة',
  Tiko: 'تيكو',
  Ruz: 'رُز',
  '{name}, {look}': '{name}، {look}',
};
