// How long one scene needs: to enter, to be read, and to rest.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { notingMs } from '../../../../shared/video/footage/resolve-edl.ts';
import { TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import { spokenForm } from '../../../speech/synthesis/text/spoken-form.ts';
import type {
  Energy,
  Storyboard,
  StoryboardMeta,
  StoryboardScene,
} from '../../../../shared/video/storyboard.ts';
import { withoutPointNumber } from '../checks/counting.ts';
import { isRtlLang } from '../../../../shared/language/direction.ts';
import { namesTime } from '../../../../shared/times/periods.ts';
import { leaves } from '../storyboard/leaves.ts';

/** Words read in a second. */
const WPS: Readonly<Record<Energy, number>> = { 1: 2.6, 2: 3, 3: 3.4 };
/** Seconds that a scene stays once it has been read. */
const HOLD: Readonly<Record<Energy, number>> = { 1: 0.9, 2: 0.7, 3: 0.5 };
/** A picture is looked at for longer than its few words take to read, in whichever template it stands. */
const LOOK_SEC = 3;
/** Even one word, such as the answer of a quiz, is there for a moment. */
const WORD_SEC = 2;
/** As much again as it takes to go close to a part of it, and to look at that. */
const CLOSER_SEC = 2.5;
/** By then it has been seen, unless its words take longer. */
const SEEN_SEC = 5;
/** Every scene with a picture may last as long as one that shows nothing else. */
const PICTURE = TEMPLATE_DEFS.image_focus;
const RTL_READING_SPEED = 0.85;
/** "0100 123 4567" is read figure by figure, and takes twice the time of as many words. An amount is one word. */
const TELEPHONE = /\p{Nd}(?:[\s().+/-]*\p{Nd}){6,}/gu;
/** What people have to keep in mind, at the end or as a day, a time and a place on a card, is looked at once more. */
const KEEPING_SEC = 1;
const COUNT_UP_SEC = 0.8;
const CHART_SEC = 0.6;
/** Words that nearly everybody reads in a second. A scene of a video that must be shorter is left the time for these. */
const QUICK_WPS = 4.2;
/** Silence after a voice-over line, apart from the cross-fade, and before one that follows another scene. */
const VOICE_TAIL_SEC = 0.3;
const VOICE_LEAD_SEC = 0.25;
/** A breath more between two lines, for a length that was asked for. A longer pause sounds like a fault. */
const BREATH_SEC = 0.5;
/** Words that a voice says in a second. An Arabic one is often a sentence's article, preposition and noun. */
const SPOKEN_WPS = { ltr: 3.3, rtl: 1.45 };
/** Seconds of cross-fade between two scenes. */
export const CROSS: Readonly<Record<Energy, number>> = { 1: 0.6, 2: 0.5, 3: 0.4 };

export interface SceneTiming {
  /** Seconds for the scene's content. */
  base: number;
  hold: number;
  min: number;
  /** The longest that a picture is looked at, and that words may take where the video must be shorter. */
  max: number;
  /** Whether it opens the video with words alone. */
  hook: boolean;
  /** Whether there is a picture to look at. */
  pictured: boolean;
  /** A clip, a voice-over or the plan sets the length, and nothing may change it but a pause. */
  fixed: boolean;
  /** How much longer it may stay once its voice has spoken. */
  pause?: number;
}

const spokenWps = (lang: string) => SPOKEN_WPS[isRtlLang(lang) ? 'rtl' : 'ltr'];

/** About how long a voice will take for a line that is not recorded yet. */
export const spokenSeconds = (line: string, { lang, voice }: Pick<StoryboardMeta, 'lang' | 'voice'>) =>
  splitWords(spokenForm(line)).length / spokenWps(lang) / (voice?.speed ?? 1);

/** About how many words a voice says in a video of that length. */
export function spokenWords(seconds: number, scenes: number, lang: string): number {
  return Math.round((seconds - scenes * (VOICE_LEAD_SEC + VOICE_TAIL_SEC)) * spokenWps(lang));
}

const readingWords = (text: string) => splitWords([text, ...(text.match(TELEPHONE) ?? [])].join(' ')).length;

/** How many words a scene shows. A number counts as one, but for those of a chart, whose bars or line are seen instead. */
function sceneWords(scene: Pick<StoryboardScene, 't' | 'slots'>): number {
  const { chart } = TEMPLATE_DEFS[scene.t];
  const words = leaves(scene).map(({ spec, value }) => {
    if (spec.kind === 'text') return readingWords(String(value));
    return !chart && (spec.kind === 'number' || spec.kind === 'int') ? 1 : 0;
  });
  return sum(words);
}

function entranceSeconds({ t, slots }: StoryboardScene): number {
  const { intro_sec, stagger } = TEMPLATE_DEFS[t];
  const items = stagger && slots[stagger.slot];
  return intro_sec + (stagger && Array.isArray(items) ? stagger.per * Math.max(0, items.length - 1) : 0);
}

type Content = Pick<StoryboardScene, 't' | 'slots'>;

/** Whether a clip is a further part of the recording before it. Faded into each other, its people would stand there twice. */
export const goesOn = (scene: Content, before: Content | undefined) =>
  scene.t === 'clip' && before?.t === 'clip' && scene.slots.video === before.slots.video;

/** Whether it holds one of the user's own pictures or clips. */
export function showsMedia({ t, slots }: Content): boolean {
  return Object.entries(TEMPLATE_DEFS[t].slots).some(([name, { kind }]) => kind === 'asset' && slots[name]);
}

/** A telephone number at the end is to be noted, as on the closing card of a recording. */
function notingSeconds(scene: StoryboardScene): number {
  const text = leaves(scene)
    .filter(({ spec }) => spec.kind === 'text')
    .map(({ value }) => String(value))
    .join(' · ');
  return text.match(TELEPHONE) ? notingMs(text) / SECOND_MS : 0;
}

/** Whether a card names a day or a figure to keep in mind. That of "Tip 3" and of "Tip 3: Go outside" only counts. */
function isToNote(card: StoryboardScene, places: number): boolean {
  return leaves(card).some(({ path, spec, value }) => {
    // The icon "sun" is no Sunday.
    if (spec.kind === 'icon') return false;
    const text = String(value);
    const isTitle = path[0] === 'title';
    return namesTime(text.replace(/\p{Nd}/gu, '')) || namesTime(withoutPointNumber(text, places, isTitle));
  });
}

/** `position` counts from 0. */
export function sceneTiming(
  scene: StoryboardScene,
  position: number,
  { meta, style, scenes }: Pick<Storyboard, 'meta' | 'style' | 'scenes'>,
  voiceSeconds = 0,
): SceneTiming {
  const { min_sec, max_sec, hook: opensVideo, count_up, chart } = TEMPLATE_DEFS[scene.t];
  const pictured = showsMedia(scene);
  const hook = position === 0 && opensVideo === true && !pictured;
  const cross = CROSS[style.energy];
  const isLast = position === scenes.length - 1;
  const fixedAt = (seconds: number) => ({
    base: seconds,
    hold: 0,
    min: seconds,
    max: seconds,
    hook,
    pictured,
    fixed: true,
  });
  if (scene.t === 'clip') {
    const from = asNumber(scene.slots.from);
    return fixedAt(clamp(asNumber(scene.slots.to, from + min_sec) - from, min_sec, max_sec));
  }
  // The next scene begins while this one fades.
  const said = scene.sec ? scene.sec + (isLast ? 0 : cross) : 0;
  const isClosing = position > 0 && isLast && scene.t !== 'image_focus';
  const noting = isClosing ? notingSeconds(scene) : 0;
  // The number that opens a video stands there from its first frame.
  const extras = (count_up && !hook ? COUNT_UP_SEC : 0) + (chart ? CHART_SEC : 0);
  const isToKeep = scene.t === 'title_card' && isToNote(scene, scenes.length);
  const keeping = isClosing || isToKeep ? KEEPING_SEC : 0;
  const words = sceneWords(scene);
  const needed = Math.max(noting, TEMPLATE_DEFS[scene.t].intro_sec + words / QUICK_WPS + extras + keeping);
  if (voiceSeconds > 0) {
    const spoken = voiceSeconds + VOICE_TAIL_SEC + cross + (position > 0 ? VOICE_LEAD_SEC : 0);
    const timing = fixedAt(Math.max(spoken, said || Math.max(min_sec, needed + cross)));
    return said > 0 ? timing : { ...timing, pause: BREATH_SEC };
  }
  if (said > 0) return fixedAt(said);
  const readingSpeed = WPS[style.energy] * (isRtlLang(meta.lang) ? RTL_READING_SPEED : 1);
  const base = Math.max(noting, entranceSeconds(scene) + words / readingSpeed + extras + keeping);
  const hold = HOLD[style.energy];
  const closer = scene.slots.closer ? CLOSER_SEC : 0;
  // A number is taken in as a picture is, however short its words.
  const least = pictured ? PICTURE.min_sec : hook ? 0 : (count_up ? LOOK_SEC : WORD_SEC) + cross;
  const shortest = Math.max(min_sec, least);
  const longest = pictured ? Math.max(max_sec, PICTURE.max_sec) : max_sec;
  return {
    base,
    // What is looked at once more is seen with its picture.
    hold: pictured ? clamp(SEEN_SEC - base, hold, LOOK_SEC - keeping) + closer : hold,
    min: shortest + closer,
    // No scene fades before it has been read.
    max: Math.max(longest, needed + cross) + closer,
    hook,
    pictured,
    fixed: false,
  };
}
