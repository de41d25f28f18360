// The spoken names of emoji: our own tables first, then the library in resources/words.
import { readFileSync } from 'node:fs';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { wordFilePath } from '../words/word-files.ts';

/** A glyph and its names, in lower case and separated by commas. */
type EmojiTable = Readonly<Record<string, string>>;

/** What people call the common emoji. The only table in use while the `emojiNames` flag is off. */
const EMOJI: EmojiTable = {
  '👍': 'thumbs up, thumb up, like',
  '👎': 'thumbs down, thumb down, dislike',
  '👌': 'ok hand, okay hand, ok, okay',
  '👏': 'clapping hands, clapping, clap, applause',
  '👋': 'waving hand, waving, wave',
  '🙏': 'folded hands, praying hands, praying, prayer, pray, thank you',
  '🙌': 'raised hands, raising hands',
  '🤝': 'handshake',
  '💪': 'muscle, flexed biceps, flex, strong',
  '🤞': 'fingers crossed, crossed fingers',
  '✌️': 'peace, peace sign, victory',
  '🤷': 'shrug, shrugging',
  '🤦': 'facepalm, face palm',
  '👀': 'eyes',
  '❤️': 'heart, red heart, love',
  '💔': 'broken heart, heartbreak',
  '🙂': 'slight smile, slightly smiling',
  '😊': 'smile, smiley, smiley face, smiling, smiling face, happy, happy face, blush, blushing',
  '😀': 'grin, grinning, grinning face',
  '😂': 'laughing, laughing face, laugh, crying laughing, tears of joy, joy',
  '🤣': 'rolling on the floor laughing, rolling on the floor',
  '😅': 'sweat smile, nervous laugh',
  '😉': 'wink, winking, winking face, winky face',
  '😍': 'heart eyes, in love',
  '😘': 'kiss, kissing, blowing a kiss',
  '😎': 'cool, sunglasses',
  '🤔': 'thinking, thinking face',
  '🙄': 'eye roll, rolling eyes',
  '😏': 'smirk, smirking',
  '😛': 'tongue out',
  '🙃': 'upside down, upside down face',
  '😞': 'sad, sad face, disappointed',
  '😢': 'crying, crying face, cry, tear',
  '😭': 'sobbing, sob, loudly crying',
  '😠': 'angry, angry face, mad',
  '😮': 'surprised, wow, shocked',
  '😱': 'screaming, scream, scared',
  '😕': 'confused',
  '😬': 'grimace, grimacing',
  '😴': 'sleeping, sleepy',
  '🤗': 'hug, hugging',
  '🤯': 'mind blown, exploding head',
  '🥺': 'pleading, puppy eyes',
  '🥳': 'party face, partying',
  '🫡': 'salute, saluting',
  '💀': 'skull, dead',
  '💩': 'poop',
  '🔥': 'fire, flame',
  '🎉': 'party, party popper, celebration, celebrate, confetti',
  '🎂': 'birthday cake, birthday, cake',
  '🎁': 'gift, present',
  '✨': 'sparkles, sparkle',
  '⭐': 'star',
  '💯': 'hundred, one hundred, hundred points, 100',
  '🚀': 'rocket, rocket ship',
  '✅': 'check, check mark, checkmark, green check, tick',
  '❌': 'cross, cross mark, red x',
  '⚠️': 'warning',
  '💡': 'light bulb, lightbulb, idea',
  '💰': 'money, money bag',
  '🎯': 'target, bullseye',
  '☕': 'coffee',
  '☀️': 'sun, sunshine',
  '🌹': 'rose, flower',
};

/** Emoji of several code points, which the library does not hold. These names win over all others. */
const EXTRA: EmojiTable = {
  '❤️‍🔥': 'heart on fire, burning heart',
  '❤️‍🩹': 'mending heart',
  '😮‍💨': 'exhaling, face exhaling, sigh',
  '😵‍💫': 'spiral eyes, face with spiral eyes',
  '😶‍🌫️': 'face in clouds',
  '🧑‍💻': 'technologist, programmer, developer',
  '🧑‍🍳': 'chef, cook',
  '🧑‍🚀': 'astronaut',
  '🤷‍♂️': 'man shrugging',
  '🤷‍♀️': 'woman shrugging',
  '🤦‍♂️': 'man facepalming',
  '🤦‍♀️': 'woman facepalming',
  '👨‍👩‍👧‍👦': 'family',
  '🐈‍⬛': 'black cat',
  '🐻‍❄️': 'polar bear',
  '🏳️‍🌈': 'rainbow flag',
  '🏴‍☠️': 'pirate flag',
  '🇪🇬': 'egypt flag, egyptian flag',
  '🇸🇦': 'saudi flag, saudi arabia flag',
  '🇦🇪': 'uae flag, emirates flag',
  '🇬🇧': 'british flag, uk flag',
  '🇺🇸': 'american flag, usa flag',
};

const LIBRARY_RECORD = /([0-9A-F]+)(\*?)~([^;]*)/gi;
const EMOJI_RUN = /(?:\p{Extended_Pictographic}|\p{Emoji_Modifier}|\uFE0F|\u200D|\u20E3)+/u;

const log = logger('emoji');

function namesOf(table: EmojiTable): [name: string, glyph: string][] {
  return Object.entries(table).flatMap(([glyph, names]) =>
    names.split(', ').map((name): [string, string] => [name, glyph]),
  );
}

function libraryNames(): [name: string, glyph: string][] {
  try {
    const records = readFileSync(wordFilePath('emoji.txt'), 'utf8').matchAll(LIBRARY_RECORD);
    return [...records].flatMap(([, code = '', needsSelector, names = '']) => {
      const glyph = String.fromCodePoint(parseInt(code, 16)) + (needsSelector ? '\uFE0F' : '');
      return names.split('|').map((name): [string, string] => [name, glyph]);
    });
  } catch (error) {
    log.error('the emoji library could not be read — only the common names work:', error);
    return [];
  }
}

export const commonEmojiNames = lazy((): ReadonlyMap<string, string> => new Map(namesOf(EMOJI)));

export const emojiIndex = lazy((): { glyphs: ReadonlyMap<string, string>; maxWords: number } => {
  // Reversed, so that the first table to hold a name is the one that sets it last.
  const glyphs = new Map([...namesOf(EXTRA), ...namesOf(EMOJI), ...libraryNames()].toReversed());
  return { glyphs, maxWords: Math.max(1, ...Array.from(glyphs.keys(), (name) => name.split(' ').length)) };
});

export function warmEmojiNames(): void {
  if (FLAGS.emojiNames) emojiIndex();
}

/** The dictionary term "party parrot 🦜" lets the user say "party parrot emoji". */
export function emojiNamesFromTerms(terms: readonly { term: string }[]): Map<string, string> {
  const names = new Map<string, string>();
  for (const { term } of terms) {
    const run = EMOJI_RUN.exec(term);
    if (!run) continue;
    const before = term.slice(0, run.index).trim();
    const after = term.slice(run.index + run[0].length).trim();
    if (before && after) continue;
    const words = (before || after).toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
    const name = words.join(' ').replace(/(?:^| )emojis?$/, '');
    if (name && !names.has(name)) names.set(name, run[0]);
  }
  return names;
}
