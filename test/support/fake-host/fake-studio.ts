// The studio in memory: its windows remember what they were told, and a test answers for their pages.
import type {
  PagePort,
  Paint,
  PaintWindow,
  PortWindow,
  PrintWindow,
  Studio,
  StudioWindowOptions,
} from '../../../src/platform/studio.ts';
import { Emitter } from '../../../src/shared/basics/emitter.ts';
import { FakeWindow } from './fake-window.ts';

export class FakePainter extends FakeWindow implements PaintWindow {
  readonly painted = new Emitter<[Paint]>();
  timesAsked = 0;
  readonly paints = {
    kind: 'reported' as const,
    on: this.painted.on,
    askForOne: () => void (this.timesAsked += 1),
  };
}

export class FakePort implements PagePort {
  readonly fromPage = new Emitter<[unknown]>();
  readonly lost = new Emitter();
  readonly posted: object[] = [];
  isClosed = false;
  onMessage = this.fromPage.on;
  onLost = this.lost.on;
  post = async (message: object) => void this.posted.push(structuredClone(message));
  close = () => void (this.isClosed = true);
}

class FakePortWindow extends FakeWindow implements PortWindow {
  readonly port = new FakePort();
  openPort = () => this.port;
}

class FakePrinter extends FakeWindow implements PrintWindow {
  printToPdf = async () => Buffer.from('%PDF-');
}

export class FakeStudio implements Studio {
  readonly windows: FakeWindow[] = [];
  answerMedia: ((request: Request) => Promise<Response>) | undefined;
  serveMedia = (answer: (request: Request) => Promise<Response>) => void (this.answerMedia = answer);
  mediaAddress = (grantId: string) => `dorvane-media://file/${grantId}`;
  openWindow = (options: StudioWindowOptions) => this.#keep(new FakeWindow(asHidden(options)));
  openPainter = (options: StudioWindowOptions) => this.#keep(new FakePainter(asHidden(options)));
  openPrinter = (options: StudioWindowOptions) => this.#keep(new FakePrinter(asHidden(options)));
  openPortWindow = (options: StudioWindowOptions) => this.#keep(new FakePortWindow(asHidden(options)));

  #keep<Opened extends FakeWindow>(window: Opened): Opened {
    this.windows.push(window);
    return window;
  }
}

function asHidden({ name, size }: StudioWindowOptions) {
  return { name, kind: 'hidden' as const, bounds: size, bridge: false };
}
