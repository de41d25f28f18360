// The product's mark, a sound wave running into a check, drawn in the current text colour.
import styles from './brand-marks.module.css';

export const brandMarkPath = 'M5 28 C7 23 9 23 11 28 S15 33 17 28 C19 18 22 18 24 29 L30 37 L57 10';
const brandWavePath = 'M5 28 C7 23 9 23 11 28 S15 33 17 28 C19 18 22 18 24 29';
const brandCheckPath = 'M24 29 L30 37 L57 10';
export const checkPath = 'M8 30 L24 44 L54 12';

const brandStroke = {
  fill: 'none',
  stroke: 'currentColor',
  strokeWidth: 5.5,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const;

interface MarkProps {
  className?: string;
  /** The width in pixels. */
  size: number;
}

function markBox({ className, size }: MarkProps) {
  const height = Math.round((size * 56) / 62);
  return { className, width: size, height, viewBox: '0 0 62 56', 'aria-hidden': true, ...brandStroke };
}

export function BrandMark({ size }: { size: number }) {
  return (
    <svg {...markBox({ size })}>
      <path d={brandMarkPath} />
    </svg>
  );
}

export function BrandMarkTwoTone({ size }: { size: number }) {
  return (
    <svg {...markBox({ size })}>
      <path d={brandWavePath} style={{ stroke: 'var(--dorvane-pink, #FF4F8B)' }} />
      <path d={brandCheckPath} />
    </svg>
  );
}

/** The mark and the product word, left to right in every language. */
export function BrandLockup({ size }: { size: number }) {
  return (
    <span className={styles.lockup} style={{ fontSize: size }} dir="ltr">
      <BrandMarkTwoTone size={Math.round(size * 1.3)} />
      dorvane
    </span>
  );
}

export function CheckMark({ className, size = 16 }: Partial<MarkProps>) {
  return (
    <svg {...markBox({ className, size })} height={size} strokeWidth={7}>
      <path d={checkPath} />
    </svg>
  );
}
