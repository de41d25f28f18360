// Cutting a recording by its words.

export default {
  'Cut words': 'قص الكلمات',
  'Cut a recording by its words': 'قص تسجيل بكلماته',
  'Click a word to cut it, and again to bring it back. With Shift, all words from the last one go too. Your recording itself stays as it is.':
    'انقر كلمة لقصّها، وانقرها ثانية لإعادتها. مع Shift تُقص أيضًا كل الكلمات منذ آخر كلمة. أما تسجيلك نفسه فيبقى كما هو.',
  '{length} long': 'مدته {length}',
  'Save the video': 'حفظ الفيديو',
  'Last saved as {name}': 'حُفظ آخر مرة باسم {name}',
  'Nobody speaks in this recording': 'لا أحد يتكلم في هذا التسجيل',
  'No recording is open': 'لا يوجد تسجيل مفتوح',
  'Ask the agent to edit one, then press “Cut words” below the video on its card.':
    'اطلب من الوكيل تحرير تسجيل، ثم اضغط «قص الكلمات» أسفل الفيديو في بطاقته.',
};
