// Draws a mascot as SVG text, on a square of 120 units.
import { extras, eyes, mouth } from './faces.ts';
import { MASCOT_COLOURS, mascotTier, type AgentLook } from './looks.ts';
import { MASCOT_NAME, type MascotMood } from './moods.ts';
import { circle, element, ellipse, group, outline, shape, stroke } from './shapes.ts';

export interface MascotOptions {
  /** Giving a look draws the agent's mascot. */
  look?: AgentLook;
  surface?: 'light' | 'dark';
  /** "kit" is the agent's mascot. */
  character?: 'tiko' | 'kit';
  size?: number;
  title?: string;
}

const { body: mint, dim, ink, pink, chalk, paper } = MASCOT_COLOURS;

const TOP_WEAR = 4;

const BAR_HEIGHTS: Partial<Record<MascotMood, number[]>> = {
  party: [13, 21, 15],
  proud: [13, 21, 15],
  happy: [9, 15, 11],
  calm: [9, 15, 11],
  waiting: [7, 10, 7],
  worried: [7, 10, 7],
};

const BULB_COLOURS: Partial<Record<MascotMood, string>> = {
  focused: mint,
  party: mint,
  asking: chalk,
  sad: dim,
  sleepy: dim,
};

function soundBars(mood: MascotMood): string {
  const bars = (BAR_HEIGHTS[mood] ?? [4, 6, 4]).map((height, index) =>
    element('rect', { x: 49 + 8 * index, y: 34 - height, width: 6, height: height + 6, rx: 3, fill: pink }),
  );
  return group('m-bars', bars.join(''));
}

function antenna(mood: MascotMood, line: string): string {
  const tilt = mood === 'worried' || mood === 'sad' ? 8 : 0;
  const stem = stroke(`M60 31 Q${60 + tilt / 2} 20 ${60 + tilt} 13`, line, 3);
  const bulb = circle(60 + tilt, 11, 6, BULB_COLOURS[mood] ?? paper, {
    class: 'm-bulb',
    ...outline(line, 2.5),
  });
  const rays =
    mood === 'focused' ? group('m-rays', stroke('M49 6 l-4 -3 M71 6 l4 -3 M60 0 v-4', mint, 2.5)) : '';
  return group('m-antenna', stem + bulb + rays);
}

function scarf(fill: string, line: string): string {
  const edge = outline(line, 2.5);
  return (
    shape('M22 90 Q60 103 98 90 L98 98 Q60 111 22 98 Z', fill, edge) +
    shape('M76 100 L86 115 75 116 Z', fill, edge)
  );
}

function headphones(fill: string, line: string): string {
  const cup = (x: number) =>
    element('rect', { x, y: 52, width: 14, height: 24, rx: 7, fill, ...outline(line, 3) });
  return stroke('M23 60 Q23 21 60 21 Q97 21 97 60', line, 5) + cup(13) + cup(93);
}

function crown(line: string): string {
  const jewels = circle(60, 22, 3, chalk) + circle(47.5, 25, 2, mint) + circle(72.5, 25, 2, mint);
  return shape('M42 32 L44 13 53 23 60 8 67 23 76 13 78 32 Z', pink, outline(line, 2.5)) + jewels;
}

function starBadge(line: string): string {
  const star =
    'M60 88 L63.2 94.5 70.3 95.5 65.1 100.5 66.4 107.6 60 104.2 53.6 107.6 54.9 100.5 49.7 95.5 56.8 94.5 Z';
  return shape(star, mint, outline(line, 2));
}

export function mascotSvg(mood: MascotMood, level = 1, options: MascotOptions = {}): string {
  const { look, size = 120 } = options;
  const wear = look?.wear ?? mascotTier(level).tier;
  const line = options.surface === 'dark' ? chalk : ink;
  const isAgent = options.character === 'kit' || look !== undefined;
  const dimmed = mood === 'sad' || mood === 'sleepy';
  const fill = dimmed ? dim : (look?.body ?? (isAgent ? pink : mint));
  const pieces = isAgent ? mint : pink;
  const cheek = (x: number) => circle(x, 77, 6, isAgent ? paper : pink, { opacity: 0.55 });
  const title = (options.title ?? MASCOT_NAME).replace(/[<>&"]/g, '');

  const layers = [
    element('title', {}, title),
    isAgent ? antenna(mood, line) : wear !== TOP_WEAR && soundBars(mood),
    ellipse(44, 106, 11, 5.5, line) + ellipse(76, 106, 11, 5.5, line),
    element('rect', { x: 20, y: 30, width: 80, height: 76, rx: 33, fill, ...outline(line, 3) }),
    !dimmed && mood !== 'worried' && cheek(35) + cheek(85),
    group('m-eyes', eyes(mood)),
    group('m-mouth', mouth(mood)),
    wear >= 2 && scarf(pieces, line),
    (wear === 1 || wear === 3) && headphones(pieces, line),
    wear === TOP_WEAR && (isAgent ? starBadge(line) : crown(line)),
    group('m-extra', extras(mood, line)),
  ];
  const root = { xmlns: 'http://www.w3.org/2000/svg', viewBox: '0 0 120 120', width: size, height: size };
  return element('svg', { ...root, role: 'img', 'aria-label': title }, layers.filter(Boolean).join(''));
}
