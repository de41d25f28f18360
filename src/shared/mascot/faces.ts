// The mascot's eyes, mouth and the little things around it, for each mood.
import { MASCOT_COLOURS } from './looks.ts';
import type { MascotMood } from './moods.ts';
import { circle, element, ellipse, outline, shape, stroke } from './shapes.ts';

const { ink, chalk, pink } = MASCOT_COLOURS;

const inkLine = (path: string) => stroke(path, ink, 4.5);
const bothEyes = (draw: (x: number) => string) => draw(46) + draw(74);

function openEyes(lowered = 0): string {
  return bothEyes((x) => ellipse(x, 62 + lowered, 7, 8.5, ink) + circle(x + 2.5, 58.5 + lowered, 2.4, chalk));
}

export function eyes(mood: MascotMood): string {
  switch (mood) {
    case 'party':
    case 'proud':
    case 'happy':
      return inkLine('M39 65 Q46 56 53 65 M67 65 Q74 56 81 65');
    case 'sleepy':
      return inkLine('M39 62 Q46 67 53 62 M67 62 Q74 67 81 62');
    case 'sad':
      return openEyes(2) + inkLine('M38 52 L52 48 M82 52 L68 48');
    case 'focused':
      return bothEyes(
        (x) => ellipse(x, 64, 7, 6, ink) + circle(x + 2.5, 62, 2, chalk) + inkLine(`M${x - 8} 55 h16`),
      );
    case 'asking':
      return openEyes(-1) + inkLine('M38 49 Q45 44 52 48 M68 48 Q75 44 82 49');
    case 'worried':
      return openEyes() + inkLine('M39 50 L52 47 M81 50 L68 47');
    case 'calm':
    case 'waiting':
      return openEyes();
  }
}

export function mouth(mood: MascotMood): string {
  switch (mood) {
    case 'party':
      return (
        shape('M47 77 Q60 96 73 77 Z', ink, outline(ink, 3)) + shape('M54 86 Q60 82 66 86 Q60 91 54 86', pink)
      );
    case 'proud':
    case 'happy':
      return inkLine('M49 78 Q60 90 71 78');
    case 'calm':
      return inkLine('M52 80 Q60 86 68 80');
    case 'waiting':
      return inkLine('M53 82 L67 82');
    case 'worried':
      return inkLine('M49 84 Q54.5 79 60 84 Q65.5 89 71 84');
    case 'sad':
      return inkLine('M50 87 Q60 78 70 87');
    case 'sleepy':
      return ellipse(60, 83, 4, 5, ink);
    case 'focused':
      return inkLine('M53 82 Q60 85 67 81');
    case 'asking':
      return ellipse(60, 83, 5, 6, ink);
  }
}

const CONFETTI = [
  { x: 16, y: 30, fill: pink, turn: 20 },
  { x: 100, y: 26, fill: chalk, turn: -25 },
  { x: 104, y: 58, fill: pink, turn: 35 },
  { x: 12, y: 64, fill: chalk, turn: -15 },
  { x: 26, y: 16, fill: chalk, turn: 45 },
  { x: 92, y: 12, fill: pink, turn: -40 },
];

export function extras(mood: MascotMood, lineColour: string): string {
  switch (mood) {
    case 'party':
      // Each piece lies in a group of its own, so that animating the group leaves its turn alone.
      return CONFETTI.map(({ turn, ...piece }) => {
        const transform = `rotate(${turn} ${piece.x + 3} ${piece.y + 5})`;
        return element('g', {}, element('rect', { ...piece, width: 6, height: 10, rx: 2, transform }));
      }).join('');
    case 'proud':
      return (
        shape('M100 34 L102.2 40 108.2 42.2 102.2 44.4 100 50.4 97.8 44.4 91.8 42.2 97.8 40 Z', pink) +
        shape('M18 44 L19.5 48 23.5 49.5 19.5 51 18 55 16.5 51 12.5 49.5 16.5 48 Z', chalk)
      );
    case 'sad':
      return shape('M80 70 Q84 77 80 81 Q76 77 80 70 Z', chalk, outline(ink, 1.5));
    case 'sleepy':
      return (
        stroke('M92 24 L101 24 92 34 101 34', lineColour, 2.6) +
        stroke('M104 10 L110 10 104 17 110 17', lineColour, 2.2)
      );
    case 'worried':
      return shape('M92 44 Q96 51 92 54 Q88 51 92 44 Z', chalk, outline(ink, 1.5));
    case 'asking':
      return (
        stroke('M96 30 Q96 22 103 22 Q110 22 110 29 Q110 34 104 36 L104 40', lineColour, 3.2) +
        circle(104, 46, 2.2, lineColour)
      );
    default:
      return '';
  }
}
