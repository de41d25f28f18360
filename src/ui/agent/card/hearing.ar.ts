// What the card says of the user's words and keys, in Arabic.
export default {
  listening: 'يستمع',
  'Kept for another try — {reason}': 'محفوظ لمحاولة أخرى — {reason}',
  'working on the rest': 'يعمل على الباقي',
  'That is over already': 'انتهى ذلك بالفعل',
  'There is nothing to stop': 'لا يوجد ما يُوقَف',
  'Press {keys} again to stop': 'اضغط {keys} مرة أخرى للإيقاف',
  'The transcription service rejected that recording. Nothing was captured.':
    'رفضت خدمة تحويل الكلام إلى نص هذا التسجيل. لم يُسجَّل شيء.',
  'That recording was too long for the transcription service to accept in one piece.':
    'كان هذا التسجيل أطول مما تقبله خدمة تحويل الكلام إلى نص دفعة واحدة.',
  'Dorvane needs an update before it can transcribe. Update it from the window that just opened.':
    'يحتاج Dorvane إلى تحديث قبل تحويل الكلام إلى نص. حدّثه من النافذة التي فُتحت الآن.',
  'The transcription service is down ({status}). Nothing was captured — this is at their end, not yours.':
    'خدمة تحويل الكلام إلى نص متوقفة ({status}). لم يُسجَّل شيء — الخلل لديهم لا لديك.',
  'The transcription service refused that recording ({status}). Nothing was captured.':
    'رفضت خدمة تحويل الكلام إلى نص هذا التسجيل ({status}). لم يُسجَّل شيء.',
};
