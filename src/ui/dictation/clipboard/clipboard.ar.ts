// The transcript clipboard, in Arabic.
export default {
  Clipboard: 'الحافظة',
  'Close (Esc)': 'إغلاق (Esc)',
  'Search what you said': 'ابحث فيما قلته',
  'Search your dictations': 'ابحث في إملاءاتك',
  'Clear the search': 'مسح البحث',
  'Paste this where you were typing': 'الصق هذا حيث كنت تكتب',
};
