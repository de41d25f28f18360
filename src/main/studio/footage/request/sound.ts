// What a request does to the sound: music put in or taken out, and the level of either.
import type { EditPlan } from './edit-plan.ts';
import { anyOf, says, type Words, without } from './phrases.ts';

const AUDIO_FILE = /\.(?:mp3|m4a|wav|aac|ogg|opus|flac)$/i;
export const soundFileIn = (media: readonly string[]) => media.find((path) => AUDIO_FILE.test(path));

const THAT_MUSIC = '(?:the |my |that |this )?(?:background )?(?:music|song|track)';
const NO_MUSIC = [
  without('no|remove|without|take out|drop', 15, 'music'),
  says(
    [
      `(?:no|without|remove|delete|cut|mute|turn off|get rid of) ${THAT_MUSIC}`,
      `(?:take|turn) ${THAT_MUSIC} (?:out|off|away)`,
    ].join('|'),
    '(?:بدون|من غير|شيل|امسح|احذف|اقفل) (?:ال)?(?:موسيقى|مزيكا)',
  ),
];
const MUSIC = says('music|song|track|beat', 'موسيقى|مزيكا');
const THE_MUSIC = '(?:the |my )?(?:background )?music';
/** Asks for another level of the music alone, not of the recording. */
function musicLevel({ step, way, order, fault, orderAr, faultAr }: Record<string, string>): RegExp {
  const english = [
    `(?:${step}|${order}|turn ${way}) ${THE_MUSIC}`,
    `${THE_MUSIC} (?:(?:a bit|a little|much) )?(?:${step}|${way})`,
    `${THE_MUSIC} is too (?:${fault})`,
  ];
  const musicAr = '(?:ال)?(?:موسيقى|مزيكا)';
  return says(english.join('|'), `(?:${orderAr}) (?:صوت )?${musicAr}|${musicAr} (?:${faultAr})`);
}
const MUSIC_LOUDER = musicLevel({
  step: 'louder',
  way: 'up',
  order: 'raise|boost',
  fault: 'quiet|soft|low',
  // The first of them means "on" inside a sentence.
  orderAr: String.raw`(?<=^\s*|\sو)عل[يى]|ارفع`,
  faultAr: 'واطي',
});
const MUSIC_QUIETER = musicLevel({
  step: 'quieter|softer|lower',
  way: 'down',
  order: 'reduce',
  fault: 'loud|high',
  orderAr: 'وط[يى]|هد[يى]|اخفض',
  faultAr: 'عالي',
});
const MUSIC_ADDED = says('(?:add|use|choose|pick|find) (?:(?!and |the )\\w+ ){0,3}(?:music|song|track|beat)');
/** The music is named, but no other is to take its place. */
const MUSIC_KEPT = says(`(?:keep|leave|than|not|fade(?: in| out)?) ${THE_MUSIC}`);
const LOUDER = says('louder|boost|turn (?:it )?up', 'علي الصوت|ارفع الصوت|الصوت [أا]على');
const QUIETER = says(
  'quieter|softer|turn (?:it )?down|lower the volume',
  'وطي الصوت|الصوت [أا]وطى|اخفض الصوت|خفض الصوت',
);
export function soundIn({ text, media }: Words): EditPlan {
  const musicStepDb = MUSIC_LOUDER.test(text) ? 4 : MUSIC_QUIETER.test(text) ? -4 : 0;
  const volumeDb = !musicStepDb && (LOUDER.test(text) ? 4 : QUIETER.test(text) ? -4 : 0);
  const level = { ...(musicStepDb && { musicStepDb }), ...(volumeDb && { volumeDb }) };
  const file = soundFileIn(media);
  if (anyOf(NO_MUSIC, text)) return { music: null, ...level };
  if (file) return { music: file, ...level };
  if (!MUSIC.test(text) || MUSIC_KEPT.test(text)) return level;
  // "Add softer music" is about music that is still to be chosen.
  if (musicStepDb) return MUSIC_ADDED.test(text) ? { musicMissing: true } : level;
  return { musicMissing: true, ...level };
}
