// Draws the program's icons from resources/icons/mark.svg. Run it after changing the mark, and commit the result.
import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { createCanvas, loadImage } from '@napi-rs/canvas';

const ICONS = path.resolve(import.meta.dirname, '../resources/icons');
const WINDOWS_SIZES = [16, 20, 24, 32, 48, 64, 128, 256];
const ICO_HEADER_BYTES = 6;
const ICO_ENTRY_BYTES = 16;

async function drawMark(size: number): Promise<Buffer> {
  const mark = readFileSync(path.join(ICONS, 'mark.svg'), 'utf8');
  const sized = mark.replace('width="64" height="64">', `width="${size}" height="${size}">`);
  const canvas = createCanvas(size, size);
  canvas.getContext('2d').drawImage(await loadImage(Buffer.from(sized)), 0, 0);
  return canvas.encode('png');
}

/** A Windows icon file: a directory of sizes, followed by one PNG for each. */
async function windowsIcon(): Promise<Buffer> {
  const directory = Buffer.alloc(ICO_HEADER_BYTES + ICO_ENTRY_BYTES * WINDOWS_SIZES.length);
  directory.writeUInt16LE(1, 2);
  directory.writeUInt16LE(WINDOWS_SIZES.length, 4);
  const pictures: Buffer[] = [];
  let offset = directory.length;
  for (const [index, size] of WINDOWS_SIZES.entries()) {
    const picture = await drawMark(size);
    const entry = directory.subarray(ICO_HEADER_BYTES + ICO_ENTRY_BYTES * index);
    // Width and height take one byte each, in which 0 means 256. Then come one plane and 32 bits a pixel.
    entry.set([size % 256, size % 256, 0, 0, 1, 0, 32, 0]);
    entry.writeUInt32LE(picture.length, 8);
    entry.writeUInt32LE(offset, 12);
    pictures.push(picture);
    offset += picture.length;
  }
  return Buffer.concat([directory, ...pictures]);
}

writeFileSync(path.join(ICONS, 'mark.png'), await drawMark(512));
writeFileSync(path.join(ICONS, 'icon.ico'), await windowsIcon());
