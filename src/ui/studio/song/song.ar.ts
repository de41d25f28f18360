// Arabic for the circle that names songs.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Finding "{words}"…': 'يبحث عن «{words}»…',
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
  'Shazam cannot be reached. Check the connection, then try again.':
    'تعذّر الوصول إلى Shazam. تحقق من الاتصال، ثم حاول مجددًا.',
  'Shazam does not answer at the moment. Try again in a few minutes.':
    'لا يستجيب Shazam الآن. حاول مجددًا بعد بضع دقائق.',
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
  'Nothing here can name a song yet. Allow web lookups in Settings, or choose your music folder.':
    'لا شيء هنا يمكنه تسمية أغنية بعد. اسمح بالبحث على الويب في الإعدادات، أو اختر مجلد موسيقاك.',
  'The words of songs cannot be heard yet. Try again in a few minutes.':
    'لا يمكن سماع كلمات الأغاني بعد. حاول مجددًا بعد بضع دقائق.',
  'That one could not be named': 'تعذّرت تسمية هذه',
  'I heard something but could not place it': 'سمعت شيئًا لكنني لم أتعرّف عليه',
  'That took too long. Try it again.': 'استغرق ذلك وقتًا طويلًا. حاول مجددًا.',
} satisfies ArabicRows;
