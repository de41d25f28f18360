// The Style presets page, and the row of Settings that sums it up.

export default {
  'How Dorvane writes in each kind of app. It picks the right one from whatever you are dictating into.':
    'كيف يكتب Dorvane في كل نوع من التطبيقات. يختار النمط المناسب بحسب التطبيق الذي تملي فيه.',
  'How Dorvane writes what you dictate.': 'كيف يكتب Dorvane ما تمليه.',
  'Context awareness is off in Settings, under Text, so one style holds in every app.':
    '«مراعاة السياق» متوقفة في الإعدادات، ضمن «النص»، فيسري نمط واحد في كل التطبيقات.',
  'Your clean-up is Instant, which uses no style': 'التنقيح لديك «فوري»، وهو لا يستخدم أي نمط',
  'Fast and Deep write in the style that you choose here.': 'يكتب «سريع» و«عميق» بالنمط الذي تختاره هنا.',
  'Styles need a language model': 'تحتاج أنماط الكتابة إلى نموذج لغوي',
  Messaging: 'المراسلة',
  'Editors, terminals and notes': 'المحررات والطرفيات والملاحظات',
  'Everywhere else': 'ما عدا ذلك',
  'Very casual': 'بسيط جدًا',
  Excited: 'متحمس',
  'Thank you for sending this over. I will review it and follow up shortly.':
    'شكرًا جزيلًا على إرسال هذا. سأراجعه وأوافيك بالرد في أقرب وقت.',
  "Thanks for sending this. I'll take a look and get back to you soon.":
    'شكرًا على إرسال هذا. سألقي نظرة وأرد عليك قريبًا.',
  "Love this. I'll check it out and send thoughts today.": 'أعجبني جدًا! سأطّلع عليه وأرسل لك رأيي اليوم.',
};
