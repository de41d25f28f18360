// What a run says of itself, in Arabic. The main process writes these sentences.
import { ARABIC_SCHEDULES } from '../routines/schedule.ts';
import { ARABIC_JOB_LINES } from '../../jobs/status-lines.ts';
import { STEP_ROWS } from '../step-texts.ts';

export const RUN_FAILURES: Readonly<Record<string, string>> = {
  ...STEP_ROWS,
  ...ARABIC_SCHEDULES,
  ...ARABIC_JOB_LINES,

  "Couldn't finish": 'تعذّر الإكمال',
  'Partly done': 'اكتمل جزء منها',
  Answered: 'أُجيب عنها',
  'Hit a limit': 'بلغت الحد',
  'Stopped by you': 'أوقفتها',
  'You said no': 'رفضتها',
  'In the background': 'في الخلفية',

  '{name} ({done} of {total} done)': '{name} (أُنجز {done} من {total})',
  '{name} ({n} actions done)': '{name} (الخطوات المنجزة: {n})',
  'Reply to {label}': 'الرد على {label}',
  '{label} asks: {question}': 'يسألك {label}: {question}',
  '{label} finished.': 'انتهى {label}.',
  '{label} did not finish.': 'لم يُكمل {label} عمله.',

  'Carrying on with the job.': 'أواصل المهمة.',
  'I am not sure which one you mean. Please answer it on its card.':
    'لست متأكدًا أيها تقصد. من فضلك أجب عنه في بطاقته.',
  'Sending them.': 'جارٍ إرسالها.',
  'Not sending them.': 'لن أرسلها.',
  'Done. Every time {when}, I will {then}.': 'تم. كلما {when}، سأنفّذ: {then}.',
  'Planning that as a job. It is on the Jobs page.': 'أخطط لها كمهمة، وتجدها في صفحة المهام.',
  "I'll keep going in the background, and tell you when it's done.": 'سأواصل في الخلفية، وأخبرك عندما أنتهي.',

  'I have lost the model that can see the screen, so I am working from text only.':
    'فقدت النموذج الذي يرى الشاشة، فأعمل بالنص وحده.',

  'Cancelled.': 'أُلغيت.',
  'Dorvane was closed before this was finished.': 'أُغلق Dorvane قبل أن تكتمل هذه المهمة.',
  'Your internet connection dropped, so I stopped here.': 'انقطع اتصالك بالإنترنت، فتوقفت هنا.',
  'That took too long, so I stopped. Try again?': 'استغرق ذلك وقتًا طويلًا فتوقفت. هل تحاول مرة أخرى؟',
  "I couldn't reach Dorvane. Check the connection and try again.":
    'تعذّر الوصول إلى Dorvane. تحقق من الاتصال وحاول مجددًا.',
  'Dorvane needs you to sign in again — Settings, then Account.':
    'يحتاج Dorvane إلى أن تسجّل الدخول من جديد: الإعدادات، ثم الحساب.',
  "I couldn't finish that. Try again?": 'تعذّر عليّ إكمال ذلك. هل تحاول مرة أخرى؟',
  "Dorvane's server needs an update before it can do this. Try again a little later.":
    'يحتاج خادم Dorvane إلى تحديث قبل أن يفعل ذلك. حاول لاحقًا.',
  "Dorvane's server refused this ({status}). Close and reopen Dorvane, and sign in again if it asks.":
    'رفض خادم Dorvane ذلك ({status}). أغلق Dorvane وافتحه من جديد، وسجّل الدخول إن طلب.',
  "The language model's provider takes no more calls for now: a limit of your plan is reached. Try again in a moment.":
    'لا يقبل مزوّد النموذج اللغوي طلبات أخرى الآن، فقد بلغت حدًّا من حدود خطتك. حاول مجددًا بعد قليل.',
  "The language model's provider failed ({status}). Try again in a moment.":
    'تعطّل مزوّد النموذج اللغوي ({status}). حاول مجددًا بعد قليل.',
  "The language model's provider refused the call ({status}): “{words}” Check it in Settings, then Agent.":
    'رفض مزوّد النموذج اللغوي الطلب ({status}): «{words}». راجعه في الإعدادات، ثم الوكيل.',
  'The language model does not answer.': 'النموذج اللغوي لا يجيب.',
  'No speech provider is set. Choose one in Settings, then Agent.':
    'لم يُضبط مزوّد للكلام. اختر واحدًا في الإعدادات، ثم الوكيل.',
  'No language model is set. Choose one in Settings, then Agent.':
    'لم يُضبط نموذج لغوي. اختر واحدًا في الإعدادات، ثم الوكيل.',
  'The provider refuses the key ({status}). Check it in Settings, then Agent.':
    'يرفض المزوّد المفتاح ({status}). راجعه في الإعدادات، ثم الوكيل.',
  'The provider does not know the model, or the address (404): “{words}” Check it in Settings, then Agent.':
    'لا يعرف المزوّد النموذج أو العنوان (404): «{words}». راجعه في الإعدادات، ثم الوكيل.',
  'The provider has no models at this address, which mostly ends in /v1 (404). Check it in Settings, then Agent.':
    'ليس لدى المزوّد نماذج على هذا العنوان، وغالبًا ما ينتهي بـ ‎/v1 (404). راجعه في الإعدادات، ثم الوكيل.',
  "The provider's address does not take calls ({status}). Check it in Settings, then Agent.":
    'لا يقبل عنوان المزوّد الطلبات ({status}). راجعه في الإعدادات، ثم الوكيل.',
  "The provider's address is not a web address. Check it in Settings, then Agent.":
    'عنوان المزوّد ليس عنوان ويب. راجعه في الإعدادات، ثم الوكيل.',
  "The language model's provider broke off its answer: “{words}”":
    'قطع مزوّد النموذج اللغوي إجابته: «{words}».',
  "The provider's account has no credit left. Check it in Settings, then Agent.":
    'نفد رصيد حسابك لدى المزوّد. راجعه في الإعدادات، ثم الوكيل.',
  "The provider's account has no credit left: “{words}” Check it in Settings, then Agent.":
    'نفد رصيد حسابك لدى المزوّد: «{words}». راجعه في الإعدادات، ثم الوكيل.',
  'A web page answered instead of the provider at {host}. Sign in to this network in your browser, or check the address in Settings, then Agent.':
    'أجابت صفحة ويب بدل المزوّد في {host}. سجّل الدخول إلى هذه الشبكة من متصفحك، أو راجع العنوان في الإعدادات، ثم الوكيل.',
  'The internet connection seems to be down: the provider at {host} could not be reached.':
    'يبدو أن اتصال الإنترنت مقطوع: تعذّر الوصول إلى المزوّد في {host}.',
  'The provider at {host} could not be reached: {reason}': 'تعذّر الوصول إلى المزوّد في {host}: {reason}',
  'the internet connection seems to be down.': 'يبدو أن اتصال الإنترنت مقطوع.',
  'the connection was refused.': 'رُفض الاتصال.',
  'the connection was cut part way through.': 'انقطع الاتصال في منتصفه.',
  'the connection timed out.': 'انتهت مهلة الاتصال.',
  'its certificate is not valid on this date. Check that the date of this computer is right.':
    'شهادته غير صالحة في هذا التاريخ. تأكد من أن تاريخ هذا الكمبيوتر صحيح.',
  'its certificate could not be verified. This network may want you to sign in, or a proxy or antivirus inspects the connection.':
    'لم يمكن التحقق من شهادته. ربما تطلب هذه الشبكة تسجيل الدخول، أو يفحص وكيل أو مضاد فيروسات الاتصال.',
  'the connection failed. Check the network.': 'فشل الاتصال. تحقق من الشبكة.',
  'The model kept replying with something I could not run.': 'ظل النموذج يردّ بما لا أستطيع تنفيذه.',
  'The model call failed: {reason}': 'فشل طلب النموذج: {reason}',
  'I stopped there.': 'توقفت عند ذلك.',
  'I kept going back to the same places without getting anywhere, so I stopped.':
    'ظللت أعود إلى الأماكن نفسها دون جدوى، فتوقفت.',
  'I keep trying the same thing and it keeps failing.': 'أكرر المحاولة نفسها وتفشل كل مرة.',
  'I stopped after {n} actions without finishing.': 'توقفت قبل أن أنتهي. عدد ما نفّذته: {n}.',
  'I spent {n} minutes on this without finishing.': 'أمضيت في ذلك {n} دقيقة دون أن أنتهي.',
  'I stopped here: I worked through two long stretches without finishing any part of the job.':
    'توقفت هنا: عملت مرحلتين طويلتين دون أن أكمل أي جزء من المهمة.',
  '{done} of {total} done.': 'اكتمل {done} من {total}.',
  '{done} of {total} done, still to do: {left}.': 'اكتمل {done} من {total}، وبقي: {left}.',
  '{done} of {total} steps succeeded.': 'نجح من الخطوات {done} من {total}.',

  'I could not finish this, and I have nothing to show for it.': 'لم أستطع إكمال هذا، وليس لديّ ما أعرضه منه.',
  'I cannot act on this computer right now. Nothing I could try would work, so I have stopped.':
    'لا أستطيع العمل على هذا الكمبيوتر الآن. لن تنجح أي محاولة، فتوقفت.',
  'Your browser is not open, or its helper has not connected.': 'متصفحك غير مفتوح، أو لم يتصل مساعده.',
  'The Windows helper is not running.': 'مساعد Windows لا يعمل.',
  'The pointer and the keyboard could not be used.': 'تعذّر استخدام المؤشر ولوحة المفاتيح.',
  'Connect your browser on the Integrations page, then ask me again.':
    'اربط متصفحك من صفحة التكاملات، ثم اطلب مني مجددًا.',
  'Something went wrong on my side, so I stopped. Try again?': 'حدث خطأ من جانبي، فتوقفت. هل تحاول مرة أخرى؟',

  // How far it had come
  'I did get: {items}.': 'أنجزت: {items}.',
  'Still to do: {items}.': 'بقي: {items}.',
  'Still to do: {items}, and more.': 'بقي: {items}، وغير ذلك.',
  'What I did: {items}.': 'ما فعلته: {items}.',
  'I had not finished any part of it yet.': 'لم أكن قد أكملت أي جزء منها بعد.',
  "What I couldn't do: {items}.": 'ما لم أستطع فعله: {items}.',
  '{item} (skipped: {reason})': '{item} (تُرك: {reason})',
  'confirm that {condition}': 'التأكد من هذا: {condition}',
  '; ': '؛ ',
  'and {n} more': 'وغير ذلك: {n}',
  'The last thing that went wrong: {reason}': 'آخر ما تعطّل: {reason}',
  'The last problem was: {reason}': 'آخر مشكلة كانت: {reason}',
  'Already done: {steps}.': 'أُنجز بالفعل: {steps}.',
  'This may have gone through, so look before it is done again: {steps}.':
    'ربما تمّ هذا، فتحقق قبل أن يُعاد: {steps}.',
  'Here is what I found before that:': 'هذا ما وجدته قبل ذلك:',
  'What I found:': 'ما وجدته:',
  'What I wrote down:': 'ما دوّنته:',
  'Tell me what to try differently.': 'أخبرني بما أجرّبه بطريقة أخرى.',
  'Tell me what to try differently and I will pick it up from here.':
    'أخبرني بما أجرّبه بطريقة أخرى وسأتابع من هنا.',

  // Where it keeps getting nowhere
  "I've gone {n} turns without getting anywhere.": 'لم أتقدم منذ فترة. عدد الخطوات دون نتيجة: {n}.',
  'I keep trying the same thing and getting the same result.': 'أكرر المحاولة نفسها وأحصل على النتيجة نفسها.',
  "I keep going back to places I've already looked.": 'أعود مرارًا إلى أماكن بحثت فيها من قبل.',
  "I've clicked {n} times without getting anywhere.": 'نقرت {n} مرات دون أن أصل إلى شيء.',
  'This has cost {cost} so far.': 'كلّف هذا {cost} حتى الآن.',
  "I'm on step {step} of {total}.": 'أنا في الخطوة {step} من {total}.',
  'Keep going?': 'هل أتابع؟',
  'Keep trying?': 'هل أواصل المحاولة؟',

  // What it adds to the model's answer
  'Nothing was changed.': 'لم يتغيّر شيء.',
  "I couldn't confirm that {condition}.": 'لم أستطع التأكد من هذا: {condition}.',
  'NOT VERIFIED: I could not confirm that the requested file was created, so I will not report this as finished.':
    'غير مؤكَّد: لم أستطع التأكد من إنشاء الملف المطلوب، فلن أقول إن هذا اكتمل.',

  // Plain requests that need no model
  'Paused.': 'أُوقف مؤقتًا.',
  'Playing.': 'يعمل الآن.',
  'Skipped.': 'انتقلت إلى المقطع التالي.',
  'Back to the start of that track.': 'عدت إلى بداية المقطع.',
  'Turned it up.': 'رفعت الصوت.',
  'Turned it down.': 'خفضت الصوت.',
  'Muted.': 'كتمت الصوت.',
  'Unmuted.': 'أعدت الصوت.',
  'Opened {name} and started playing.': 'فتحت {name} وبدأت التشغيل.',
  'Opened {name}.': 'فتحت {name}.',
  'Closed {name}.': 'أغلقت {name}.',
  'Opening it': 'جارٍ فتحه',
  'Opened your liked songs.': 'فتحت أغانيك المفضلة.',
  'Making your video': 'جارٍ إعداد الفيديو',
  "Your video is planned. It saves in the background and plays by itself when it's ready.":
    'خُطط الفيديو. يُحفظ في الخلفية، ويُعرض من تلقاء نفسه حين يجهز.',

  // What the program asks leave for, one file at a time
  'Save {name}?': 'هل تحفظ {name}؟',
  'Move {name}?': 'هل تنقل {name}؟',
  'Move to {bin} {name}?': 'هل تنقل {name} إلى {bin}؟',
  'Delete {name} permanently?': 'هل تحذف {name} نهائيًا؟',
  'Create {path} with {n} characters.': 'إنشاء {path} وفيه {n} حرف.',
  'Overwrite {path} with {n} characters.': 'استبدال محتوى {path} بنص من {n} حرف.',
  'Create {path} — {n} bytes.': 'إنشاء {path} بحجم {n} بايت.',
  'Overwrite {path} — {n} bytes.': 'استبدال محتوى {path} بحجم {n} بايت.',
  'Move {path} to {bin}.': 'نقل {path} إلى {bin}.',
  'Move {path} to {to}.': 'نقل {path} إلى {to}.',
  'Copy {path} to {to}.': 'نسخ {path} إلى {to}.',
  'Overwrite {path}.': 'استبدال {path}.',
  'Run the new voice command "{name}"?': 'هل تنفّذ الأمر الصوتي الجديد «{name}»؟',
  'Overwrite {path} with the filled form.': 'استبدال {path} بالنموذج بعد ملئه.',
  'Change {path}.': 'تغيير {path}.',
  'Change cells in {path}: {n}.': 'تغيير خلايا في {path}، وعددها {n}.',
  'A command would permanently delete {path} ({via}).': 'سيحذف أمرٌ {path} نهائيًا ({via}).',
  'A command would move {path} ({via}).': 'سينقل أمرٌ {path} إلى مكان آخر ({via}).',
  'A command would write to {path} ({via}).': 'سيكتب أمرٌ في {path} ({via}).',

  // Saving a task for later
  '{when}: “{task}” — shall I save that?': '{when}: «{task}» — هل أحفظ ذلك؟',
  'Saved "{name}"': 'حُفظ «{name}»',
  'I have not saved "{name}".': 'لم أحفظ «{name}».',
  '"{name}" waits under Scheduled until you switch it on.': '«{name}» تنتظر في «المجدولة» حتى تشغّلها.',
  '{summary}. It will only run when you ask.': '{summary}. لن تعمل إلا حين تطلب.',
  "{summary}. It runs {when}, and you'll find it under Scheduled and Jobs.":
    '{summary}. تعمل {when}، وتجدها في «المجدولة» و«المهام الطويلة».',
  "{summary}. First run {when}, and you'll find it under Scheduled and Jobs.":
    '{summary}. تعمل أول مرة {when}، وتجدها في «المجدولة» و«المهام الطويلة».',

  'Making your video: {title}': 'إنشاء الفيديو: {title}',
  'your video': 'فيديو بلا عنوان',
  'Your video is ready': 'الفيديو جاهز',
  'Your video is ready: {name} ({seconds} s).': 'الفيديو جاهز: {name} ‏({seconds} ث).',
  'Where you post it, write below it who made the music: {credit}':
    'حيث تنشره، اكتب أسفله صاحب الموسيقى: {credit}',
  'The music file could not be read, so the video has no music.':
    'تعذّرت قراءة ملف الموسيقى، فالفيديو بلا موسيقى.',
  'Its scenes are not whole: {reasons}.': 'بعض مشاهده ناقصة: {reasons}.',
  'Some words stand in another typeface, since theirs did not load.': 'بعض الكلمات بخط آخر، لأن خطها لم يُحمَّل.',
  '1 voice line could not be recorded.': 'تعذّر تسجيل جملة صوتية واحدة.',
  '{n} voice lines could not be recorded.': 'جمل صوتية تعذّر تسجيلها: {n}.',
  'Stopped.': 'أُوقف.',
  'The video could not be saved this time. Ask again and it tries once more.':
    'تعذّر حفظ الفيديو هذه المرة. اطلبه مجددًا لتُعاد المحاولة.',
};
