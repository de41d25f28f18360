// What the circle says of a song, in Arabic. The main process writes these lines: the braces stand for what it puts in.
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
  'Allow the microphone for Shazam in your browser — only needed once':
    'اسمح لـ Shazam بالميكروفون في متصفحك، مرة واحدة فقط',

  'This is {title} by {artist} — putting it on': 'هذه {title} لـ {artist}، ويجري تشغيلها',
  'This is {title} by {artist}. Now playing {song} on {player}':
    'هذه {title} لـ {artist}. يجري تشغيل {song} على {player}',
  'This is {title} by {artist} — {reason}': 'هذه {title} لـ {artist}، {reason}',
  'This is {title} by {artist}': 'هذه {title} لـ {artist}',
  'This might be {title} by {artist}': 'قد تكون هذه {title} لـ {artist}',
  'This sounds like {title} by {artist}': 'تبدو هذه {title} لـ {artist}',
  'it is already playing': 'وهي تعمل الآن',
  'opened in your browser — press play': 'وقد فُتحت في متصفحك. اضغط التشغيل',
  'opened in your browser, where play was pressed': 'وقد فُتحت في متصفحك وضُغط التشغيل',
  'could not open a player': 'وتعذّر فتح مشغّل',

  'Shazam could not be reached — {fault}': 'تعذّر الوصول إلى Shazam ‏({fault})',
  'Shazam answered {status}': 'ردّ Shazam بالرمز {status}',
  'Shazam did not answer within {time}': 'لم يردّ Shazam خلال {time}',
  "Shazam's answer was not readable": 'تعذّرت قراءة ردّ Shazam',
  "Shazam's answer had an unexpected shape": 'جاء ردّ Shazam بشكل غير متوقع',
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
  'I heard something but could not place it': 'سمعت شيئًا لكنني لم أتعرّف عليه',
  'the song lookup gave up — try that again': 'استغرق البحث عن الأغنية وقتًا طويلًا. حاول مجددًا',
  'the song lookup failed — nothing was changed': 'فشل البحث عن الأغنية، ولم يتغيّر شيء',
} satisfies ArabicRows;
