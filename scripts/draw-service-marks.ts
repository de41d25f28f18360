// Redraws the full-colour service marks from the icon packages: `node scripts/draw-service-marks.ts`.
import { writeFile } from 'node:fs/promises';
import logos from '@iconify-json/logos/icons.json' with { type: 'json' };
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { siGoogledocs, siGooglesheets, type SimpleIcon } from 'simple-icons';

interface Drawing {
  body: string;
  width?: number;
  height?: number;
}

/** Docs and Sheets are white lines on one brand colour. */
function inBrandColour({ path, hex }: SimpleIcon): Drawing {
  const lines = '<rect x="5" y="9" width="14" height="12" fill="#fff"/>';
  return { body: `${lines}<path d="${path}" fill="#${hex}"/>`, width: 24, height: 24 };
}

const MARKS: [id: string, side: number, drawing: Drawing][] = [
  ['google', 128, logos.icons['google-icon']],
  ['calendar', 96, logos.icons['google-calendar-2020']],
  ['gmail', 96, logos.icons['google-gmail-2020']],
  ['meet', 96, logos.icons['google-meet-2020']],
  ['docs', 96, inBrandColour(siGoogledocs)],
  ['sheets', 96, inBrandColour(siGooglesheets)],
  ['drive', 96, logos.icons['google-drive-2020']],
];

for (const [id, side, { body, width = logos.width, height = logos.height }] of MARKS) {
  const box = `width="${side}" height="${side}" viewBox="0 0 ${width} ${height}"`;
  const picture = await loadImage(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" ${box}>${body}</svg>`),
  );
  const canvas = createCanvas(side, side);
  canvas.getContext('2d').drawImage(picture, 0, 0);
  const file = new URL(`../src/ui/kit/brand/service-marks/${id}.png`, import.meta.url);
  await writeFile(file, await canvas.encode('png'));
}
