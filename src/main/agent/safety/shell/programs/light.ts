// Programs that only do what the user can undo in a moment: how loud it is, how bright, what plays, what is shown.
import { splitWords } from '../../../../../shared/text/strings.ts';

const ROWS: readonly [programs: string, words: RegExp][] = [
  ['pactl', /^set-(?:sink|source)-(?:volume|mute) @?[\w.-]+@? [+-]?[\w%.]+$/],
  ['wpctl', /^set-(?:volume|mute)(?: -l [\d.]+)? @?[\w.]+@? [\d.%+-]*\w*$/],
  ['amixer', /^(?:-[qDc](?: \w+)? )*s?set \w+ [\w%+-]+(?: \w+)?$/],
  ['pamixer', /^(?:-[idmtu]|--(?:increase|decrease|set-volume|mute|unmute|toggle-mute))(?: \d+)?$/],
  ['brightnessctl', /^(?:-[qm] |--(?:quiet|machine-readable) )*(?:s|set) [\d%+-]+$/],
  ['xbacklight light', /^(?:-(?:set|inc|dec|S|A|U) )?[\d.+-]+$/],
  [
    'playerctl',
    /^(?:-p [\w.]+ )?(?:play|pause|play-pause|stop|next|previous|volume [\d.+-]+|position [\d.+-]+)$/,
  ],
  ['notify-send', /^(?!.*-(?:A|-action))/],
  [
    'gsettings',
    /^set org\.gnome\.desktop\.interface (?:color-scheme|text-scaling-factor|show-battery-percentage|clock-[\w-]+) '?[\w.-]+'?$/,
  ],
  ['invoke-cimmethod', /-methodname wmisetbrightness\b/i],
];

const LIGHT = new Map(
  ROWS.flatMap(([programs, words]) => splitWords(programs).map((name) => [name, words] as const)),
);

export function isLight(name: string, words: readonly string[]): boolean {
  return LIGHT.get(name)?.test(words.join(' ')) ?? false;
}
