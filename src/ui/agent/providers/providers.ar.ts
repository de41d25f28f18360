export default {
  'Open the folder': 'افتح المجلد',
  'The agent needs a language model': 'يحتاج الوكيل إلى نموذج لغوي',
  "Name one in the file server.env, in Dorvane's data folder. No restart is needed.":
    'حدّد نموذجًا في الملف server.env داخل مجلد بيانات Dorvane. لا حاجة إلى إعادة التشغيل.',
  'Dictation is waiting for its speech model': 'الإملاء ينتظر نموذج الكلام',
  'It downloads by itself when there is a connection. Or name a speech provider in server.env.':
    'يُنزَّل تلقائيًا عند توفر الاتصال. أو حدّد مزوّدًا للكلام في server.env.',
  'Use the provider': 'استخدم المزوّد',
  'A speech provider is set, but your voice is kept on this computer.':
    'هناك مزوّد للكلام، لكن صوتك يبقى على هذا الكمبيوتر.',
};
