// The bar's colour skins. Each keeps the same meanings: the voice, what is done, and danger.
import type { BarTheme } from '../../../shared/settings/settings.ts';

interface BarSkin {
  id: BarTheme;
  surface: string;
  raised: string;
  ink: string;
  voice: string;
  done: string;
  danger: string;
}

export const barSkins: readonly [BarSkin, ...BarSkin[]] = [
  {
    id: 'graphite',
    surface: '#1d2023',
    raised: '#2a2e32',
    ink: '#eef0ea',
    voice: '#ff4f8b',
    done: '#45d7a2',
    danger: '#ff7a68',
  },
  {
    id: 'midnight',
    surface: '#151a26',
    raised: '#212938',
    ink: '#e7ecf5',
    voice: '#7aa2ff',
    done: '#4fd9c0',
    danger: '#ff8a7a',
  },
  {
    id: 'ink',
    surface: '#0b0c0d',
    raised: '#1a1c1e',
    ink: '#f2f3f0',
    voice: '#ff4f8b',
    done: '#45d7a2',
    danger: '#ff7a68',
  },
  {
    id: 'paper',
    surface: '#f6f7f3',
    raised: '#e4e7df',
    ink: '#1d2023',
    voice: '#e0316f',
    done: '#0f7a55',
    danger: '#c0392b',
  },
  {
    id: 'pine',
    surface: '#0f231c',
    raised: '#1b3529',
    ink: '#e6f1ea',
    voice: '#ffb24f',
    done: '#5ceab3',
    danger: '#ff8a7a',
  },
  {
    id: 'plum',
    surface: '#241426',
    raised: '#382038',
    ink: '#f5eaf3',
    voice: '#ff6fb1',
    done: '#5ceab3',
    danger: '#ff8a7a',
  },
];

/** Above this luminance a colour carries dark ink. */
const LIGHT_LUMINANCE = 0.45;

function channelsOf(colour: string): number[] {
  const digits = colour.length === 4 ? colour.slice(1).replace(/./g, '$&$&') : colour.slice(1);
  return [0, 2, 4].map((start) => Number.parseInt(digits.slice(start, start + 2), 16));
}

function rgbTriplet(colour: string): string {
  return channelsOf(colour).join(', ');
}

function onDoneInk(done: string): string {
  const [red = 0, green = 0, blue = 0] = channelsOf(done)
    .map((channel) => channel / 255)
    .map((share) => (share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > LIGHT_LUMINANCE ? '#04241a' : '#f4fffa';
}

/** An unknown theme gets the first skin. */
export function barSkinVars(theme: string): Record<`--bar-${string}`, string> {
  const skin = barSkins.find(({ id }) => id === theme) ?? barSkins[0];
  return {
    '--bar-graphite': skin.surface,
    '--bar-graphite-2': skin.raised,
    '--bar-chalk': skin.ink,
    '--bar-pink': skin.voice,
    '--bar-mint': skin.done,
    '--bar-danger': skin.danger,
    '--bar-ink-rgb': rgbTriplet(skin.ink),
    '--bar-on-done': onDoneInk(skin.done),
  };
}
