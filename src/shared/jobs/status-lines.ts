// What a job says of itself, in Arabic. The main process writes these lines: the braces stand for what it puts in. The
// Jobs page and the job's notices both show them.
export const ARABIC_JOB_LINES = {
  'Planned. Starting the first milestone.': 'وُضعت الخطة. تبدأ المرحلة الأولى.',
  'Working on "{title}" — {count} waiting on you': 'يعمل على «{title}» — {count} بانتظارك',
  'Working on "{title}"': 'يعمل على «{title}»',
  'Next: "{title}"': 'التالي: «{title}»',
  'Needs your answer: {question}': 'يحتاج إلى إجابتك: {question}',
  'Waiting on {triggers}': 'ينتظر {triggers}',
  'A milestone failed and nothing else can run.': 'فشلت مرحلة ولا يمكن تشغيل شيء آخر.',
  'Stopped. Nothing more will run for this job.': 'توقفت. لن يعمل شيء آخر لهذه المهمة.',
  'Paused: you stopped the run for "{title}". Say "keep going" to carry on.':
    'متوقفة مؤقتًا: أوقفت العمل على «{title}». قل «واصل» للمتابعة.',
  'Paused: a run could not start ({reason}). Say "keep going" to try again.':
    'متوقفة مؤقتًا: تعذّر بدء العمل ({reason}). قل «واصل» للمحاولة مرة أخرى.',
  'Finished. Dorvane itself saw that every result is there, but did not check what is in it.':
    'اكتملت. رأى Dorvane بنفسه أن كل النتائج موجودة، لكنه لم يتحقق من محتواها.',
  'Finished. There was no condition that Dorvane could check by itself.':
    'اكتملت. لم يكن فيها شرط يستطيع Dorvane التحقق منه بنفسه.',
  'Finished. Dorvane itself saw that {seen} of {total} results are there, but did not check what is in them.':
    'اكتملت. رأى Dorvane بنفسه أن {seen} من أصل {total} من النتائج موجودة، لكنه لم يتحقق من محتواها.',
  'Every milestone was proved, but not all of the job: {missing}.':
    'ثبتت كل المراحل، لكن لم تثبت المهمة كلها: {missing}.',
  'Paused: this job has used its {used} hours of working time. Say "keep going" to give it {more} hours more.':
    'متوقفة مؤقتًا: استهلكت المهمة وقت عملها بالساعات ({used}). قل «واصل» لزيادته بمقدار {more}.',
  'Paused: this job has spent its {used}. Say "keep going" to allow another {more}.':
    'متوقفة مؤقتًا: أنفقت المهمة ميزانيتها ({used}). قل «واصل» لتسمح بمبلغ {more} آخر.',
  'Paused: this job has used its {used} sends, posts and deletes. Say "keep going" to allow {more} more.':
    'متوقفة مؤقتًا: استهلكت المهمة حدّ الإرسال والنشر والحذف ({used}). قل «واصل» لزيادته بمقدار {more}.',
  'Paused: this job has used its {used} of working time. Say "keep going" to give it {more} more.':
    'متوقفة مؤقتًا: استهلكت المهمة وقت عملها ({used}). قل «واصل» لزيادته بمقدار {more}.',
};
