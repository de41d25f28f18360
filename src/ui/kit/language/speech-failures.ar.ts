// Why a recording did not become text, in Arabic. The main process writes these sentences.
export default {
  'Still working on that one — your recording is safe.': 'ما زلت أعمل على هذا، وتسجيلك محفوظ.',
  'Speech-to-text is not set up yet — your recording is kept until it is ready.':
    'لم يُعدّ تحويل الكلام إلى نص بعد. تسجيلك محفوظ إلى أن يصبح جاهزًا.',
  'Dictation could not be finished. Please try again.': 'تعذّر إكمال الإملاء. حاول مجددًا.',
  'Nothing was heard — try again.': 'لم أسمع شيئًا. حاول مجددًا.',
  'Part of that did not come back yet — it will be copied to your clipboard when it does.':
    'لم يصل جزء من النص بعد. سيُنسخ إلى الحافظة عند وصوله.',
  'No connection — your recording is saved. It will be transcribed and copied to your clipboard as soon as you are back online.':
    'لا اتصال، وتسجيلك محفوظ. سيُحوَّل إلى نص ويُنسخ إلى الحافظة فور عودة الاتصال.',
  'That did not transcribe. Your recording is saved and will be retried.':
    'تعذّر تحويل ذلك إلى نص. تسجيلك محفوظ وستُعاد المحاولة.',
  "Dorvane needs an update. Your recording is saved and will go through once it's updated.":
    'يحتاج Dorvane إلى تحديث. تسجيلك محفوظ وسيُحوَّل إلى نص بعد التحديث.',
  'The transcription service is rate-limiting this key. Your recording is saved and will go through shortly.':
    'بلغ هذا المفتاح حدّ خدمة تحويل الكلام إلى نص. تسجيلك محفوظ وسيُحوَّل بعد قليل.',
  'Speech-to-text is not set up yet. Your recording is saved and will go through when it is.':
    'لم يُعدّ تحويل الكلام إلى نص بعد. تسجيلك محفوظ وسيُحوَّل عند إعداده.',
  'The transcription service is down ({status}). Your recording is saved and will go through when it is back.':
    'خدمة تحويل الكلام إلى نص متوقفة ({status}). تسجيلك محفوظ وسيُحوَّل حين تعود.',
  'The transcription service refused that recording ({status}). It is saved and will be retried.':
    'رفضت خدمة تحويل الكلام إلى نص هذا التسجيل ({status}). هو محفوظ وستُعاد المحاولة.',
  'Your recording is saved. {reason}': 'تسجيلك محفوظ. {reason}',
  '{reason} Nothing was captured.': '{reason} لم يُسجَّل شيء.',

  // Within another sentence.
  'there was no connection to the transcription service': 'لم يكن هناك اتصال بخدمة تحويل الكلام إلى نص',
  'it did not transcribe': 'تعذّر تحويله إلى نص',
  'the transcription service rejected the recording': 'رفضت خدمة تحويل الكلام إلى نص التسجيل',
  'the recording was too long for the transcription service':
    'كان التسجيل أطول مما تقبله خدمة تحويل الكلام إلى نص',
  'Dorvane needs an update': 'يحتاج Dorvane إلى تحديث',
  'the transcription service is rate-limiting this key': 'بلغ هذا المفتاح حدّ خدمة تحويل الكلام إلى نص',
  'speech-to-text is not set up': 'لم يُعدّ تحويل الكلام إلى نص',
  'the transcription service is down ({status})': 'خدمة تحويل الكلام إلى نص متوقفة ({status})',
  'the transcription service refused the recording ({status})':
    'رفضت خدمة تحويل الكلام إلى نص هذا التسجيل ({status})',
};
