// What the circle says of a song, in Arabic.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Finding "{words}"…': 'يبحث عن «{words}»…',
  'Searching…': 'يبحث…',
  'Searching for "{words}"…': 'يبحث عن «{words}»…',
  'Looking the words up…': 'يبحث عن الكلمات…',
  'Reading the results…': 'يقرأ النتائج…',
  'Asking Shazam…': 'جارٍ سؤال Shazam…',
  'Shazam is listening…': 'يستمع Shazam…',
  'Shazam found it — reading the name…': 'وجدها Shazam، ويُقرأ اسمها…',

  '{title} by {artist}': '{title} لـ {artist}',
  'This is {song}': 'هذه {song}',
  'This might be {song}': 'قد تكون هذه {song}',
  'This sounds like {song}': 'تبدو هذه {song}',
  '{announcement} — putting it on': '{announcement}، ويجري تشغيلها',
  '{announcement} — it is already playing': '{announcement}، وهي تعمل الآن',
  '{announcement} — {outcome}': '{announcement}، {outcome}',
  '{announcement}. Now playing {title} on {player}': '{announcement}. يجري تشغيل {title} على {player}',
  'opened in your browser — press play': 'وقد فُتحت في متصفحك. اضغط التشغيل',
  'opened in your browser, where play was pressed': 'وقد فُتحت في متصفحك وضُغط التشغيل',
  'playing in your browser': 'وتعمل في متصفحك',
  'the page opened but "{song}" is what is playing — press play on the result to switch':
    'وفُتحت الصفحة، لكن «{song}» هي التي تعمل. اضغط التشغيل على النتيجة للتبديل',
  'playing in the {player} app': 'وتعمل في تطبيق {player}',
  '{player} is playing "{song}" instead — the track you asked for is on screen':
    'ويشغّل {player} «{song}» بدلًا منها، والأغنية المطلوبة على الشاشة',
  '{player} opened the track and play was pressed, but nothing is coming through yet':
    'وفتحها {player} وضُغط التشغيل، لكن لا صوت بعد',
  'opened in the {player} app — press play': 'وقد فُتحت في تطبيق {player}. اضغط التشغيل',
  'opened in the {player} app — press play ({why})': 'وقد فُتحت في تطبيق {player}. اضغط التشغيل ({why})',
  'already playing': 'وهي تعمل الآن',
  'already playing in {app}': 'وهي تعمل الآن في {app}',
  'there was no title to search for': 'ولا عنوان للبحث عنه',
  'could not open a player': 'وتعذّر فتح مشغّل',

  'Shazam could not be reached — {fault}': 'تعذّر الوصول إلى Shazam ‏({fault})',
  'Shazam answered {status}': 'ردّ Shazam بالرمز {status}',
  'Shazam did not answer within {time}': 'لم يردّ Shazam خلال {time}',
  "Shazam's answer was not readable": 'تعذّرت قراءة ردّ Shazam',
  "Shazam's answer had an unexpected shape": 'جاء ردّ Shazam بشكل غير متوقع',
  'browser: {reason}': 'في المتصفح: {reason}',
  '{site} has not been allowed the microphone yet': 'لم يُسمح لـ {site} بالميكروفون بعد',
  '{site} could not use the microphone': 'تعذّر على {site} استخدام الميكروفون',
  '{site} has changed and its listen button could not be found': 'تغيّر {site}، ولم يُعثر على زر الاستماع فيه',
  'the browser is blocking the microphone for {site} — allow it from the lock icon on {site}':
    'يمنع المتصفح الميكروفون عن {site}. اسمح به من رمز القفل في {site}',
  'Shazam did not name it in time — {reason}': 'لم يتعرّف عليها Shazam في الوقت المحدد. {reason}',
  'Shazam listened and did not recognise it — {reason}': 'استمع Shazam ولم يتعرّف عليها. {reason}',
  "the Dorvane helper in your browser is older than this app — reload it from the browser's extensions page to use Shazam":
    'إضافة Dorvane في متصفحك أقدم من هذا التطبيق. أعد تحميلها من صفحة الإضافات في المتصفح لاستخدام Shazam',
  "Shazam's page did not respond — {fault}": 'لم تستجب صفحة Shazam ‏({fault})',
  'Shazam could not be started — {fault}': 'تعذّر بدء Shazam ‏({fault})',
  'could not open Shazam in Chrome — {fault}': 'تعذّر فتح Shazam في Chrome ‏({fault})',
  'Shazam failed — {fault}': 'فشل Shazam ‏({fault})',
  'no answer': 'لا رد',
  'no tab came back': 'لم يُفتح تبويب',
  'Chrome is not paired, so Shazam could not be asked': 'لا يتصل Chrome بـ Dorvane، فتعذّر سؤال Shazam',
  'the signature could not be made — {fault}': 'تعذّر حساب بصمة الصوت ({fault})',
  'the signer produced no signature': 'لم تُحسب بصمة للصوت',
  'nothing loud enough to fingerprint': 'لا صوت عالٍ بما يكفي لحساب بصمته',
  'it listens through the microphone, so the song has to be audible in the room (on headphones, press the Shazam extension button in Chrome instead)':
    'يستمع عبر الميكروفون، فيجب أن تُسمع الأغنية في الغرفة (ومع سماعات الرأس، اضغط زر إضافة Shazam في Chrome)',
  'Shazam did not recognise this song': 'لم يتعرّف Shazam على هذه الأغنية',
  'Shazam did not recognise it.': 'لم يتعرّف عليها Shazam.',
  'Play it louder or closer to the microphone': 'ارفع الصوت أو قرّبه من الميكروفون',
  'Nothing is playing on this PC.': 'لا شيء يعمل على هذا الكمبيوتر.',
  'Nothing is playing on this PC, and the microphone could not be opened':
    'لا شيء يعمل على هذا الكمبيوتر، وتعذّر فتح الميكروفون',
  "I could not hear this PC's sound, and the microphone heard nothing.":
    'تعذّر سماع صوت هذا الكمبيوتر، ولم يسمع الميكروفون شيئًا.',
  'I could not listen to this PC or the microphone': 'تعذّر الاستماع إلى هذا الكمبيوتر أو إلى الميكروفون',
  'no music folder — skipped': 'لم يُحدَّد مجلد موسيقى',
  'the music folder is not there any more ({folder})': 'لم يعد مجلد الموسيقى موجودًا ({folder})',
  'your music is not fingerprinted while incognito is on': 'لا تُفهرس موسيقاك أثناء الوضع الخفي',
  'the offline recogniser is still downloading ({model})': 'ما زال التعرّف دون اتصال يُنزَّل ({model})',
  'the offline recogniser could not start — {fault}': 'تعذّر بدء التعرّف دون اتصال ({fault})',
  'the offline recogniser is not loaded yet; it is warming up now, so try again in a moment':
    'لم يُحمَّل التعرّف دون اتصال بعد. يجري تجهيزه الآن، فحاول مجددًا بعد قليل',
  'could not name that one': 'تعذّر التعرّف على هذه الأغنية',
  'I could not find a song from "{words}"': 'لم أجد أغنية من «{words}»',
  'I heard "{words}" but nothing is paired to search with — connect the browser extension in Settings':
    'سمعت «{words}»، لكن لا متصفح متصل للبحث فيه. وصّل إضافة المتصفح من الإعدادات',
  'I heard "{words}" but web lookups are switched off in Settings':
    'سمعت «{words}»، لكن البحث في الويب متوقف في الإعدادات',
  'I heard "{words}" but {outcome}': 'سمعت «{words}»، لكن {outcome}',
  'could not find a song with those words': 'لم أجد أغنية بهذه الكلمات',
  'it is not a song I have named before, and web lookup is switched off — turn it on in Settings if you want me to look words up in your browser':
    'لم أتعرّف على هذه الأغنية من قبل، والبحث في الويب متوقف. شغّله من الإعدادات لأبحث عن الكلمات في متصفحك',
  'it is not a song I have named before, and Chrome is not connected, so there was nowhere to look the words up':
    'لم أتعرّف على هذه الأغنية من قبل، ولا يتصل Chrome بـ Dorvane للبحث عن الكلمات فيه',
  'I could not make out any words — an instrumental, or too quiet to hear over the room':
    'لم أتبيّن أي كلمات. قد تكون موسيقى بلا غناء، أو خافتة جدًا',
  "that sounded like a hum — I can't place a hummed tune. Play the song out loud and I'll ask Shazam, or say a line of the words instead.":
    'بدا ذلك دندنة، ولا يمكنني التعرّف على لحن مُدندَن. شغّل الأغنية بصوت مسموع لأسأل Shazam، أو قل سطرًا من كلماتها.',
  "that sounded like a hum — I can't place a hummed tune. Say a line of the words instead.":
    'بدا ذلك دندنة، ولا يمكنني التعرّف على لحن مُدندَن. قل سطرًا من كلماتها بدلًا من ذلك.',
  'that sounded like a hum — none of your indexed tracks has a melody on file yet. Re-index your music folder in Settings and it will pick them up.':
    'بدا ذلك دندنة، ولا لحن محفوظًا لأي مقطع في فهرسك بعد. أعد فهرسة مجلد الموسيقى من الإعدادات لتُحفظ الألحان.',
  'that sounded like a hum, but it does not match any of the {n} tracks in your music folder.':
    'بدا ذلك دندنة، لكنها لا تطابق أيًا من مقاطع مجلد موسيقاك (عددها {n}).',
  'The closest in your folder was {percent}% — try humming it again, slower.':
    'أقرب ما في مجلدك كان {percent}%. جرّب الدندنة مجددًا ببطء.',
  'that sounded like a hum, but it was too short to place — try singing a few words of it instead.':
    'بدا ذلك دندنة أقصر من أن أتعرّف عليها. غنِّ بضع كلمات منها بدلًا من ذلك.',
  'that sounded like a hum — try singing a few words of it, or play it out loud and ask again.':
    'بدا ذلك دندنة. غنِّ بضع كلمات منها، أو شغّلها بصوت مسموع واسأل مجددًا.',
  'I only caught "{words}", which is not enough to identify anything':
    'لم أسمع إلا «{words}»، وهذا لا يكفي للتعرّف على شيء',
  'nothing is playing here, and nothing I have heard before matches "{words}"':
    'لا شيء يعمل هنا، ولا شيء مما سمعته من قبل يطابق «{words}»',
  'nothing I have heard before matches "{words}"': 'لا شيء مما سمعته من قبل يطابق «{words}»',
  'your music is being fingerprinted now — this takes a few minutes the first time':
    'تُفهرس موسيقاك الآن، ويستغرق ذلك بضع دقائق في المرة الأولى',
  'nothing could be captured to listen to': 'تعذّر تسجيل ما يُستمع إليه',
  'the offline recogniser is still loading — it is warming up now, so ask me again in a moment':
    'ما زال التعرّف دون اتصال يُحمَّل، فاسأل مجددًا بعد قليل',
  'could not start — {fault}': 'تعذّر البدء ({fault})',
  'the {source} layer failed — {fault}': 'فشل البحث ({fault}، {source})',
  'I heard something but could not place it': 'سمعت شيئًا لكنني لم أتعرّف عليه',
  'the song lookup gave up — try that again': 'استغرق البحث عن الأغنية وقتًا طويلًا. حاول مجددًا',
  'the song lookup failed — nothing was changed': 'فشل البحث عن الأغنية، ولم يتغيّر شيء',

  // On the dictation bar
  'Putting on {query}': 'جارٍ تشغيل {query}',
  'Playing {query}': 'يُشغَّل الآن: {query}',
  '{query} is open — {outcome}': 'فُتح {query} — {outcome}',
  'The agent looks for {query}': 'يبحث الوكيل عن {query}',
} satisfies ArabicRows;
