// What the circle says of a song, in Arabic. The main process writes these lines: the braces stand for what it puts in.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Finding "{words}"…': 'يبحث عن «{words}»…',
  'Searching…': 'يبحث…',
  'Searching for "{words}"…': 'يبحث عن «{words}»…',
  'Looking the words up…': 'يبحث عن الكلمات…',
  'Working out the tune…': 'يتعرّف على اللحن…',
  'Reading the results…': 'يقرأ النتائج…',
  'Asking Shazam…': 'جارٍ سؤال Shazam…',
  'Shazam is listening…': 'يستمع Shazam…',
  'Shazam found it — reading the name…': 'وجدها Shazam، ويُقرأ اسمها…',
  'Allow the microphone for Shazam in your browser — only needed once':
    'اسمح لـ Shazam بالميكروفون في متصفحك، مرة واحدة فقط',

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
  'browser: shazam.com has not been allowed the microphone yet':
    'لم يُسمح لـ shazam.com بالميكروفون في المتصفح بعد',
  'browser: Shazam did not name it in time — {reason}': 'لم يتعرّف عليها Shazam في الوقت المحدد. {reason}',
  'it listens through the microphone, so the song has to be audible in the room (on headphones, press the Shazam extension button in Chrome instead)':
    'يستمع عبر الميكروفون، فيجب أن تُسمع الأغنية في الغرفة (ومع سماعات الرأس، اضغط زر إضافة Shazam في Chrome)',
  'Shazam did not recognise this song': 'لم يتعرّف Shazam على هذه الأغنية',
  'Shazam did not recognise it. Play it louder or closer to the microphone':
    'لم يتعرّف عليها Shazam. ارفع الصوت أو قرّبه من الميكروفون',
  'Play it louder or closer to the microphone': 'ارفع الصوت أو قرّبه من الميكروفون',
  'Nothing is playing on this PC. Play it louder or closer to the microphone':
    'لا شيء يعمل على هذا الكمبيوتر. ارفع الصوت أو قرّبه من الميكروفون',
  'Nothing is playing on this PC, and the microphone could not be opened':
    'لا شيء يعمل على هذا الكمبيوتر، وتعذّر فتح الميكروفون',
  "I could not hear this PC's sound, and the microphone heard nothing. Play it louder or closer to the microphone":
    'تعذّر سماع صوت هذا الكمبيوتر، ولم يسمع الميكروفون شيئًا. ارفع الصوت أو قرّبه من الميكروفون',
  'I could not listen to this PC or the microphone': 'تعذّر الاستماع إلى هذا الكمبيوتر أو إلى الميكروفون',
  'no music folder — skipped': 'لم يُحدَّد مجلد موسيقى',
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
  'I heard "{words}" but could not find a song with those words':
    'سمعت «{words}»، لكنني لم أجد أغنية بهذه الكلمات',
  'I could not make out any words — an instrumental, or too quiet to hear over the room':
    'لم أتبيّن أي كلمات. قد تكون موسيقى بلا غناء، أو خافتة جدًا',
  'I did not catch that — say a line of it, or its name': 'لم أسمع ذلك جيدًا. قل سطرًا منها أو اسمها',
  'that sounded like a hum — try singing a few words of it, or play it out loud and ask again.':
    'بدا ذلك دندنة. غنِّ بضع كلمات منها، أو شغّلها بصوت مسموع واسأل مجددًا.',
  'I only caught "{words}", which is not enough to identify anything':
    'لم أسمع إلا «{words}»، وهذا لا يكفي للتعرّف على شيء',
  'nothing is playing here, and nothing I have heard before matches "{words}"':
    'لا شيء يعمل هنا، ولا شيء مما سمعته من قبل يطابق «{words}»',
  'nothing I have heard before matches "{words}"': 'لا شيء مما سمعته من قبل يطابق «{words}»',
  'your music is being fingerprinted now — this takes a few minutes the first time':
    'تُفهرس موسيقاك الآن، ويستغرق ذلك بضع دقائق في المرة الأولى',
  'I heard something but could not place it': 'سمعت شيئًا لكنني لم أتعرّف عليه',
  'the song lookup gave up — try that again': 'استغرق البحث عن الأغنية وقتًا طويلًا. حاول مجددًا',
  'the song lookup failed — nothing was changed': 'فشل البحث عن الأغنية، ولم يتغيّر شيء',
} satisfies ArabicRows;
