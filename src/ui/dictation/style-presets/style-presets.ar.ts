// The Style presets page, and the row of Settings that sums it up.

export default {
  'How Dorvane writes in each kind of app. It picks the right one from whatever you are dictating into.':
    'كيف يكتب Dorvane في كل نوع من التطبيقات. يختار النمط المناسب بحسب التطبيق الذي تملي فيه.',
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
