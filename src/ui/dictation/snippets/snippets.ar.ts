// The Snippets page.

export default {
  'Say the trigger phrase mid-sentence and the block below it is typed out instead. Punctuation and capitalisation do not matter — “Drop my booking link.” and “drop my booking link” both fire. The block is never reworded, so links, signatures and prices come out exactly as written.':
    'قل عبارة التشغيل في وسط الجملة فيُكتب النص الذي تحتها بدلًا منها. لا يهم الترقيم ولا حالة الأحرف، فعبارتا «ضع رابط الحجز.» و«ضع رابط الحجز» تعملان كلتاهما. ولا تُعاد صياغة النص أبدًا، فتخرج الروابط والتوقيعات والأسعار كما كتبتها تمامًا.',
  'An example that came with Dorvane. Put your own name in, or delete it.':
    'مثال جاء مع Dorvane. ضع فيه اسمك، أو احذفه.',
  'New snippet': 'مقتطف جديد',
  'That snippet has been deleted.': 'حُذف هذا المقتطف.',
  'There is a snippet with that phrase already.': 'يوجد مقتطف بهذه العبارة بالفعل.',
  'Trigger phrase': 'عبارة التشغيل',
  'Trigger phrase — e.g. drop my booking link': 'عبارة التشغيل، مثل: ضع رابط الحجز',
  'What gets typed out instead': 'ما يُكتب بدلًا منها',
  'Add snippet': 'أضف المقتطف',
  'No snippets.': 'لا مقتطفات.',
  'Delete snippet': 'حذف المقتطف',
};
