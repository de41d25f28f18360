// Lists the pictures inside a PDF, and takes one out as a picture file.
import { encodePng } from '../../pictures/png.ts';
import { MAX_PIXELS } from '../../pictures/picture-size.ts';
import { FIRST_PNG_PREDICTOR, inflate, unpredict } from './filters.ts';
import {
  dictNumber,
  dictValue,
  filtersOf,
  isImage,
  REFERENCE,
  referredTo,
  scanObjects,
  streamData,
  type PdfObjects,
} from './objects.ts';

const ICC_PROFILE = new RegExp(String.raw`ICCBased\s*${REFERENCE}`);

interface ColorSpace {
  name: string;
  /** 0 when it is not known. */
  components: number;
}

export interface PdfImage {
  /** From 1, and the same each time the file is listed. */
  index: number;
  obj: number;
  gen: number;
  width: number;
  height: number;
  bits: number;
  colorSpace: string;
  filters: string[];
  dataStart: number;
  dataLength: number;
  hasMask: boolean;
  kind: 'jpeg' | 'jp2' | 'png' | 'unsupported';
  why?: string;
}

/** An indexed space names another, so it comes first. */
const NAMED_SPACES: readonly [RegExp, ColorSpace][] = [
  [/Indexed/, { name: 'Indexed', components: 1 }],
  [/DeviceRGB|CalRGB/, { name: 'RGB', components: 3 }],
  [/DeviceGray|CalGray/, { name: 'Gray', components: 1 }],
  [/DeviceCMYK/, { name: 'CMYK', components: 4 }],
];

function colorSpaceOf(value: string | null, objects: PdfObjects): ColorSpace {
  if (!value) return { name: 'none', components: 0 };
  const referred = referredTo(value, objects);
  const text = referred?.body ?? referred?.dict ?? value;
  const named = NAMED_SPACES.find(([pattern]) => pattern.test(text));
  if (named) return named[1];
  if (!text.includes('ICCBased'))
    return { name: text.replace(/[^a-z]/gi, '').slice(0, 16) || 'other', components: 0 };
  const components = dictNumber(objects.get(Number(ICC_PROFILE.exec(text)?.[1]))?.dict ?? '', 'N', 3);
  return { name: components === 1 ? 'Gray' : components === 4 ? 'CMYK' : 'RGB', components };
}

function kindOf(filters: readonly string[], space: ColorSpace, bits: number): Pick<PdfImage, 'kind' | 'why'> {
  const encoding = filters.join('+') || 'raw';
  if (encoding === 'DCTDecode') return { kind: 'jpeg' };
  if (encoding === 'JPXDecode') return { kind: 'jp2' };
  const isPlainColour = space.name !== 'Indexed' && (space.components === 1 || space.components === 3);
  if ((encoding === 'raw' || encoding === 'FlateDecode') && bits === 8 && isPlainColour)
    return { kind: 'png' };
  return {
    kind: 'unsupported',
    why: `${encoding} ${space.name} at ${bits} bits is not a kind this can take out yet`,
  };
}

/** The soft masks of other pictures are left out. */
export function findImages(bytes: Buffer): PdfImage[] {
  const objects = scanObjects(bytes);
  const all = [...objects.values()].sort((first, second) => first.obj - second.obj);
  const masks = new Set(all.map(({ dict }) => referredTo(dict && dictValue(dict, 'SMask'), objects)));
  const images: PdfImage[] = [];
  for (const object of all) {
    const { obj, gen, dict, dataStart, dataLength = 0 } = object;
    if (!dict || !dataStart || !isImage(dict) || masks.has(object)) continue;
    const filters = filtersOf(dict);
    const bits = dictNumber(dict, 'BitsPerComponent', 8);
    const space = colorSpaceOf(dictValue(dict, 'ColorSpace'), objects);
    images.push({
      index: images.length + 1,
      obj,
      gen,
      width: dictNumber(dict, 'Width', 0),
      height: dictNumber(dict, 'Height', 0),
      bits,
      colorSpace: space.name,
      filters,
      dataStart,
      dataLength,
      hasMask: /\/S?Mask/.test(dict),
      ...kindOf(filters, space, bits),
    });
  }
  return images;
}

/** Throws a sentence when the picture cannot be taken out. */
export function extractImage(bytes: Buffer, image: PdfImage): { ext: 'jpg' | 'jp2' | 'png'; bytes: Buffer } {
  const { kind, width, height } = image;
  let data = streamData(bytes, image);
  if (kind === 'jpeg') return { ext: 'jpg', bytes: data };
  if (kind === 'jp2') return { ext: 'jp2', bytes: data };
  if (kind !== 'png') throw new Error(image.why ?? "this picture's kind cannot be taken out");
  if (width * height > MAX_PIXELS)
    throw new Error(`the picture is too large to take out (${width}x${height} pixels)`);

  const channels = image.colorSpace === 'Gray' ? 1 : 3;
  if (image.filters.length > 0) data = inflate(data);
  const objects = scanObjects(bytes);
  const stated = dictValue(objects.get(image.obj)?.dict ?? '', 'DecodeParms');
  const parameters = referredTo(stated, objects)?.dict ?? stated ?? '';
  if (dictNumber(parameters, 'Predictor', 1) >= FIRST_PNG_PREDICTOR) {
    data = unpredict(
      data,
      dictNumber(parameters, 'Columns', width),
      dictNumber(parameters, 'Colors', channels),
    ).pixels;
  }
  if (data.length < width * height * channels)
    throw new Error(`the picture's data is shorter than ${width}x${height} pixels`);
  return { ext: 'png', bytes: encodePng(data, width, height, channels) };
}
