// What is said of meetings, in Arabic.
export default {
  // What became of a press.
  'There is no meeting open.': 'لا اجتماع مفتوحًا.',
  'That meeting is gone.': 'لم يعد هذا الاجتماع موجودًا.',
  'That meeting is no longer saved.': 'لم يعد هذا الاجتماع محفوظًا.',
  'That task is gone.': 'لم تعد هذه المهمة موجودة.',
  'That draft is gone.': 'لم تعد هذه المسودة موجودة.',
  'Nothing here is ready to assign.': 'لا شيء هنا جاهز للإسناد.',
  'Say where this task goes first.': 'حدد وجهة هذه المهمة أولًا.',
  'Assigned to {name} in {service}': 'أُسندت إلى {name} في {service}',
  'Assigned 1 task': 'أُسندت مهمة واحدة',
  'Assigned {count} tasks': 'المهام المسندة: {count}',
  'Assigned {done}, {failed} could not be. {reason}': 'أُسند {done} وتعذر إسناد {failed}. {reason}',
  'an issue': 'مهمة',
  'Filed as {key} in Linear for {name}': 'سُجلت في Linear باسم {key} وأُسندت إلى {name}',
  'Filed as {key} in Linear — assign it to {name} there':
    'سُجلت في Linear باسم {key} — أسندها إلى {name} هناك',
  'Scheduled for {date}': 'جُدولت في {date}',
  'No date for this one — say when, or pick one.': 'لا موعد لهذه المهمة — اذكر موعدًا أو اختر واحدًا.',
  'That is not a date Dorvane can use.': 'هذا ليس تاريخًا يمكن أن يستخدمه Dorvane.',
  'Who is {name} in {service}?': 'من هو {name} في {service}؟',
  'Pick who {name} is in {service}': 'حدد من هو {name} في {service}',

  // What was sent.
  'There is no recap to send.': 'لا رسالة خلاصة لإرسالها.',
  'Nobody to send it to yet.': 'لا أحد لإرسالها إليه بعد.',
  'Recap sent to 1 person': 'أُرسلت الخلاصة إلى شخص واحد',
  'Recap sent to {count} people': 'أُرسلت الخلاصة، وعدد من وصلتهم: {count}',
  'A draft of the recap was made. It goes out when you send it there.':
    'أُنشئت مسودة للخلاصة. ولا تخرج حتى ترسلها من هناك.',
  'Sent from your Gmail to 1 person': 'أُرسلت من Gmail الخاص بك إلى شخص واحد',
  'Sent from your Gmail to {count} people': 'أُرسلت من Gmail الخاص بك، وعدد من وصلتهم: {count}',
  'Sent in Slack, as you.': 'أُرسلت في Slack باسمك.',
  'That one has already gone.': 'أُرسلت هذه من قبل.',
  'That draft was dismissed.': 'استُبعدت هذه المسودة.',
  'Opened in Gmail. It sends when you press Send there.': 'فُتحت في Gmail. تُرسل حين تضغط «إرسال» هناك.',
  'Opened in Gmail — add {names}, read it, and send from there.':
    'فُتحت في Gmail — أضف {names}، واقرأها، ثم أرسلها من هناك.',
  'Copied. Slack is open — paste it there.': 'نُسخت. Slack مفتوح — الصقها فيه.',
  'Copied. Slack is open — paste it to {name}.': 'نُسخت. Slack مفتوح — الصقها في رسالة إلى {name}.',
  'Which repository? Type owner/name on the draft first.': 'في أي مستودع؟ اكتب owner/name في المسودة أولًا.',
  'Issue opened in {name}.': 'فُتحت المشكلة في {name}.',

  // What a service refused.
  'Notion is not set up for meeting tasks. Add its MCP server in Settings.':
    'لم يُعدّ Notion لمهام الاجتماعات. أضف خادم MCP الخاص به من «الإعدادات».',
  '{service} is not connected here. Ask the agent to do it — it uses {service} in your own browser.':
    '{service} غير متصل هنا. اطلب ذلك من الوكيل — فهو يستخدم {service} في متصفحك أنت.',
  'Gmail is not connected here. Ask the agent to send it — it uses Gmail in your own browser.':
    'Gmail غير متصل هنا. اطلب من الوكيل إرسالها — فهو يستخدم Gmail في متصفحك أنت.',
  'Google Calendar is not connected here. Ask the agent to put it on your calendar — it uses Google Calendar in your own browser.':
    'تقويم Google غير متصل هنا. اطلب من الوكيل إضافتها إلى تقويمك — فهو يستخدم تقويم Google في متصفحك أنت.',
  '{service} is not connected any more. Ask the agent to do it — it uses {service} in your own browser.':
    'لم يعد {service} متصلًا. اطلب ذلك من الوكيل — فهو يستخدم {service} في متصفحك أنت.',
  '{service} is busy right now. Try again in a minute.': '{service} مشغول الآن. حاول مرة أخرى بعد دقيقة.',
  '{service} did not take it.': 'لم يقبلها {service}.',
  '{service} said: {reason}': 'ردّ {service}: {reason}',
  'Slack said {reason}.': 'ردّ Slack: {reason}.',
  '"{address}" is not an email address.': '«{address}» ليس عنوان بريد إلكتروني.',
  'No Slack name saved for them.': 'لا اسم محفوظًا له في Slack.',
  '"{name}" matches {count} people in Slack.': '«{name}» يطابق أكثر من شخص في Slack، وعددهم: {count}.',
  'Nobody called "{name}" in your Slack.': 'لا أحد باسم «{name}» في Slack لديك.',
  'Linear has no team to file this in.': 'لا فريق في Linear لتسجيلها فيه.',
  'Your Linear has {count} teams, and Dorvane only files into a workspace with one. Assign this one in Linear.':
    'عدد الفرق في Linear لديك: {count}، ولا يسجل Dorvane إلا في مساحة عمل بفريق واحد. أسند هذه في Linear.',

  // The transcript and the summary.
  'Applied from here on.': 'يسري من الآن فصاعدًا.',
  'Transcribed again.': 'أُعيد تدوين النص.',
  'Transcribed again. One part of the recording could not be read, so the old text stays there.':
    'أُعيد تدوين النص. تعذرت قراءة جزء واحد من التسجيل، فبقي نصه القديم.',
  'Transcribed again. {count} parts of the recording could not be read, so the old text stays there.':
    'أُعيد تدوين النص. تعذرت قراءة أجزاء من التسجيل عددها {count}، فبقي نصها القديم.',
  'The meeting could not be transcribed again.': 'تعذرت إعادة تدوين الاجتماع.',
  'The meeting is being transcribed already. Try again when it is done.':
    'يجري تدوين الاجتماع بالفعل. حاول مرة أخرى حين ينتهي.',
  'The audio for this meeting was not kept, so it cannot be transcribed again. Future meetings will use the language you just chose.':
    'لم يُحفظ صوت هذا الاجتماع، فلا يمكن تدوينه من جديد. ستستخدم الاجتماعات القادمة اللغة التي اخترتها الآن.',
  'That was already their name.': 'كان هذا اسمه بالفعل.',
  'Incognito is on, so nothing was renamed.': 'الوضع الخفي مفعّل، لذا لم يتغير أي اسم.',
  'a speaker needs a name': 'لا بد للمتحدث من اسم',
  'that speaker is not in this meeting': 'هذا المتحدث ليس في هذا الاجتماع',
  'Renamed 1 part of the transcript.': 'تغير الاسم في جزء واحد من النص.',
  'Renamed {count} parts of the transcript.': 'تغير الاسم في أجزاء من النص عددها {count}.',
  'Merged into {name} — 1 part of the transcript now say so.':
    'دُمج مع {name} — وتغير الاسم في جزء واحد من النص.',
  'Merged into {name} — {count} parts of the transcript now say so.':
    'دُمج مع {name} — وتغير الاسم في أجزاء من النص عددها {count}.',
  'Summary rewritten': 'أُعيدت كتابة الملخص',
  "The summary couldn't be written just now. Nothing else in the meeting changed.":
    'تعذرت كتابة الملخص الآن. ولم يتغير شيء آخر في الاجتماع.',
  'There is no summary to read yet.': 'لا ملخص لقراءته بعد.',
  "The summary couldn't be read aloud.": 'تعذرت قراءة الملخص بصوت عالٍ.',
  'Reading the summary': 'جارٍ قراءة الملخص',
  'Came up on {date}': 'ذُكر في {date}',
  'Came up before': 'ذُكر من قبل',
  'Who was {name}? The call named a voice there but not clearly enough to be sure.':
    'من كان {name}؟ ذكرت المكالمة اسمًا لهذا الصوت، لكن ليس بوضوح كافٍ للتأكد.',
  'Who was {name}? Dorvane could not tell who was speaking, so their words are unattributed.':
    'من كان {name}؟ لم يستطع Dorvane معرفة المتحدث، لذا بقي كلامه دون اسم.',

  // What went wrong while it was recorded or written up.
  'What is said is kept.': 'ما يُقال محفوظ.',
  'Nothing of this meeting is kept, because of Incognito.': 'لا يُحفظ شيء من هذا الاجتماع بسبب الوضع الخفي.',
  'Nothing of this meeting was kept, because of Incognito.': 'لم يُحفظ شيء من هذا الاجتماع بسبب الوضع الخفي.',
  'Some words of this meeting are missing: {reason}.': 'تنقص بعض كلمات هذا الاجتماع: {reason}.',
  'Some words of this meeting are missing: a piece of it could not be transcribed.':
    'تنقص بعض كلمات هذا الاجتماع: تعذر تدوين جزء منه.',
  'The meeting was recorded but could not be analysed. The transcript is saved.':
    'سُجل الاجتماع لكن تعذر تحليله. النص محفوظ.',
  'The meeting could not be written up.': 'تعذرت كتابة ملخص الاجتماع.',
  'This meeting could not be saved. Check that the disk is not full.':
    'تعذر حفظ هذا الاجتماع. تأكد من أن القرص غير ممتلئ.',
  'System audio could not be captured, so only your side of the call is being transcribed.':
    'تعذر التقاط صوت الجهاز، لذا يُدوَّن كلامك وحدك في المكالمة.',
  'The microphone was lost, so only the call is being transcribed from here on.':
    'انقطع الميكروفون، لذا يُدوَّن كلام الطرف الآخر وحده من الآن.',
  'The sound of the call was lost, so only your side is being transcribed from here on.':
    'انقطع صوت المكالمة، لذا يُدوَّن كلامك وحدك من الآن.',
  'The microphone changed. You are being transcribed with another one from here on.':
    'تغيّر الميكروفون. يُدوَّن كلامك بميكروفون آخر من الآن.',
  "Dorvane couldn't read who's in this call — add the names yourself.":
    'لم يستطع Dorvane قراءة أسماء المشاركين في المكالمة — أضفها بنفسك.',

  'Recording — your microphone only': 'يُسجَّل ميكروفونك وحده',
  'Could not record': 'تعذر التسجيل',
  'The recorder stopped working.': 'توقف المسجل عن العمل.',

  // The user's own voice.
  'Nothing was recorded. Check the microphone and try again.': 'لم يُسجَّل شيء. افحص الميكروفون وحاول مرة أخرى.',
  'Dorvane could not get its voice models ready — check the connection and try again. Meetings still work without this.':
    'تعذر على Dorvane تجهيز نماذج الصوت. تحقق من الاتصال وحاول مرة أخرى. تعمل الاجتماعات من دونها.',
  'It sounded like more than one voice, or a lot of background noise. Try again somewhere quieter, with only you talking.':
    'بدا أن هناك أكثر من صوت، أو ضوضاء كثيرة. حاول مرة أخرى في مكان أهدأ، على أن تتكلم وحدك.',
  'Got it — Dorvane will know your voice in meetings.': 'تم. سيعرف Dorvane صوتك في الاجتماعات.',
  'That did not work. Try once more.': 'لم ينجح ذلك. حاول مرة أخرى.',
  'That was {seconds} seconds of speech — Dorvane needs about {least}. Read the sentence again, a little slower.':
    'مدة كلامك {seconds} ثانية، ويحتاج Dorvane إلى نحو {least}. اقرأ الجملة مرة أخرى ببطء أكثر قليلًا.',

  // Notes without a call, and how far a write-up is.
  '{app} call — take notes?': 'مكالمة {app}. هل أدوّن الملاحظات؟',
  'Take notes?': 'هل أدوّن الملاحظات؟',
  Ready: 'جاهز',
  'Ready — {status}': 'جاهز — {status}',
  'Dorvane is already taking notes.': 'يدوّن Dorvane الملاحظات بالفعل.',
  'Sign in to Dorvane first — then notes start with one press.':
    'سجّل الدخول إلى Dorvane أولًا — ثم يبدأ التدوين بضغطة واحدة.',
  'Update Dorvane first — then notes start with one press.': 'حدّث Dorvane أولًا — ثم يبدأ التدوين بضغطة واحدة.',
  'Taking notes — everything said near your microphone is being written down.':
    'جارٍ تدوين الملاحظات — يُكتب كل ما يقال قرب الميكروفون.',
  'Recording. Nothing is written down until a speech provider is set.':
    'جارٍ التسجيل. لا يُدوَّن شيء إلى أن يُعدّ مزوّد للكلام.',
  'Notes could not start. Check the microphone and try again.':
    'تعذر بدء التدوين. افحص الميكروفون وحاول مرة أخرى.',
  'Nothing is being recorded right now.': 'لا شيء يُسجَّل الآن.',
  'The live transcript is open.': 'النص المباشر مفتوح.',
  'The live transcript is open, on your screen only.': 'النص المباشر مفتوح، على شاشتك فقط.',
  'Recording deleted': 'حُذف التسجيل',
  'Recording stopped. It is deleted as soon as the list of meetings can be written.':
    'توقف التسجيل، ويُحذف فور أن تتاح الكتابة في قائمة الاجتماعات.',
  'This meeting is deleted as soon as the list of meetings can be written.':
    'يُحذف هذا الاجتماع فور أن تتاح الكتابة في قائمة الاجتماعات.',
  'This meeting was too short to summarise — 1 word was recorded.':
    'كان هذا الاجتماع أقصر من أن يُلخَّص — سُجلت كلمة واحدة.',
  'This meeting was too short to summarise — {count} words were recorded.':
    'كان هذا الاجتماع أقصر من أن يُلخَّص — عدد الكلمات المسجلة: {count}.',
  'Transcribing the last of it': 'جارٍ تدوين آخر ما قيل',
  'Transcribing again': 'جارٍ التدوين من جديد',
  'Telling the voices apart': 'جارٍ التمييز بين الأصوات',
  '{what} — {percent}%': '{what} — {percent}%',
  'Reading the whole transcript for names': 'جارٍ البحث عن الأسماء في النص كله',
  'Correcting 1 section': 'جارٍ تصحيح النص',
  'Correcting {count} sections': 'جارٍ تصحيح النص، وعدد أقسامه {count}',
  'Reading the transcript': 'جارٍ قراءة النص',
  'Reading part {part} of {count}': 'جارٍ قراءة الجزء {part} من {count}',
  'The language model has not answered yet': 'لم يجب النموذج اللغوي بعد',
  'Not everything could be transcribed yet. The sound is kept.': 'لم يمكن تدوين كل ما قيل بعد. الصوت محفوظ.',
  'Nothing could be transcribed yet. The sound is kept.': 'تعذّر تدوين شيء بعد. الصوت محفوظ.',
  'Pulling out the tasks': 'جارٍ استخراج المهام',
  'Marking up the transcript': 'جارٍ وضع العلامات على النص',
  'Working out what to ask': 'جارٍ تحديد ما يلزم السؤال عنه',
  'Checking what still holds': 'جارٍ التحقق مما بقي قائمًا',
  'Drafting the recap': 'جارٍ كتابة رسالة الخلاصة',
  'Writing the summary': 'جارٍ كتابة الملخص',
  '1 task': 'مهمة واحدة',
  '{count} tasks': 'المهام: {count}',
  'Nothing was committed to in this meeting.': 'لم يلتزم أحد بشيء في هذا الاجتماع.',
};
