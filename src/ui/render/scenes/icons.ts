// The icons of a scene, as pictures that take the colour of the text around them.
import { lazy } from '../../../shared/basics/lazy.ts';
import { resolveIconName } from '../../../shared/video/icons/icon-names.ts';
import { makeEl, setStyles, svgAttrName } from '../drawing/elements.ts';
import { ICON_MARKUP } from './icon-markup.ts';

const FALLBACK = 'circle';

const shapes = lazy(
  () =>
    new Map(
      ICON_MARKUP.trim()
        .split('\n')
        .map((line) => {
          const space = line.indexOf(' ');
          return [line.slice(0, space), line.slice(space + 1)];
        }),
    ),
);

function drawableIconName(name: unknown): string | null {
  const resolved = resolveIconName(name);
  return resolved && shapes().has(resolved) ? resolved : null;
}

/** Whether there is a picture of that name: a plain ring in its place says nothing. */
export const hasIcon = (name: unknown) => drawableIconName(name) !== null;

function svgAttrText(attributes: Readonly<Record<string, string | number>>): string {
  return Object.entries(attributes)
    .map(([name, value]) => `${svgAttrName(name)}="${value}"`)
    .join(' ');
}

/** The names come from the icon set alone, and never from the storyboard, so this is safe as markup. */
function iconSvg(
  name: unknown,
  { size = '100%', strokeWidth = 2 }: { size?: number | string; strokeWidth?: number } = {},
): string {
  const icon = drawableIconName(name) ?? FALLBACK;
  const attributes = svgAttrText({
    xmlns: 'http://www.w3.org/2000/svg',
    class: `lucide lucide-${icon}`,
    width: size,
    height: size,
    viewBox: '0 0 24 24',
    fill: 'none',
    stroke: 'currentColor',
    strokeWidth,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
    ariaHidden: 'true',
  });
  return `<svg ${attributes}>${shapes().get(icon) ?? ''}</svg>`;
}

export function iconBox(parent: Element, name: unknown, size: number, strokeWidth = 2): HTMLDivElement {
  const box = makeEl('div', 'ico', parent);
  setStyles(box, { width: size, height: size });
  box.innerHTML = iconSvg(name || FALLBACK, { size, strokeWidth });
  return box;
}
