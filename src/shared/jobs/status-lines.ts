// What a job says of itself, in Arabic. The Jobs page and the job's notices both show it.
export const ARABIC_JOB_LINES = {
  'Planned. Starting the first milestone.': 'وُضعت الخطة. تبدأ المرحلة الأولى.',
  'Working on "{title}" — {count} waiting on you': 'يعمل على «{title}» — {count} بانتظارك',
  'Working on "{title}"': 'يعمل على «{title}»',
  'Next: "{title}"': 'التالي: «{title}»',
  'Needs your answer: {question}': 'يحتاج إلى إجابتك: \u2068{question}\u2069',
  '1 action is ready — review': 'إجراء واحد ينتظر مراجعتك',
  '{count} actions are ready — review': 'إجراءات تنتظر مراجعتك: {count}',
  '{action} — review': 'ينتظر مراجعتك: {action}',
  'No mail integration is connected yet, so a reply cannot be seen. Answer the job yourself when it comes.':
    'لم يُربط البريد بعد، فلا يمكن رؤية الرد. أجب المهمة بنفسك حين يصل.',
  'Turn on "Watch Windows notifications" in Settings → Agent so this can wake up.':
    'شغّل «مراقبة إشعارات Windows» في الإعدادات ← الوكيل حتى تستأنف هذه المهمة عملها.',
  'Pages cannot be checked in this build.': 'لا يمكن فحص الصفحات في هذه النسخة.',
  'Waiting on {triggers}': 'ينتظر: {triggers}',
  'the language model, which is asked again {moment}. {why}': 'النموذج اللغوي، ويُسأل مجددًا {moment}. {why}',
  'the time — {moment}': 'الموعد: {moment}',
  '{date} at {time}': '{date} الساعة {time}',
  'a change to {path}': 'تغيّر {path}',
  'a file to appear at {path}': 'ظهور ملف في {path}',
  '{url} to show "{match}"': 'ظهور «{match}» في {url}',
  '{url} to change': 'تغيّر {url}',
  'a reply on "{thread}" from {from}': 'رد من {from} على «{thread}»',
  'a reply on "{thread}"': 'رد على «{thread}»',
  'a {app} notification': 'إشعار من {app}',
  'a notification': 'إشعار',
  '{notification} mentioning "{match}"': '{notification} يذكر «{match}»',
  'your answer': 'إجابتك',
  'something to happen': 'حدوث شيء',
  'A milestone failed and nothing else can run.': 'فشلت مرحلة ولا يمكن تشغيل شيء آخر.',
  'Stopped. Nothing more will run for this job.': 'توقفت. لن يعمل شيء آخر لهذه المهمة.',
  'Paused: you stopped the run for "{title}". Say "keep going" to carry on.':
    'متوقفة مؤقتًا: أوقفت العمل على «{title}». قل «واصل» للمتابعة.',
  'Paused: a run could not start ({reason}). Say "keep going" to try again.':
    'متوقفة مؤقتًا: تعذّر بدء العمل ({reason}). قل «واصل» للمحاولة مرة أخرى.',
  'Finished. Dorvane itself saw that every result is there, but did not check what is in it.':
    'اكتملت. رأى Dorvane بنفسه أن كل النتائج موجودة، لكنه لم يتحقق من محتواها.',
  'Finished.': 'اكتملت.',
  // Said by earlier versions, of jobs that are still listed.
  'Finished. There was no condition that Dorvane could check by itself.':
    'اكتملت. لم يكن فيها شرط يستطيع Dorvane التحقق منه بنفسه.',
  'Finished. Dorvane itself saw that {seen} of {total} results are there, but did not check what is in them.':
    'اكتملت. رأى Dorvane بنفسه أن {seen} من أصل {total} من النتائج موجودة، لكنه لم يتحقق من محتواها.',
  'Every milestone was proved, but not all of the job: {missing}.':
    'ثبتت كل المراحل، لكن لم تثبت المهمة كلها: {missing}.',
  '1 hour': 'ساعة واحدة',
  '{n} hours': '{n} س',
  '{n} minutes': '{n} د',
  'Paused: this job has spent its {used}. Say "keep going" to allow another {more}.':
    'متوقفة مؤقتًا: أنفقت المهمة ميزانيتها ({used}). قل «واصل» لتسمح بمبلغ {more} آخر.',
  'Paused: this job has used its {used} sends, posts and deletes. Say "keep going" to allow {more} more.':
    'متوقفة مؤقتًا: استهلكت المهمة حدّ الإرسال والنشر والحذف ({used}). قل «واصل» لزيادته بمقدار {more}.',
  'Paused: this job has used its {used} of working time. Say "keep going" to give it {more} more.':
    'متوقفة مؤقتًا: استهلكت المهمة وقت عملها ({used}). قل «واصل» لزيادته بمقدار {more}.',
};
