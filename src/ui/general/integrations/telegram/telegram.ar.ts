// Linking Telegram, in Arabic.
export default {
  'Connect Telegram': 'ربط Telegram',
  "Scan this with your phone's camera or Telegram's QR scanner, then press Start, and say here that it is you. No password needed.":
    'امسح هذا الرمز بكاميرا هاتفك أو بماسح الرموز في Telegram، ثم اضغط «ابدأ» وأكّد هنا أنك أنت. لا حاجة إلى كلمة مرور.',
  'Telegram connect QR code': 'رمز QR لربط Telegram',
  'Open Telegram on this computer': 'افتح Telegram على هذا الكمبيوتر',
  'Open in the browser': 'افتح في المتصفح',
  'Copy the magic link': 'انسخ الرابط السحري',
};
