// How far a request turns the picture: "Rotate it 90 degrees to the left", "It is lying on its side".
import { westernDigits } from '../../../../shared/language/arabic.ts';
import type { QuarterTurn } from '../../../../shared/video/footage/edl.ts';
import { says } from './phrases.ts';

/** Clockwise. "upright" leaves it to what is seen in the picture. */
export type Turn = QuarterTurn | 'upright';

/** "Turn it up" and "turn it into shorts" are about something else. */
const WAY = String.raw`\d+ ?(?:°|degrees)|quarter|clockwise|upright|upside|right way up`;
const LYING = 'upside[- ]down|sideways|(?:on|onto) its side';
const TURNING_AR =
  '(?:لف|دور|اقلب)(?:ي|ه|ها)? (?=[^،.؛]*(?:يمين|شمال|يسار|درجة|درجه))[^،.؛]*|مقلوب|نايم على جنبه';
/** Up to the end of the clause, whose "left" is no place to look at. */
const TURNING = new RegExp(
  [
    String.raw`\b(?:rotate\b|(?:turn|flip)\b(?=[^,.;]*(?:${WAY}))|(?:is|['’]s) (?:\w+ )?(?:${LYING})\b)[^,.;]*`,
    TURNING_AR,
  ].join('|'),
);
const HALF = says('180|half|upside[- ]down', '180|مقلوب');
const LEFT = says('left|(?:counter|anti)-?clockwise|270', 'شمال|يسار');
const RIGHT = says('right(?! way)|clockwise|90|quarter', 'يمين|90');

export function turnIn(text: string): { turn?: Turn; rest: string } {
  const [said] = TURNING.exec(text) ?? [];
  if (!said) return { rest: text };
  const how = westernDigits(said);
  const turn = HALF.test(how) ? 180 : LEFT.test(how) ? 270 : RIGHT.test(how) ? 90 : 'upright';
  return { turn, rest: text.replace(said, ' ') };
}
