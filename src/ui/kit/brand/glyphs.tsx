// Small drawings of our own, in a 24-unit box. All are decorative.
import type { ComponentProps } from 'react';

interface GlyphProps {
  size?: number;
}

function Glyph({ size = 24, ...rest }: GlyphProps & ComponentProps<'svg'>) {
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
      {...rest}
    />
  );
}

export function IncognitoIcon({ size = 18 }: GlyphProps) {
  return (
    <Glyph size={size} strokeWidth={1.7}>
      <path d="M2.5 11h19M5.5 11l1.6-5.7a1.5 1.5 0 0 1 1.9-1l3 .9 3-.9a1.5 1.5 0 0 1 1.9 1l1.6 5.7" />
      <circle cx="7" cy="17" r="3" />
      <circle cx="17" cy="17" r="3" />
      <path d="M10 16.6c1.3-.8 2.7-.8 4 0M4 16.5l-1.5-.6M20 16.5l1.5-.6" />
    </Glyph>
  );
}

export function EyeIcon() {
  return (
    <Glyph size={15} strokeWidth={1.8}>
      <path d="M2 12c2.3-4.5 5.7-7 10-7s7.7 2.5 10 7c-2.3 4.5-5.7 7-10 7s-7.7-2.5-10-7Z" />
      <circle cx="12" cy="12" r="3" />
    </Glyph>
  );
}

export function PauseGlyph(props: GlyphProps) {
  return (
    <Glyph {...props}>
      <path d="M9 6v12M15 6v12" />
    </Glyph>
  );
}

export function PlayGlyph(props: GlyphProps) {
  return (
    <Glyph {...props} fill="currentColor" stroke="none">
      <path d="M8 5.5 19 12 8 18.5Z" />
    </Glyph>
  );
}

export function CloseGlyph(props: GlyphProps) {
  return (
    <Glyph {...props}>
      <path d="M7 7l10 10M17 7 7 17" />
    </Glyph>
  );
}
