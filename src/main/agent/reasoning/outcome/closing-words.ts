// What a run itself says of how it ended, in the language of the interface. What the model wrote stays as it is.
import { wordedBy } from '../../../core/store/interface-words.ts';

/** The braces stand for what is put into a sentence. One that could match another comes after it. */
export const closingWords = wordedBy({
  // The model failed
  'Your internet connection dropped, so I stopped here.': 'انقطع اتصالك بالإنترنت، فتوقفت هنا.',
  'That took too long, so I stopped. Try again?': 'استغرق ذلك وقتًا طويلًا، فتوقفت. هل تحاول مرة أخرى؟',
  "I couldn't reach Dorvane. Check the connection and try again.":
    'تعذّر الوصول إلى Dorvane. تحقق من الاتصال وحاول مرة أخرى.',
  'Dorvane needs you to sign in again — Settings, then Account.':
    'يحتاج Dorvane إلى أن تسجّل الدخول من جديد — «الإعدادات» ثم «الحساب».',
  "I couldn't finish that. Try again?": 'لم أتمكن من إنهاء ذلك. هل تحاول مرة أخرى؟',
  "Dorvane's server needs an update before it can do this. Try again a little later.":
    'يحتاج خادم Dorvane إلى تحديث قبل أن يستطيع فعل ذلك. حاول مرة أخرى بعد قليل.',
  "Dorvane's server refused this ({status}). Close and reopen Dorvane, and sign in again if it asks.":
    'رفض خادم Dorvane هذا الطلب ({status}). أغلق Dorvane وافتحه من جديد، وسجّل الدخول إن طلب ذلك.',
  'Sign in to Dorvane and agree to the data policy first.':
    'سجّل الدخول إلى Dorvane ووافق على سياسة البيانات أولًا.',
  'The model kept replying with something I could not run.': 'ظل النموذج يردّ بما لا أستطيع تنفيذه.',
  'The model call failed: {reason}': 'فشل استدعاء النموذج: {reason}',

  // The user's own provider
  "The language model's provider takes no more calls for now: a limit of your plan is reached. Try again in a moment.":
    'لا يقبل مزوّد نموذج اللغة مزيدًا من الطلبات الآن: بلغت حدًّا من حدود خطتك. حاول مرة أخرى بعد لحظات.',
  "The language model's provider failed ({status}). Try again in a moment.":
    'تعطّل مزوّد نموذج اللغة ({status}). حاول مرة أخرى بعد لحظات.',
  "No language model is set. Set {variables} in {file} in Dorvane's data folder.":
    'لم يُحدَّد نموذج لغة. اضبط {variables} في الملف {file} في مجلد بيانات Dorvane.',
  "The provider refused the call ({status}). Set {variable} in {file} in Dorvane's data folder.":
    'رفض المزوّد الطلب ({status}). اضبط {variable} في الملف {file} في مجلد بيانات Dorvane.',
  "The provider's address is not a web address. Set {variable} in {file} in Dorvane's data folder.":
    'عنوان المزوّد ليس عنوان ويب. اضبط {variable} في الملف {file} في مجلد بيانات Dorvane.',
  'The provider at {host} could not be reached ({reason}).': 'تعذّر الوصول إلى المزوّد على {host} ({reason}).',

  // Where the work stands
  'Tell me what to try differently and I will pick it up from here.':
    'قل لي ما أجرّبه بطريقة أخرى وسأكمل من هنا.',
  'Tell me what to try differently.': 'قل لي ما أجرّبه بطريقة أخرى.',
  'Here is what I found before that:\n{found}': 'هذا ما وجدته قبل ذلك:\n{found}',
  'I did get: {items}.': 'أنجزت: {items}.',
  'Still to do: {items}, and more.': 'ما زال باقيًا: {items}، وغير ذلك.',
  'Still to do: {items}.': 'ما زال باقيًا: {items}.',
  'The last thing I did was: {step}. Check that it went through before sending it again.':
    'آخر ما فعلته: {step}. تأكد من أنه وصل قبل إرساله مرة أخرى.',
  'What I found: {notes}': 'ما وجدته: {notes}',
  'What I wrote down: {notes}': 'ما دوّنته: {notes}',
  'The last problem was: {problem}': 'آخر مشكلة كانت: {problem}',
  'What I did: {items}.': 'ما أنجزته: {items}.',
  'I had not finished any part of it yet.': 'لم أكن قد أنهيت أي جزء منه بعد.',
  "What I couldn't do: {items}.": 'ما لم أستطع فعله: {items}.',
  'The last thing that went wrong: {problem}': 'آخر ما تعطّل: {problem}',
  '{done} of {total} done, still to do: {items}.': 'اكتمل {done} من {total}، وما زال باقيًا: {items}.',
  '{done} of {total} done.': 'اكتمل {done} من {total}.',
  '{done} of {total} steps succeeded.': 'نجحت {done} من {total} خطوات.',

  // Why it stopped
  'I stopped there.': 'توقفت هناك.',
  'I stopped here: I worked through two long stretches without finishing any part of the job.':
    'توقفت هنا: عملت فترتين طويلتين دون إنهاء أي جزء من المهمة.',
  'I stopped after {count} actions without finishing.': 'توقفت بعد {count} من الإجراءات دون أن أنتهي.',
  'I spent {minutes} minutes on this without finishing.': 'قضيت {minutes} من الدقائق في هذا دون أن أنتهي.',
  'I could not finish this, and I have nothing to show for it.': 'لم أتمكن من إنهاء هذا، وليس لدي ما أعرضه.',
  'You said no, so I changed nothing.': 'قلت لا، فلم أغيّر شيئًا.',
  "I couldn't confirm that {conditions}.": 'لم أتمكن من التأكد من أن {conditions}.',
  'I cannot act on this computer right now: {reasons}. Nothing I could try would work, so I have stopped rather than spending the run finding that out one tool at a time.':
    'لا أستطيع العمل على هذا الكمبيوتر الآن: {reasons}. لن ينجح شيء مما يمكنني تجربته، فتوقفت بدل أن أكتشف ذلك أداة بعد أداة.',
});
