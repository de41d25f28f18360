// The studio's windows: offscreen ones in a session of their own, and the encoding page's, which has a port.
import {
  type BrowserWindowConstructorOptions,
  MessageChannelMain,
  type NativeImage,
  protocol,
  session,
} from 'electron';
import { Emitter } from '../../shared/basics/emitter.ts';
import type { Size } from '../../shared/geometry/rect.ts';
import { VIDEO_PORT } from '../../shared/video-render/port-messages.ts';
import {
  type PagePort,
  type Paint,
  type PaintWindow,
  type PortWindow,
  type PrintOptions,
  printSettings,
  type PrintWindow,
  type Studio,
  type StudioWindowOptions,
  VIDEO_MEDIA_SCHEME,
  VIDEO_PARTITION,
} from '../studio.ts';
import { videoPortPreloadFile } from './built-files.ts';
import { ElectronWindow } from './windows/window.ts';

const DEFAULT_SIZE: Size = { width: 320, height: 240 };

/** As fast as frames are ready. */
const PAINTS_PER_SECOND = 240;

const ISOLATED = {
  contextIsolation: true,
  sandbox: true,
  nodeIntegration: false,
  spellcheck: false,
  backgroundThrottling: false,
};

function hiddenWindow({
  size = DEFAULT_SIZE,
  isTransparent,
}: StudioWindowOptions): BrowserWindowConstructorOptions {
  return {
    ...size,
    show: false,
    frame: false,
    focusable: false,
    skipTaskbar: true,
    enableLargerThanScreen: true,
    useContentSize: true,
    ...(isTransparent && { transparent: true, backgroundColor: '#00000000' }),
  };
}

function offscreenWindow(options: StudioWindowOptions): BrowserWindowConstructorOptions {
  return {
    ...hiddenWindow(options),
    paintWhenInitiallyHidden: true,
    webPreferences: { ...ISOLATED, offscreen: { deviceScaleFactor: 1 }, partition: VIDEO_PARTITION },
  };
}

function paintOf(image: NativeImage): Paint {
  return {
    size: image.getSize(),
    // Only this one pixel is copied.
    pixelAt: (point) => image.crop({ ...point, width: 1, height: 1 }).toBitmap(),
    toBitmap: () => image.toBitmap(),
  };
}

/** What its pages play is for the program, never for the user's ears. */
class StudioWindow extends ElectronWindow {
  constructor({ name }: StudioWindowOptions, options: BrowserWindowConstructorOptions) {
    super({ name, kind: 'hidden' }, options);
    this.native?.webContents.setAudioMuted(true);
  }
}

class ElectronPainter extends StudioWindow implements PaintWindow {
  readonly #paints = new Emitter<[Paint]>();
  readonly paints = {
    kind: 'reported' as const,
    on: this.#paints.on,
    askForOne: () => this.native?.webContents.invalidate(),
  };

  constructor(options: StudioWindowOptions & { size: Size }) {
    super(options, offscreenWindow(options));
    const { size } = options;
    // Windows may have kept the frame within the screen.
    this.native?.setContentSize(size.width, size.height);
    this.native?.webContents.on('paint', (_event, _changed, image) => {
      if (!image.isEmpty()) this.#paints.emit(paintOf(image));
    });
    this.on('loaded', () => this.native?.webContents.setFrameRate(PAINTS_PER_SECOND));
  }
}

class ElectronPrinter extends StudioWindow implements PrintWindow {
  async printToPdf(options: PrintOptions): Promise<Uint8Array> {
    if (!this.native) throw new Error('The window is closed.');
    return this.native.webContents.printToPDF({ pageSize: 'A4', ...printSettings(options) });
  }
}

class ElectronPortWindow extends StudioWindow implements PortWindow {
  openPort(): PagePort {
    const { port1, port2 } = new MessageChannelMain();
    const messages = new Emitter<[unknown]>();
    const losses = new Emitter();
    port1.on('message', ({ data }) => messages.emit(data));
    port1.on('close', () => losses.emit());
    port1.start();
    this.native?.webContents.postMessage(VIDEO_PORT, null, [port2]);
    return {
      post: async (message) => port1.postMessage(message),
      onMessage: messages.on,
      onLost: losses.on,
      close: () => port1.close(),
    };
  }
}

export const electronStudio: Studio = {
  registerMediaScheme: () =>
    protocol.registerSchemesAsPrivileged([
      {
        scheme: VIDEO_MEDIA_SCHEME,
        privileges: {
          standard: true,
          secure: true,
          supportFetchAPI: true,
          corsEnabled: true,
          stream: true,
          bypassCSP: false,
        },
      },
    ]),

  serveMedia(answer) {
    const own = session.fromPartition(VIDEO_PARTITION);
    if (!own.protocol.isProtocolHandled(VIDEO_MEDIA_SCHEME)) own.protocol.handle(VIDEO_MEDIA_SCHEME, answer);
    own.setPermissionRequestHandler((_page, _permission, decide) => decide(false));
    own.setPermissionCheckHandler(() => false);
  },

  mediaAddress: (grantId) => `${VIDEO_MEDIA_SCHEME}://file/${grantId}`,

  openWindow: (options) => new StudioWindow(options, offscreenWindow(options)),
  openPainter: (options) => new ElectronPainter(options),
  openPrinter: (options) =>
    new ElectronPrinter(options, {
      ...hiddenWindow(options),
      webPreferences: { ...ISOLATED, javascript: false },
    }),
  openPortWindow(options) {
    const webPreferences = { ...ISOLATED, preload: videoPortPreloadFile(), partition: VIDEO_PARTITION };
    return new ElectronPortWindow(options, { ...hiddenWindow(options), webPreferences });
  },
};
