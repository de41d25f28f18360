// The transcript clipboard, in Arabic.
export default {
  Clipboard: 'الحافظة',
  'Close (Esc)': 'إغلاق (Esc)',
  'Search what you said': 'ابحث فيما قلته',
  'Search your dictations': 'ابحث في إملاءاتك',
  'Clear the search': 'مسح البحث',
  'Paste this where you were typing': 'الصق هذا حيث كنت تكتب',
  'Nothing here matches that.': 'لا شيء هنا يطابق ذلك.',
  'This list is off in Settings → Delivery.': 'هذه القائمة متوقفة في الإعدادات ← إدراج النص.',
  'Nothing here. What you dictate lands here.': 'لا شيء هنا. يصل إلى هنا ما تمليه.',
  'Could not paste it there — it is on your clipboard.': 'تعذّر لصقه هناك، وهو في حافظتك.',
};
