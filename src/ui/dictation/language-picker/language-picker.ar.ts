// The dictation language picker.
export default {
  'Dictation language': 'لغة الإملاء',
  'Auto (your languages)': 'تلقائي (لغاتك)',
  'Other languages': 'لغات أخرى',
  'In use': 'مستخدمة',
  'Only for the next dictation': 'للإملاء التالي فقط',
  '↑ ↓ or 1–9 to choose · Enter · Esc to close': '↑ ↓ أو 1–9 للاختيار · Enter\u200f · Esc للإغلاق',
};
