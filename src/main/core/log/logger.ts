// A named logger per module. Lines go to the console behind their tag; the log file copies them from there.

export interface Logger {
  info(message: string, ...details: unknown[]): void;
  warn(message: string, ...details: unknown[]): void;
  error(message: string, ...details: unknown[]): void;
}

/** `logger('hotkey').info('armed')` logs "[hotkey] armed". */
export function logger(tag: string): Logger {
  return {
    info: (message, ...details) => console.log(`[${tag}] ${message}`, ...details),
    warn: (message, ...details) => console.warn(`[${tag}] ${message}`, ...details),
    error: (message, ...details) => console.error(`[${tag}] ${message}`, ...details),
  };
}

/** What the program found out itself: "ok: true, method: clipboard". It stays readable, so it must hold nobody's words. */
export function facts(record: object): string {
  const known = Object.entries(record).filter(([, value]) => value !== undefined);
  return known.map(([name, value]) => `${name}: ${value}`).join(', ');
}

/** The user's words as the log file masks them, which goes by quotation marks on one line. */
export function inQuotes(words: string): string {
  return `"${words.replace(/["\r\n]+/g, ' ')}"`;
}
