// Takes the pages of a scanned PDF out as pictures. A scan keeps each page as one large image.
import { encodePng } from '../../pictures/png.ts';
import { MAX_PIXELS } from '../../pictures/picture-size.ts';
import { FIRST_PNG_PREDICTOR, inflate, unpredict } from './filters.ts';
import { dictNumber, dictValue, filtersOf, isImage, scanObjects, streamData } from './objects.ts';

const MIN_PAGE_SIDE = 400;
const CHANNELS = new Map([
  ['/DeviceGray', 1],
  ['/CalGray', 1],
  ['/DeviceRGB', 3],
  ['/CalRGB', 3],
  ['/DeviceCMYK', 4],
]);
const UNREADABLE_PIXELS = 'pixels in a colour space this cannot read';

export interface ScannedPage {
  page: number;
  width: number;
  height: number;
  /** A JPEG file, or 8-bit pixels row by row. */
  kind: 'jpeg' | 'raw';
  data: Buffer;
  channels: number;
}

/** The picture, or why it cannot be had. */
type Decoded = Pick<ScannedPage, 'kind' | 'data' | 'channels'> | string;

function fromOneBit(data: Buffer, width: number, height: number, inverted: boolean): Decoded {
  const rowBytes = Math.ceil(width / 8);
  if (data.length < rowBytes * height) return UNREADABLE_PIXELS;
  const pixels = Buffer.alloc(width * height);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const isSet = ((data[y * rowBytes + (x >> 3)] ?? 0) & (0x80 >> (x & 7))) !== 0;
      pixels[y * width + x] = isSet === inverted ? 0 : 255;
    }
  }
  return { kind: 'raw', data: pixels, channels: 1 };
}

function cmykToRgb(data: Buffer, pixels: number): Buffer {
  const rgb = Buffer.alloc(pixels * 3);
  const light = (at: number) => 1 - (data[at] ?? 0) / 255;
  for (let pixel = 0; pixel < pixels; pixel++) {
    for (let ink = 0; ink < 3; ink++)
      rgb[pixel * 3 + ink] = Math.round(255 * light(pixel * 4 + ink) * light(pixel * 4 + 3));
  }
  return rgb;
}

function decodePixels(stored: Buffer, dict: string, width: number, height: number): Decoded {
  const pixels = width * height;
  const bits = dictNumber(dict, 'BitsPerComponent', 8);
  const channels =
    CHANNELS.get(dictValue(dict, 'ColorSpace') ?? '') ?? Math.max(1, Math.round(stored.length / pixels));
  let data = stored;
  if (dictNumber(dict, 'Predictor', 1) >= FIRST_PNG_PREDICTOR) {
    const undone = unpredict(
      stored,
      dictNumber(dict, 'Columns', width),
      dictNumber(dict, 'Colors', channels),
      bits,
    );
    if (!undone.sound) return 'a PNG predictor this could not undo';
    data = undone.pixels;
  }
  if (bits === 1) return fromOneBit(data, width, height, /\/Decode\s*\[\s*1\s+0\s*\]/.test(dict));
  if (bits !== 8) return `${bits}-bit pixels`;
  if (![1, 3, 4].includes(channels) || data.length < pixels * channels) return UNREADABLE_PIXELS;
  if (channels === 4) return { kind: 'raw', data: cmykToRgb(data, pixels), channels: 3 };
  return { kind: 'raw', data: data.subarray(0, pixels * channels), channels };
}

function decodeImage(stored: Buffer, dict: string, width: number, height: number): Decoded {
  if (width * height > MAX_PIXELS) return 'pictures too large to show';
  let data = stored;
  for (const filter of filtersOf(dict)) {
    if (filter === 'DCTDecode') return { kind: 'jpeg', data, channels: 3 };
    if (filter !== 'FlateDecode') return filter;
    try {
      data = inflate(data, { cutShort: true });
    } catch {
      return 'a Flate stream that would not inflate';
    }
  }
  return decodePixels(data, dict, width, height);
}

/** `unsupported` holds the distinct reasons why page-size images were not decoded. */
export function scannedPages(bytes: Buffer, limit = 8): { pages: ScannedPage[]; unsupported: string[] } {
  const pages: ScannedPage[] = [];
  const unsupported = new Set<string>();
  for (const object of scanObjects(bytes).values()) {
    const { dict } = object;
    if (pages.length >= limit) break;
    if (!dict || !isImage(dict) || !object.dataLength) continue;
    const [width = 0, height = 0] = ['Width', 'Height'].map((key) => Math.floor(dictNumber(dict, key, 0)));
    if (Math.max(width, height) < MIN_PAGE_SIDE || Math.min(width, height) < 1) continue;
    const decoded = decodeImage(streamData(bytes, object), dict, width, height);
    if (typeof decoded === 'string') unsupported.add(decoded);
    else pages.push({ page: pages.length + 1, width, height, ...decoded });
  }
  return { pages, unsupported: [...unsupported] };
}

export function pageDataUrl({ kind, data, width, height, channels }: ScannedPage): string {
  if (kind === 'jpeg') return `data:image/jpeg;base64,${data.toString('base64')}`;
  return `data:image/png;base64,${encodePng(data, width, height, channels).toString('base64')}`;
}
