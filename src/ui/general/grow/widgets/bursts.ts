// Sparks and confetti. Nothing is random: the same host always gets the same pattern.
import { growEasing, prefersReducedMotion } from '../../../kit/styles/motion.ts';
import './widgets.css';

const colourClass = (isChalk: boolean) => (isChalk ? 'grow-spark-chalk' : 'grow-spark-mint');

function throwPiece(
  host: Element,
  className: string,
  frames: Keyframe[],
  options: KeyframeAnimationOptions,
): void {
  const piece = document.createElement('span');
  piece.className = className;
  host.append(piece);
  piece.animate(frames, options).addEventListener('finish', () => piece.remove());
}

export function burstSparks(host: Element | null, { count = 14, distance = 120 } = {}): void {
  if (!host || prefersReducedMotion()) return;
  for (let index = 0; index < count; index++) {
    const isDot = index % 2 === 1;
    const angle = (index / count) * 2 * Math.PI + (isDot ? 0.18 : -0.12);
    const reach = distance * (0.7 + ((37 * index) % 30) / 100);
    const heading = (angle * 180) / Math.PI + 90;
    const at = (share: number, scale: number) =>
      `translate(-50%, -50%) rotate(${heading}deg) translateY(${-reach * share}px) scale(${scale})`;
    throwPiece(
      host,
      `grow-spark ${colourClass(index % 3 === 0)}${isDot ? ' grow-spark-dot' : ''}`,
      [
        { transform: at(0, 0.4), opacity: 0 },
        { transform: at(0.55, 1), opacity: 1, offset: 0.35 },
        { transform: at(1, 0.6), opacity: 0 },
      ],
      { duration: 760 + (index % 4) * 60, delay: (index % 3) * 30, easing: growEasing, fill: 'both' },
    );
  }
}

const CONFETTI_SHAPES = [' grow-confetti-dot', ' grow-confetti-strip', ''];

const pose = (x: number, y: number, turn: number) => `translate(${x}px, ${y}px) rotate(${turn}deg)`;

const CONFETTI_PIECES = 46;

/** Thrown up from both bottom corners. */
export function burstConfetti(host: Element | null): void {
  if (!host || prefersReducedMotion()) return;
  const { clientWidth: width, clientHeight: height } = host;
  for (let index = 0; index < CONFETTI_PIECES; index++) {
    const draw = (turn: number) => ((9301 * index + 49_297 * turn) % 233_280) / 233_280;
    const inward = index % 2 === 0 ? 1 : -1;
    const startX = width * ((inward > 0 ? 0.05 : 0.75) + 0.2 * draw(1));
    const apexX = startX + inward * width * (0.12 + 0.3 * draw(2));
    const apexY = height * (0.08 + 0.35 * draw(3));
    const landingX = apexX + inward * width * 0.12 * draw(4);
    const spin = (draw(5) > 0.5 ? 1 : -1) * (360 + 540 * draw(6));
    throwPiece(
      host,
      `grow-confetti ${colourClass(index % 4 === 0)}${CONFETTI_SHAPES[index % 3]}`,
      [
        { transform: pose(startX, height + 10, 0), opacity: 1 },
        {
          transform: pose(apexX, apexY, 0.4 * spin),
          opacity: 1,
          offset: 0.35,
          easing: 'cubic-bezier(0.2, 0, 0.6, 1)',
        },
        { transform: pose(landingX, height + 20, spin), opacity: 0.9 },
      ],
      {
        duration: 2200 + 900 * draw(7),
        delay: 220 * draw(8),
        easing: 'cubic-bezier(0.25, 0.6, 0.4, 1)',
        fill: 'both',
      },
    );
  }
}
