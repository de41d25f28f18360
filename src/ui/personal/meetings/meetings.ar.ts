// Meetings, in Arabic.
export default {
  'Take notes': 'تدوين الملاحظات',
  'Not this time': 'ليس هذه المرة',
  'Never for this app': 'لا تعرضه لهذا التطبيق',
  'Stop offering for this app. Reversible in Meetings.':
    'التوقف عن العرض لهذا التطبيق. يمكن التراجع عن ذلك في «الاجتماعات».',
  'Delete this recording': 'حذف هذا التسجيل',
  'Delete the audio, the transcript and everything learned from this call':
    'حذف الصوت والنص وكل ما عُرف من هذه المكالمة',
  'Finish and write it up': 'إنهاء وكتابة الملخص',
  'Finish and write it up (Esc)': 'إنهاء وكتابة الملخص (Esc)',
  'Stop and delete this recording': 'إيقاف هذا التسجيل وحذفه',
  'Ready — {status}': 'جاهز — {status}',
  'Close — the write-up stays in Meetings': 'إغلاق — يبقى الملخص في «الاجتماعات»',
  'Add a name': 'إضافة اسم',
  'Looks right': 'يبدو صحيحًا',
  'Ask me later': 'اسألني لاحقًا',
  Later: 'لاحقًا',
  'Recording. Names only — no faces, no voiceprints.': 'جارٍ التسجيل. الأسماء فقط — دون وجوه أو بصمات صوت.',
  'Live transcript': 'النص المباشر',
  'Only on your screen — Windows keeps this window out of screen shares and recordings.':
    'على شاشتك فقط — يُبقي Windows هذه النافذة خارج مشاركة الشاشة والتسجيلات.',
  'Keeping the live transcript out of screen shares is not on {os} yet; close it before you share your screen.':
    'إبقاء النص المباشر خارج مشاركة الشاشة غير متاح على {os} بعد؛ أغلقه قبل أن تشارك شاشتك.',
  'Listening. Words appear here as they are written down.': 'جارٍ الاستماع. تظهر الكلمات هنا عند تدوينها.',
  'The meeting has ended.': 'انتهى الاجتماع.',
  'Names can still change when the meeting is written up.': 'قد تتغير الأسماء عند كتابة ملخص الاجتماع.',
  'My thoughts': 'أفكاري',
  'Speaker {n}': 'المتحدث {n}',
  You: 'أنت',
  "Anything you want to remember. It goes on the meeting's notes.":
    'أي شيء تريد أن تتذكره. يُضاف إلى ملاحظات الاجتماع.',
};
