// Stand-ins for the user's own photographs and recordings.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { ffmpeg } from './ffmpeg.ts';

const TONES = {
  light: { wall: ['#f4ead9', '#cdb794'], table: ['#b98a5c', '#8d623c'], thing: '#f7f2e8', lamp: '#fff6dc' },
  dark: { wall: ['#232a36', '#10141b'], table: ['#3a2a20', '#1a120d'], thing: '#8a5a34', lamp: '#ffb45e' },
} as const;

/** A loaf on a table by a window, soft enough to pass for a photograph. */
export function photograph(tone: keyof typeof TONES, width = 1600, height = 1600): string {
  const { wall, table, thing, lamp } = TONES[tone];
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1600 1600" width="${width}" height="${height}"
    preserveAspectRatio="xMidYMid slice">
    <defs>
      <linearGradient id="w" x2="0.6" y2="1"><stop stop-color="${wall[0]}"/><stop offset="1" stop-color="${wall[1]}"/></linearGradient>
      <linearGradient id="t" x2="0" y2="1"><stop stop-color="${table[0]}"/><stop offset="1" stop-color="${table[1]}"/></linearGradient>
      <radialGradient id="l"><stop stop-color="${lamp}" stop-opacity=".95"/><stop offset="1" stop-color="${lamp}" stop-opacity="0"/></radialGradient>
      <radialGradient id="b" cx=".4" cy=".3"><stop stop-color="#e0a462"/><stop offset=".7" stop-color="#a8652f"/><stop offset="1" stop-color="#6d3c1a"/></radialGradient>
      <filter id="s"><feGaussianBlur stdDeviation="14"/></filter>
      <filter id="m"><feGaussianBlur stdDeviation="3"/></filter>
    </defs>
    <rect width="1600" height="1600" fill="url(#w)"/>
    <g filter="url(#s)"><rect x="180" y="120" width="420" height="620" fill="${lamp}" opacity=".55"/>
      <rect x="380" y="120" width="18" height="620" fill="${wall[1]}"/>
      <circle cx="1160" cy="420" r="420" fill="url(#l)"/></g>
    <rect y="1020" width="1600" height="580" fill="url(#t)"/>
    <ellipse cx="900" cy="1190" rx="430" ry="70" fill="#000" opacity=".35" filter="url(#s)"/>
    <g filter="url(#m)"><ellipse cx="890" cy="1050" rx="390" ry="190" fill="url(#b)"/>
      <path d="M620 960q90-70 170-40M790 920q100-60 190-20M960 930q90-30 160 30" stroke="#f1cf9d" stroke-width="22" fill="none" opacity=".75"/>
      <ellipse cx="330" cy="1130" rx="120" ry="40" fill="${thing}"/><path d="M225 1000h210l-22 150q-83 40-166 0z" fill="${thing}"/></g>
  </svg>`;
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`;
}

/** A clip as an address. `source` and `more` are ffmpeg's. */
export function clipAddress(source: string, ...more: string[]): string {
  const folder = mkdtempSync(path.join(tmpdir(), 'dorvane-clip-'));
  try {
    const file = path.join(folder, 'clip.mp4');
    ffmpeg('-f', 'lavfi', '-i', source, '-pix_fmt', 'yuv420p', ...more, file);
    return `data:video/mp4;base64,${readFileSync(file).toString('base64')}`;
  } finally {
    rmSync(folder, { recursive: true });
  }
}
