// What the preload and the main process say to each other. Every bridge channel rides on these three.

export const CALL = 'dorvane:call';
export const SEND = 'dorvane:send';
export const PUSH = 'dorvane:push';

/** A failure travels as a value, because Electron would wrap a thrown error's message in words of its own. */
export type Reply = { value: unknown } | { error: string };
