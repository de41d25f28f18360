// The maps by which a PDF's fonts turn their character codes into text.
import { decodeStream } from './filters.ts';
import { dictValue, REFERENCE, referredTo, scanObjects, streamData } from './objects.ts';

/** So that one hostile range cannot make a map huge. */
const MAX_RANGE_CODES = 4096;
const HEX = String.raw`<([\da-fA-F]+)>\s*`;
const SINGLE_CODE = new RegExp(HEX + HEX, 'g');
const RANGE = new RegExp(String.raw`${HEX}${HEX}(?:${HEX}|\[([^[\]]*)\])`, 'g');
const FONT_RESOURCES = /\/Font\s*<<([^]{0,4000}?)>>/g;
const RESOURCE = new RegExp(String.raw`/([\w.+-]+)\s+${REFERENCE}`, 'g');

export type CharacterMap = ReadonlyMap<number, string>;
/** By the name that content streams know the font by. */
export type FontMap = ReadonlyMap<string, CharacterMap>;

/** UTF-16 big-endian, with `offset` added to the last unit. */
function fromHex(hex: string, offset = 0): string {
  const units = (hex.match(/.{3,4}/g) ?? []).map((digits) => parseInt(digits, 16));
  return units
    .map((unit, index) => String.fromCharCode(index === units.length - 1 ? unit + offset : unit))
    .join('');
}

function blocks(cmap: string, kind: string): string[] {
  return cmap
    .split(`begin${kind}`)
    .slice(1)
    .map((rest) => rest.split(`end${kind}`, 1).join(''));
}

function readCMap(cmap: string): CharacterMap {
  const map = new Map<number, string>();
  for (const block of blocks(cmap, 'bfchar')) {
    for (const [, code = '', text = ''] of block.matchAll(SINGLE_CODE))
      map.set(parseInt(code, 16), fromHex(text));
  }
  for (const block of blocks(cmap, 'bfrange')) {
    const listsLast = [...block.matchAll(RANGE)].sort(
      (first, second) => Number(!first[3]) - Number(!second[3]),
    );
    for (const [, low = '', high = '', start, list = ''] of listsLast) {
      const first = parseInt(low, 16);
      const length = Math.min(parseInt(high, 16) - first + 1, MAX_RANGE_CODES);
      const texts = start
        ? Array.from({ length }, (_, offset) => fromHex(start, offset))
        : (list.match(/[\da-f]+/gi) ?? []).map((hex) => fromHex(hex));
      for (const [offset, text] of texts.entries()) map.set(first + offset, text);
    }
  }
  return map;
}

/** The pages share one map: of two fonts under one name, the later wins. Fonts in object streams are not seen. */
export function readFontEncodings(bytes: Buffer, text: string): FontMap {
  const objects = scanObjects(bytes);
  const fontOf = new Map<string, number>();
  for (const [, resources = ''] of text.matchAll(FONT_RESOURCES)) {
    for (const [, name = '', object] of resources.matchAll(RESOURCE)) fontOf.set(name, Number(object));
  }
  const fonts = new Map<string, CharacterMap>();
  for (const [name, object] of fontOf) {
    const toUnicode = referredTo(dictValue(objects.get(object)?.dict ?? '', 'ToUnicode'), objects);
    const map = toUnicode?.dict && readCMap(decodeStream(streamData(bytes, toUnicode), toUnicode.dict) ?? '');
    if (map && map.size > 0) fonts.set(name, map);
  }
  return fonts;
}
