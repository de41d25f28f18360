// A window that only remembers what it was told.
import { EventEmitter } from 'node:events';
import type { Picture } from '../../../src/platform/images.ts';
import type { AppWindow, PageSource, WindowEvents, WindowOptions } from '../../../src/platform/windows.ts';
import { Emitter, type Unsubscribe } from '../../../src/shared/basics/emitter.ts';
import type { Rect } from '../../../src/shared/geometry/rect.ts';
import { blankPicture } from './blank-picture.ts';

export class FakeWindow implements AppWindow {
  readonly name: string;
  readonly options: WindowOptions;
  readonly sent: { channel: string; args: unknown[] }[] = [];
  readonly pushes = new Emitter<[channel: string, args: unknown[]]>();
  readonly evaluated: string[] = [];
  /** What was typed into the page, with a line feed for each Enter. */
  typed = '';
  page: PageSource | undefined;
  inlineUrl: string | undefined;
  opacity = 1;
  clickThrough = false;
  focusable: boolean;
  maximized = false;
  onAllDesktops = false;
  timesRaised = 0;
  isFlashing = false;
  onTop: boolean;

  readonly #events = new EventEmitter();
  #bounds: Rect;
  #pageState: 'empty' | 'loading' | 'loaded' | 'crashed' = 'empty';
  #visible = false;
  #focused = false;
  #closed = false;

  constructor(options: WindowOptions) {
    this.name = options.name;
    this.options = options;
    this.focusable = options.focusable ?? ['framed', 'alert'].includes(options.kind);
    this.onTop = ['floating', 'alert'].includes(options.kind);
    this.#bounds = { x: 0, y: 0, width: 800, height: 600, ...options.bounds };
  }

  /** The first value of each push on `channel`, oldest first. */
  payloads(channel: string): unknown[] {
    return this.sent.filter((push) => push.channel === channel).map((push) => push.args[0]);
  }

  emit<Event extends keyof WindowEvents>(event: Event, ...args: WindowEvents[Event]): void {
    this.#events.emit(event, ...args);
  }

  crash(reason = 'crashed'): void {
    this.#pageState = 'crashed';
    this.emit('crashed', reason);
  }

  on<Event extends keyof WindowEvents>(
    event: Event,
    listener: (...args: WindowEvents[Event]) => void,
  ): Unsubscribe {
    const name: string = event;
    this.#events.on(name, listener);
    return () => void this.#events.off(name, listener);
  }

  load(page: PageSource): void {
    if (this.#closed) return;
    this.page = page;
    this.inlineUrl = 'html' in page ? `data:text/html,${encodeURIComponent(page.html)}` : undefined;
    this.#pageState = 'loading';
    queueMicrotask(() => {
      if (this.#closed) return;
      this.#pageState = 'loaded';
      this.emit('loaded');
    });
  }

  send(channel: string, args: unknown[]): void {
    const copy = structuredClone(args);
    this.sent.push({ channel, args: copy });
    this.pushes.emit(channel, copy);
  }

  async evaluate(script: string): Promise<unknown> {
    this.evaluated.push(script);
    return undefined;
  }

  insertText = async (text: string) => void (this.typed += text);
  pressEnter = () => this.insertText('\n');
  capture = (): Promise<Picture> => blankPicture(this.#bounds);

  show = () => void (this.#visible = !this.#closed);

  bringForward(): void {
    if (this.#closed) return;
    this.#visible = true;
    this.#focused = this.focusable;
  }

  demandAttention(): void {
    if (this.options.kind !== 'framed') {
      this.show();
      this.raise();
    }
    this.isFlashing = true;
  }

  hide(): void {
    this.#visible = false;
    this.#focused = false;
  }

  close(): void {
    if (this.#closed) return;
    this.hide();
    this.#closed = true;
    this.emit('closed');
  }

  maximize = () => void (this.maximized = true);
  minimize = () => this.hide();
  raise = () => void (this.timesRaised += 1);
  setOnTop = (onTop: boolean) => void (this.onTop = onTop || this.options.kind === 'floating');
  blur = () => void (this.#focused = false);
  showOnAllDesktops = () => void (this.onAllDesktops = true);
  isLoading = () => this.#pageState === 'loading';
  isCrashed = () => this.#pageState === 'crashed';
  isVisible = () => this.#visible;
  isFocused = () => this.#focused;
  isClosed = () => this.#closed;
  bounds = () => ({ ...this.#bounds });
  setBounds = (bounds: Partial<Rect>) => void (this.#bounds = { ...this.#bounds, ...bounds });
  setOpacity = (opacity: number) => void (this.opacity = opacity);
  setFocusable = (focusable: boolean) => void (this.focusable = focusable);
  setClickThrough = (clickThrough: boolean) => void (this.clickThrough = clickThrough);
}
