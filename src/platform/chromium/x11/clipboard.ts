// The X clipboard. There is no store: the program that copied keeps the content and hands it to whoever pastes.
import type { XEvent } from 'x11';
import { within } from '../../../shared/basics/time.ts';
import type { Clipboard, ClipboardContent } from '../../clipboard.ts';
import { MASK, REPLACE, wordsOf, type XConnection } from './connection.ts';
import { isTerminal } from './terminal.ts';

/** The names that each format goes by, the preferred one first. */
const TARGETS = {
  text: ['UTF8_STRING', 'text/plain;charset=utf-8', 'text/plain', 'STRING'],
  html: ['text/html'],
  rtf: ['text/rtf', 'application/rtf'],
  png: ['image/png'],
};

/** What password managers offer beside a secret, so that nobody keeps it. */
const SECRET_HINT = 'x-kde-passwordManagerHint';

/** An owner that has hung must not hang us. */
const ANSWER_TIMEOUT_MS = 3000;
/** A program that is busy fetches late. */
const FETCH_TIMEOUT_MS = 2000;
const LARGEST_REQUEST_BYTES = 200_000;
const APPEND = 2;
const NEW_VALUE = 0;
const NOW = 0;
const NONE = 0;
/** The selection's atom, which every server has from the start. */
const PRIMARY = 1;

function decodeText(bytes: Buffer, target: string): string {
  if (target === 'STRING') return bytes.toString('latin1');
  const isUtf16 = bytes[0] === 0xff && bytes[1] === 0xfe;
  return new TextDecoder(isUtf16 ? 'utf-16le' : 'utf-8').decode(bytes);
}

function offersOf({ text, html, rtf, png }: ClipboardContent): [target: string, bytes: Buffer][] {
  const asText = (targets: string[], value: string | undefined) =>
    targets.flatMap<[string, Buffer]>((target) =>
      value ? [[target, Buffer.from(value, target === 'STRING' ? 'latin1' : 'utf8')]] : [],
    );
  const picture = TARGETS.png.flatMap<[string, Buffer]>((target) =>
    png?.length ? [[target, Buffer.from(png)]] : [],
  );
  return [
    ...asText(TARGETS.text, text),
    ...asText(TARGETS.html, html),
    ...asText(TARGETS.rtf, rtf),
    ...picture,
  ];
}

export class XClipboard implements Clipboard {
  readonly #x: XConnection;
  readonly #window: number;
  #offers = new Map<number, Buffer>();
  #turns: Promise<unknown> = Promise.resolve();

  constructor(x: XConnection) {
    this.#x = x;
    this.#window = x.createUnmanaged({ x: 0, y: 0, width: 1, height: 1 });
    x.addWatch(this.#window, MASK.PropertyChange);
    x.onEvent((event) => event.name === 'SelectionRequest' && this.#serve(event));
  }

  readText = () =>
    this.#inTurn(async () => (await this.#fetchText(await this.#targets(), TARGETS.text)) ?? '');
  writeText = (text: string) => this.write({ text });

  read(): Promise<ClipboardContent> {
    return this.#inTurn(async () => {
      const offered = await this.#targets();
      const content: ClipboardContent = {};
      for (const format of ['text', 'html', 'rtf'] as const) {
        const value = await this.#fetchText(offered, TARGETS[format]);
        if (value) content[format] = value;
      }
      const png = offered.includes('image/png') ? await this.#fetch('image/png') : undefined;
      if (png?.length) content.png = new Uint8Array(png);
      return content;
    });
  }

  write(content: ClipboardContent): Promise<void> {
    const x = this.#x;
    return this.#inTurn(async () => {
      const offers = offersOf(content).map(
        async ([target, bytes]) => [await x.intern(target), bytes] as const,
      );
      this.#offers = new Map(await Promise.all(offers));
      x.client.SetSelectionOwner(this.#offers.size > 0 ? this.#window : NONE, x.atom('CLIPBOARD'), NOW);
      // Once this is answered, a paste in any program reaches us.
      await this.#owner();
    });
  }

  /**
   * The one paste key that all terminals know takes what was selected last. Elsewhere we leave that alone, since a text that
   * loses it is no longer selected, and could not be replaced.
   */
  async pasteKeys(): Promise<'ctrl+v' | 'shift+insert'> {
    if (!(await this.#isTerminalInFront())) return 'ctrl+v';
    this.#x.client.SetSelectionOwner(this.#window, PRIMARY, NOW);
    return 'shift+insert';
  }

  async selectedInTerminal(): Promise<string | null> {
    if (!(await this.#isTerminalInFront())) return null;
    // What we pasted there last is not selected.
    if ((await this.#owner(PRIMARY)) === this.#window) return '';
    return this.#inTurn(
      async () => (await this.#fetchText(await this.#targets(PRIMARY), TARGETS.text, PRIMARY)) ?? '',
    );
  }

  /** Also true when another program has taken the clipboard over, as some managers do: they hand the text out themselves. */
  async nextFetch(): Promise<boolean> {
    const isText = ({ name, target }: XEvent) => name === 'SelectionRequest' && this.#offers.has(target);
    if (await this.#next(isText, FETCH_TIMEOUT_MS)) return true;
    return (await this.#owner()) !== this.#window;
  }

  formats(): Promise<string[]> {
    return this.#inTurn(async () => {
      const types = (await this.#targets()).map((target) =>
        TARGETS.text.includes(target) ? 'text/plain' : target,
      );
      return [...new Set(types.filter((type) => type.includes('/') || type === SECRET_HINT))];
    });
  }

  /** All transfers go through one property, and a read must not see half of a write. */
  #inTurn<T>(work: () => Promise<T>): Promise<T> {
    const result = this.#turns.then(work);
    this.#turns = result.catch(() => {});
    return result;
  }

  async #targets(selection?: number): Promise<string[]> {
    const atoms = wordsOf((await this.#fetch('TARGETS', selection)) ?? Buffer.alloc(0));
    return Promise.all(
      atoms.map((atom) =>
        this.#x.ask<string>((reply) => this.#x.client.GetAtomName(atom, reply)).catch(() => ''),
      ),
    );
  }

  async #fetchText(offered: string[], wanted: string[], selection?: number): Promise<string | undefined> {
    const target = wanted.find((name) => offered.includes(name));
    const bytes = target && (await this.#fetch(target, selection));
    return bytes ? decodeText(bytes, target) : undefined;
  }

  async #fetch(target: string, selection = this.#x.atom('CLIPBOARD')): Promise<Buffer | undefined> {
    const x = this.#x;
    const targetAtom = await x.intern(target);
    const answer = this.#next((event) => event.name === 'SelectionNotify' && event.target === targetAtom);
    x.client.ConvertSelection(this.#window, selection, targetAtom, x.atom('DORVANE_TRANSFER'), NOW);
    if (!(await answer)?.property) return undefined;
    const { type, data } = await x.property(this.#window, 'DORVANE_TRANSFER');
    if (type === x.atom('INCR')) return this.#fetchInPieces();
    x.client.DeleteProperty(this.#window, x.atom('DORVANE_TRANSFER'));
    return data;
  }

  /** Large content comes piece by piece: each deletion of the property asks for the next, and an empty one ends. */
  async #fetchInPieces(): Promise<Buffer | undefined> {
    const x = this.#x;
    const pieces: Buffer[] = [];
    for (;;) {
      const written = this.#next(
        ({ name, wid, state }) => name === 'PropertyNotify' && wid === this.#window && state === NEW_VALUE,
      );
      x.client.DeleteProperty(this.#window, x.atom('DORVANE_TRANSFER'));
      if (!(await written)) return undefined;
      const { data } = await x.property(this.#window, 'DORVANE_TRANSFER');
      if (data.length === 0) break;
      pieces.push(data);
    }
    x.client.DeleteProperty(this.#window, x.atom('DORVANE_TRANSFER'));
    return Buffer.concat(pieces);
  }

  #isTerminalInFront(): Promise<boolean> {
    return this.#x.focusedProgram().then(isTerminal, () => false);
  }

  #owner(selection = this.#x.atom('CLIPBOARD')): Promise<number> {
    return this.#x.ask((reply) => this.#x.client.GetSelectionOwner(selection, reply));
  }

  #next(matches: (event: XEvent) => boolean, timeoutMs = ANSWER_TIMEOUT_MS): Promise<XEvent | undefined> {
    const { promise, resolve } = Promise.withResolvers<XEvent>();
    const stop = this.#x.onEvent((event) => matches(event) && resolve(event));
    return within(timeoutMs, promise, undefined).finally(stop);
  }

  #serve({ time, requestor, selection, target, property: asked }: XEvent): void {
    const x = this.#x;
    const property = asked || target;
    const isListing = target === x.atom('TARGETS');
    const bytes = this.#offers.get(target);
    if (isListing)
      x.client.ChangeProperty(REPLACE, requestor, property, x.atom('ATOM'), 32, [
        target,
        ...this.#offers.keys(),
      ]);
    for (let at = 0; bytes && at < bytes.length; at += LARGEST_REQUEST_BYTES) {
      const piece = bytes.subarray(at, at + LARGEST_REQUEST_BYTES);
      x.client.ChangeProperty(at === 0 ? REPLACE : APPEND, requestor, property, target, 8, piece);
    }
    const answer = { time, requestor, selection, target, property: isListing || bytes ? property : NONE };
    x.client.SendEvent(requestor, 0, 0, { name: 'SelectionNotify', ...answer });
  }
}
