// A worker's line to the main process, on whichever host started it.

export interface ParentPort {
  post(message: unknown): void;
  onMessage(listener: (message: unknown) => void): void;
}

/** What Electron puts on `process` in a utility process. */
interface UtilityPort {
  postMessage(message: unknown): void;
  on(event: 'message', listener: (event: { data: unknown }) => void): unknown;
}

export function parentPort(): ParentPort {
  const utility: UtilityPort | undefined = Reflect.get(process, 'parentPort');
  if (utility) {
    return {
      post: (message) => utility.postMessage(message),
      onMessage: (listener) => void utility.on('message', (event) => listener(event.data)),
    };
  }
  process.once('disconnect', () => process.exit(0));
  // Ctrl+C in a terminal reaches every process. The program ends its workers itself, once it has no more use for them.
  process.on('SIGINT', () => {});
  return {
    post: (message) => {
      if (process.connected) process.send?.(message);
    },
    onMessage: (listener) => void process.on('message', listener),
  };
}
