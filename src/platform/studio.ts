// The hidden pages that draw, encode and measure media, and print documents. They get no `dorvane` object and no permission, and read only
// the files that the main process has granted them.
import type { Unsubscribe } from '../shared/basics/emitter.ts';
import type { Point, Size } from '../shared/geometry/rect.ts';
import type { AppWindow } from './windows.ts';

/** The scheme of media addresses, where the runtime has schemes. */
export const VIDEO_MEDIA_SCHEME = 'dorvane-media';

/** The session of the pages that draw and measure. Nothing of it is written to disk. */
export const VIDEO_PARTITION = 'dorvane-video-export';

export interface StudioWindowOptions {
  /** Names the window in the log and in tests. */
  name: string;
  size?: Size;
  /** The page's own background is clear, so that only what it draws covers anything. */
  isTransparent?: boolean;
}

/** What a page shows at one moment, in blue, green, red and alpha. */
export interface Paint {
  readonly size: Size;
  pixelAt(point: Point): Uint8Array;
  toBitmap(): Uint8Array;
}

export interface PaintWindow extends AppWindow {
  /** `reported`: each paint is announced. `taken`: a picture of the page is made when it is asked for, as PNG. */
  readonly paints:
    | { kind: 'reported'; on(listener: (paint: Paint) => void): Unsubscribe; askForOne(): void }
    | { kind: 'taken'; take(): Promise<Uint8Array> };
}

export interface PrintOptions {
  landscape?: boolean;
  /** HTML for the foot of each page. Elements of the classes "pageNumber" and "totalPages" are filled in. */
  footer?: string;
}

/** What both hosts ask of Chromium's printer. */
export function printSettings({ landscape = false, footer }: PrintOptions) {
  return {
    landscape,
    preferCSSPageSize: true,
    printBackground: true,
    displayHeaderFooter: footer !== undefined,
    headerTemplate: '<span></span>',
    footerTemplate: footer,
    generateTaggedPDF: true,
    generateDocumentOutline: true,
  };
}

export interface PrintWindow extends AppWindow {
  /** The loaded page as a PDF with tags and an outline: on A4, unless the page's own styles say otherwise. */
  printToPdf(options: PrintOptions): Promise<Uint8Array>;
}

/** The main process's end of a line to one page. Plain data and byte arrays cross it as copies. */
export interface PagePort {
  /** Resolves when the line can take more. */
  post(message: object): Promise<void>;
  onMessage(listener: (message: unknown) => void): Unsubscribe;
  /** The page's end has gone, however that came about. */
  onLost(listener: () => void): Unsubscribe;
  close(): void;
}

export interface PortWindow extends AppWindow {
  /** Hands the page its end of a new line. The page must have loaded. */
  openPort(): PagePort;
}

export interface Studio {
  /** Must come before the program is ready. Absent where media has addresses at the pages' own origin. */
  registerMediaScheme?(): void;
  /** Who answers the requests for media. Each request's address is a media address of `VIDEO_MEDIA_SCHEME`. */
  serveMedia(answer: (request: Request) => Promise<Response>): void;
  /** Where the studio's pages find the file with this grant. Nobody else should look inside it. */
  mediaAddress(grantId: string): string;
  /** An empty hidden window that may read granted files. */
  openWindow(options: StudioWindowOptions): AppWindow;
  /** One whose page is drawn at exactly its size, pixel for pixel, and whose paints can be had. */
  openPainter(options: StudioWindowOptions & { size: Size }): PaintWindow;
  /** One for printing. It runs no scripts and reads no granted files. */
  openPrinter(options: StudioWindowOptions): PrintWindow;
  /** One that talks with the main process over a port. It reads no granted files. */
  openPortWindow(options: StudioWindowOptions): PortWindow;
}
