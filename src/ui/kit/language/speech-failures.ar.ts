// What became of a recording, in Arabic.
export default {
  'Still working on that one — your recording is safe.': 'ما زلت أعمل على هذا، وتسجيلك محفوظ.',
  'Still working on that one. It cannot be saved now, so keep Dorvane open until it is written.':
    'ما زلت أعمل على هذا. لا يمكن حفظه الآن، فأبقِ Dorvane مفتوحًا حتى يُكتب.',
  'Speech-to-text is not set up yet — your recording is kept until it is ready.':
    'لم يُعدّ تحويل الكلام إلى نص بعد. تسجيلك محفوظ إلى أن يصبح جاهزًا.',
  'Dictation could not be finished. Please try again.': 'تعذّر إكمال الإملاء. حاول مجددًا.',
  'Nothing was heard — try again.': 'لم أسمع شيئًا. حاول مجددًا.',
  'Nothing was heard — try again, or set up a speech provider in Settings → Voice & languages.':
    'لم أسمع شيئًا. حاول مجددًا، أو أعدّ مزوّد الكلام في الإعدادات ← الصوت واللغات.',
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
  'The speech provider at {host} does not answer.': 'مزوّد تحويل الكلام إلى نص على {host} لا يجيب.',
  'The speech provider does not answer.': 'مزوّد تحويل الكلام إلى نص لا يجيب.',
  'Your recording is saved.': 'تسجيلك محفوظ.',
  'Nothing was captured.': 'لم يُسجَّل شيء.',
  'No connection — your recording is saved. It will be transcribed and saved among your notes as soon as you are back online.':
    'لا اتصال، وتسجيلك محفوظ. سيُحوَّل إلى نص ويُحفظ بين ملاحظاتك فور عودة الاتصال.',
  'That piece would not transcribe. Your recording is saved and the rest is still going through.':
    'تعذّر تحويل هذا الجزء إلى نص. تسجيلك محفوظ، وما زالت بقيته تُحوَّل.',
  'That recording was too long to accept in one piece. It is saved, and the pieces that will go through are still being transcribed.':
    'كان هذا التسجيل أطول مما يُقبل دفعة واحدة. هو محفوظ، وما زالت الأجزاء المقبولة منه تُحوَّل إلى نص.',
  'That note could not be saved — it is on your clipboard.': 'تعذّر حفظ هذه الملاحظة، وهي في الحافظة.',
  'Still catching the last few seconds — they will be added to your clipboard.':
    'ما زالت الثواني الأخيرة تُحوَّل إلى نص، وستُضاف إلى الحافظة.',
  'Still catching that one — it will be typed here when it comes back, or copied if you have moved on.':
    'ما زال هذا يُحوَّل إلى نص. سيُكتب هنا عند وصوله، أو يُنسخ إن انتقلت إلى مكان آخر.',
  'The last few seconds did not transcribe — {reason}': 'تعذّر تحويل الثواني الأخيرة إلى نص: {reason}',
  'Delivered from the live preview — offline. The full transcript will be copied to your clipboard once you are back online.':
    'كُتب النص من المعاينة المباشرة لانقطاع الاتصال. سيُنسخ النص الكامل إلى الحافظة فور عودته.',
  'Delivered from the live preview — {reason}': 'كُتب النص من المعاينة المباشرة: {reason}',
  'Could not translate to {language}.': 'تعذّرت الترجمة إلى {language}.',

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

  // A dictation that came back later.
  '{label} — from what you said {ago}.': '{label} — مما قلته {ago}.',
  'Your dictation came back — {words}, typed where you left off.': 'عاد إملاؤك ({words}) وكُتب حيث توقفت.',
  'Recovered what you said {ago}, and copied it. Paste it where you want it.':
    'استُعيد ما أمليته {ago} ونُسخ. الصقه حيث تريد.',
  'Recovered {count} dictations, and copied them. Paste them where you want them.':
    'استُعيدت إملاءاتك ({count}) ونُسخت. الصقها حيث تريد.',
  'a moment ago': 'قبل لحظات',
  'a minute ago': 'قبل دقيقة',
  '{n} minutes ago': 'قبل {n} دقيقة',
  'an hour ago': 'قبل ساعة',
  '{n} hours ago': 'قبل {n} ساعة',
};
