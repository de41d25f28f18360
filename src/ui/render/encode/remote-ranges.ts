// Reads ranges of files that only the main process can open.
import type { FromEncoder, ToEncoder } from '../../../shared/video-render/port-messages.ts';

export class RemoteRanges {
  readonly #send: (message: FromEncoder) => void;
  readonly #reads = new Map<number, PromiseWithResolvers<Uint8Array>>();
  #lastId = 0;

  constructor(send: (message: FromEncoder) => void) {
    this.#send = send;
  }

  read(key: string, start: number, end: number): Promise<Uint8Array> {
    const id = ++this.#lastId;
    const answer = Promise.withResolvers<Uint8Array>();
    this.#reads.set(id, answer);
    this.#send({ t: 'read', id, key, start, end });
    return answer.promise;
  }

  settle({ id, bytes }: Extract<ToEncoder, { t: 'range' }>): void {
    const read = this.#reads.get(id);
    this.#reads.delete(id);
    if (bytes) read?.resolve(bytes);
    else read?.reject(new Error('the file could not be read'));
  }
}
