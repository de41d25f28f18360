// Learning a job that the user shows: on the Jobs page, on Home and in its own window.

export default {
  'Start a session while you work. Dorvane records app and window titles, sparse mouse clicks and movement, active-window screenshots, and narration you dictate. It does not record keystrokes. Review every item, including screenshots, before sending; private and banking windows are excluded. Procedures return to you as drafts, and are kept on this computer, for you alone, if you save them. Test them yourself before scheduling unattended work.':
    'ابدأ جلسة وأنت تعمل. يسجّل Dorvane أسماء التطبيقات وعناوين النوافذ، وقليلًا من نقرات الفأرة وحركتها، وصورًا للنافذة النشطة، وما تمليه من شرح. ولا يسجّل ضغطات المفاتيح. راجع كل عنصر، بما فيه الصور، قبل الإرسال؛ والنوافذ الخاصة والبنكية مستثناة. تعود إليك الإجراءات مسودات، وتُحفظ لك وحدك على هذا الكمبيوتر إن شئت. جرّبها بنفسك قبل أن تجدول عملًا بلا إشراف.',
  'Review the session in the floating panel.': 'راجع الجلسة في اللوحة العائمة.',
  Listening: 'جارٍ الاستماع',
  'Stop and review': 'أوقف وراجع',
  'Start learning': 'ابدأ التعلّم',
  'Listen while I work': 'استمع وأنا أعمل',
  "Your microphone and the computer's own audio — talk it through, or play a voice note that explains the job. Transcribed into the session for your review; never kept as a recording.":
    'الميكروفون وصوت الكمبيوتر نفسه: اشرح ما تفعله، أو شغّل رسالة صوتية تشرح العمل. يُكتب نصًّا في الجلسة لتراجعه، ولا يُحفظ تسجيلًا أبدًا.',
  'Add a brief: the job, references and situations': 'أضف نبذة: العمل والمراجع والحالات',
  'Hide the brief': 'أخفِ النبذة',
  'The job, in your words': 'العمل بكلماتك',
  'Every morning I match the Stripe payouts against the invoices sheet.':
    'كل صباح أطابق دفعات Stripe بجدول الفواتير.',
  'References: links, files, examples to follow': 'المراجع: روابط وملفات وأمثلة يُحتذى بها',
  "The invoices sheet on the Desktop; last month's report as the example.":
    'جدول الفواتير على سطح المكتب، وتقرير الشهر الماضي مثالًا.',
  'Situations and exceptions': 'الحالات والاستثناءات',
  "If a payout is missing, email finance; never edit last month's tab.":
    'إن نقصت دفعة فراسل المالية، ولا تعدّل ورقة الشهر الماضي أبدًا.',
  'That did not work. Try again.': 'لم ينجح ذلك. حاول مرة أخرى.',
  'Learning your job': 'يتعلّم عملك',
  'Review your learning session': 'راجع جلسة التعلّم',
  "Uncheck anything you do not want sent. Only checked items go to Dorvane's AI service to draft procedures. Selected screenshots may contain visible chat or document content. Dorvane does not retain the raw session after processing.":
    'أزل العلامة عما لا تريد إرساله. لا يذهب إلى خدمة الذكاء الاصطناعي في Dorvane لصياغة الإجراءات إلا ما عليه علامة. قد تُظهر الصور المختارة محادثات أو مستندات. ولا يحتفظ Dorvane بالجلسة الخام بعد معالجتها.',
  'Uncheck anything you do not want sent. Only checked items go to your language model, which drafts the procedures. Selected screenshots may contain visible chat or document content.':
    'أزل العلامة عما لا تريد إرساله. لا يذهب إلى نموذجك اللغوي، الذي يصوغ الإجراءات، إلا ما عليه علامة. قد تُظهر الصور المختارة محادثات أو مستندات.',
  'App and window': 'التطبيق والنافذة',
  'Your narration': 'شرحك',
  'Pointer action': 'حركة المؤشر',
  'Active window screenshot': 'صورة النافذة النشطة',
  click: 'نقرة',
  move: 'حركة',
  scroll: 'تمرير',
  'left click': 'نقرة يسرى',
  'right click': 'نقرة يمنى',
  'middle click': 'نقرة وسطى',
  'There is no captured evidence to review.': 'لا يوجد ما يُراجع.',
  'Delete session': 'احذف الجلسة',
  'Send selected': 'أرسل المحدد',
  'Preparing skill drafts…': 'جارٍ إعداد مسودات المهارات…',
  'Reading the selected evidence and preparing private skill drafts…':
    'جارٍ قراءة ما اخترته وإعداد مسودات مهارات خاصة…',
  'Review learned procedures': 'راجع الإجراءات المتعلَّمة',
  'These are drafts from the evidence you approved. Saving keeps a skill on this computer, for you alone, and lets Dorvane use it in matching tasks. Run it yourself and check the result before you create an unattended schedule.':
    'هذه مسودات مما وافقت عليه. يبقي الحفظ المهارة لك وحدك على هذا الكمبيوتر، ويتيح لـ Dorvane استخدامها في المهام المناسبة. شغّلها بنفسك وتحقق من النتيجة قبل أن تنشئ جدولًا بلا إشراف.',
  'Dorvane could not identify a repeatable procedure from this session. Add narration and record another pass if needed.':
    'لم يجد Dorvane في هذه الجلسة إجراءً يتكرر. أضف شرحًا وسجّل مرة أخرى إن لزم.',
  'Dorvane could not identify a repeatable procedure from this session. Add narration or record another pass if needed.':
    'لم يجد Dorvane في هذه الجلسة إجراءً يتكرر. أضف شرحًا أو سجّل مرة أخرى إن لزم.',
  'Use when': 'تُستخدم حين',
  'Matching words': 'الكلمات المطابقة',
  'Save private skill': 'احفظ مهارة خاصة',
  'Saved privately': 'حُفظت لك وحدك',
  'Saved privately as {title}.': 'حُفظت لك وحدك باسم {title}.',
  'Daily plan saved for {time}. It will ask before each action that changes anything.':
    'حُفظت الخطة اليومية للساعة {time}. ستسألك قبل كل إجراء يغيّر شيئًا.',
  'Practice now — I watch, it asks before each step': 'جرّب الآن: أنا أراقب، وهو يسأل قبل كل خطوة',
  'I ran this skill myself and checked the result. I want a daily plan that asks me before every action that changes anything.':
    'شغّلت هذه المهارة بنفسي وتحققت من النتيجة. أريد خطة يومية تسألني قبل كل إجراء يغيّر شيئًا.',
  'Start every day at': 'ابدأ كل يوم في',
  'Create daily plan': 'أنشئ خطة يومية',
  'Daily plan saved': 'حُفظت الخطة اليومية',
  'The skill could not be saved.': 'تعذّر حفظ المهارة.',
  'The daily plan could not be scheduled.': 'تعذّرت جدولة الخطة اليومية.',
  'The daily plan could not be saved.': 'تعذّر حفظ الخطة اليومية.',
  Done: 'تم',
  'Record my job': 'سجّل عملي',
  'Stop recording my job': 'أوقف تسجيل عملي',
  'Learn my job is on Windows for now.': '«تعلّم عملي» متاح على Windows حاليًا.',
  'Finish reviewing the previous Learn session first.': 'أنهِ مراجعة جلسة التعلّم السابقة أولًا.',
  'Already learning.': 'يتعلّم بالفعل.',
  'Not learning.': 'لا يتعلّم الآن.',
  'Review the session before sending it.': 'راجع الجلسة قبل إرسالها.',
  'Learning. Work as you normally do, and say what you are doing when it helps.':
    'يتعلّم. اعمل كعادتك، وقل ما تفعله حين يفيد.',
  'Learning and listening. Work as you normally do, talk it through, and play any voice note that explains the job.':
    'يتعلّم ويستمع. اعمل كعادتك واشرح ما تفعله، وشغّل أي رسالة صوتية تشرح العمل.',
  'Review the captured apps, narration and pointer actions. Remove anything you do not want to send.':
    'راجع التطبيقات والشرح وحركات المؤشر. أزل ما لا تريد إرساله.',
  'There is no session waiting for review.': 'لا توجد جلسة تنتظر المراجعة.',
  'Review each procedure. Save only the ones you recognize and want Dorvane to use.':
    'راجع كل إجراء. احفظ فقط ما تعرفه وتريد أن يستخدمه Dorvane.',
  'The session could not be processed. Try again later.': 'تعذّرت معالجة الجلسة. حاول لاحقًا.',
  'Dorvane could not reach its server. The session was not sent.':
    'لم يصل Dorvane إلى خادمه. لم تُرسل الجلسة.',
  'Save the private skill before scheduling it.': 'احفظ المهارة الخاصة قبل جدولتها.',
  'Choose a valid local start time.': 'اختر وقت بدء محليًّا صحيحًا.',
};
