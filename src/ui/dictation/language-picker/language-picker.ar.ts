// The dictation language picker, in Egyptian Arabic.
export default {
  'Dictation language': 'لغة الإملاء',
  'Auto (your languages)': 'تلقائي (لغاتك)',
  'Other languages': 'لغات تانية',
  'In use': 'مستخدمة',
  'Only for the next dictation': 'للإملاء الجاي بس',
  '↑ ↓ or 1–9 to choose · Enter · Esc to close': '↑ ↓ أو 1–9 للاختيار · Enter\u200f · Esc للقفل',
};
