// What music a request asks for, read from its words alone, in English and Arabic.
import { clamp, roundTo } from '../../../../shared/basics/numbers.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { mean } from '../../../../shared/audio/statistics.ts';

export const ARCS = ['build', 'steady', 'fall', 'build-drop', 'wave'] as const;

/** How the energy moves over the video. */
export type Arc = (typeof ARCS)[number];

export interface MusicBrief {
  mood: string[];
  /** What lies under the mood. */
  subtext: string | null;
  /** From -1, dark, to 1, bright. */
  valence: number;
  /** From 0, calm, to 1, driving. */
  arousal: number;
  arc: Arc;
  /** Where in the video its climax falls. */
  climaxSec: number | null;
  styles: string[];
  avoid: string[];
  instrumental: boolean;
  source: 'words' | 'model';
}

const MOST_MOODS = 4;
const MOST_STYLES = 6;
const MOST_AVOIDED = 6;
const TEMPO_STEP = 0.25;

interface Mood {
  name: string;
  valence: number;
  arousal: number;
  pattern: RegExp;
}

function mood(name: string, valence: number, arousal: number, english: string, arabic: string): Mood {
  const anywhere = arabic.split(', ').map(escapeRegExp).join('|');
  return { name, valence, arousal, pattern: new RegExp(String.raw`\b${anyOf(english)}\b|${anywhere}`, 'i') };
}

const MOODS: readonly Mood[] = [
  mood('happy', 0.8, 0.6, 'happy, joy, joyful, cheerful, fun, playful, sunny', 'سعيد, فرح, مبهج'),
  mood(
    'uplifting',
    0.7,
    0.55,
    'uplifting, inspiring, inspirational, hopeful, motivational, positive',
    'ملهم, تحفيز',
  ),
  mood(
    'calm',
    0.3,
    0.2,
    'calm, chill, relax, relaxing, peaceful, soft, gentle, lofi, lo-fi',
    'هادئ, هادي, رايق',
  ),
  mood(
    'sad',
    -0.6,
    0.3,
    'sad, melancholy, melancholic, emotional, nostalgic, heartfelt, grief',
    'حزين, حزن, مؤثر',
  ),
  mood(
    'tense',
    -0.4,
    0.65,
    'tense, tension, suspense, suspenseful, anxious, uneasy, thriller',
    'توتر, تشويق',
  ),
  mood('dark', -0.8, 0.55, 'dark, ominous, sinister, horror, creepy, scary', 'مظلم, مخيف, رعب'),
  mood('epic', 0.3, 0.85, 'epic, cinematic, trailer, heroic, grand, powerful', 'ملحمي, سينمائي'),
  mood(
    'energetic',
    0.4,
    0.9,
    'energetic, hype, upbeat, driving, intense, action, fast, sport, workout',
    'حماس, سريع, طاقة',
  ),
  mood('clean', 0.4, 0.45, 'corporate, business, tech, clean, minimal, explainer', 'شركة, تقني'),
  mood('warm', 0.6, 0.3, 'romantic, love, warm, tender', 'رومانسي, حب, دافئ'),
  mood('mysterious', -0.1, 0.4, 'mysterious, mystery, curious, quirky, weird', 'غامض, غموض'),
  mood('funny', 0.7, 0.65, 'funny, comedy, comic, silly', 'مضحك, كوميدي'),
];

const STYLES = new RegExp(
  String.raw`\b${anyOf(`piano, strings, orchestral, orchestra, guitar, acoustic, synth, synthwave, electronic, edm, house, techno,
    trap, hip hop, hiphop, drill, lofi, jazz, rock, pop, ambient, drone, choir, cello, violin, percussion, drums, bass, 808,
    oud, arabic, maqam, afrobeat, reggaeton, k-pop, kpop, bollywood, latin, folk, classical, retro, 80s, 90s`)}\b`,
  'gi',
);

const SLOW = /\bslow(?:er)?\b|بطيء/i;
const FAST = /\b(?:fast|faster|quick)\b|سريع/i;

const SUBTEXT = /\b(?:but|underneath|under the surface|subtext|while)\s+([^.,;]{3,60})/i;
const ARABIC_SUBTEXT = /لكن\s+([^.,؛]{3,60})/;

const AVOIDED = /\b(?:no|without|avoid|not)\s+([a-z][a-z -]{2,24})/gi;
const NO_VOICE = /بدون (?:غناء|صوت)/;
const SINGING = /\b(?:vocals?|singing|lyrics|song with words)\b/i;

/** The first that matches wins. */
const ARC_WORDS: readonly (readonly [pattern: RegExp, arc: Arc])[] = [
  [/\bdrop\b/i, 'build-drop'],
  [/\b(?:builds?|rising|grow|crescendo)\b|تصاعد/i, 'build'],
  [/\b(?:fade|winds? down|ending)\b/i, 'fall'],
];
const CLIMAX = /\b(?:climax|peak|drop|reveal)\b\D{0,20}?(\d{1,2}):(\d{2})/i;
const USUAL_CLIMAX = 0.7;

function avoidedIn(text: string): string[] {
  const phrases = Array.from(text.matchAll(AVOIDED), ([, phrase = '']) => phrase.toLowerCase().trim());
  return [...new Set([...phrases, ...(NO_VOICE.test(text) ? ['vocals'] : [])])].slice(0, MOST_AVOIDED);
}

function climaxIn(text: string, arc: Arc, durationSec: number | undefined): number | null {
  const [, minutes, seconds] = CLIMAX.exec(text) ?? [];
  if (minutes) return Number(minutes) * 60 + Number(seconds);
  return durationSec && arc !== 'steady' ? Math.round(USUAL_CLIMAX * durationSec) : null;
}

export function briefFromWords(text = '', durationSec?: number): MusicBrief {
  const moods = MOODS.filter(({ pattern }) => pattern.test(text));
  const average = (values: number[], usual: number) => (values.length > 0 ? mean(values) : usual);
  let arousal = average(
    moods.map((each) => each.arousal),
    0.5,
  );
  if (SLOW.test(text)) arousal = clamp(arousal - TEMPO_STEP, 0, 1);
  if (FAST.test(text)) arousal = clamp(arousal + TEMPO_STEP, 0, 1);
  const valence = average(
    moods.map((each) => each.valence),
    0.2,
  );
  const [, subtext] = SUBTEXT.exec(text) ?? ARABIC_SUBTEXT.exec(text) ?? [];
  const arc = ARC_WORDS.find(([pattern]) => pattern.test(text))?.[1] ?? 'steady';
  const avoid = avoidedIn(text);
  const styles = Array.from(text.matchAll(STYLES), ([style]) => style.toLowerCase());
  return {
    mood: moods.slice(0, MOST_MOODS).map(({ name }) => name),
    subtext: subtext?.trim() || null,
    valence: roundTo(clamp(valence, -1, 1), 2),
    arousal: roundTo(clamp(arousal, 0, 1), 2),
    arc,
    climaxSec: climaxIn(text, arc, durationSec),
    styles: [...new Set(styles)].slice(0, MOST_STYLES),
    avoid,
    instrumental: avoid.includes('vocals') || !SINGING.test(text),
    source: 'words',
  };
}
