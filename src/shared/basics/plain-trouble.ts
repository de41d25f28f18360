// What the system says of a disk or a connection ("ENOSPC: no space left on device, write"), in words for the person.

/** Full sentences, which the interface has in its own language too. */
export const SYSTEM_TROUBLES = {
  full: 'The disk is full. Free some space, then try again.',
  held: 'Another program is using that file. Close it there, then try again.',
  refused: 'That file or folder cannot be changed. It may be open in another program, or only for reading.',
  readOnly: 'That disk can only be read. Choose another place.',
  gone: 'That file or folder is not there any more. It was moved or deleted, or its drive is not connected.',
  drive: 'The drive does not answer. Check that it is connected, then try again.',
  longName: 'That name is too long. Make it shorter, then try again.',
  offline: 'There is no connection. Check the internet, then try again.',
  failed: 'The connection failed. Try again in a moment.',
  own: 'Something that Dorvane keeps cannot be read right now. Another program may be using it. Try again in a moment.',
  locked:
    'What Dorvane keeps encrypted is locked. Nothing is lost: unlock your keyring, or sign in to Windows as usual, and it opens by itself.',
} as const;

type Trouble = keyof typeof SYSTEM_TROUBLES;

const TROUBLES: readonly [codes: string, trouble: Trouble][] = [
  ['ENOSPC EDQUOT', 'full'],
  ['EBUSY ETXTBSY', 'held'],
  ['EACCES EPERM', 'refused'],
  ['EROFS', 'readOnly'],
  ['ENOENT ENOTDIR', 'gone'],
  ['EIO ENODEV ENXIO', 'drive'],
  ['ENAMETOOLONG', 'longName'],
  ['ENOTFOUND EAI_AGAIN ENETUNREACH ENETDOWN EHOSTUNREACH', 'offline'],
  ['ECONNREFUSED ECONNRESET ETIMEDOUT EPIPE', 'failed'],
];
const BY_CODE = new Map(
  TROUBLES.flatMap(([codes, trouble]) => codes.split(' ').map((code) => [code, trouble])),
);

/**
 * "EBUSY: resource busy …", "EPERM, Permission denied: …", "getaddrinfo ENOTFOUND …", "connect ECONNREFUSED …": only what
 * the system says itself.
 */
const CODED = /^(?:(E[A-Z]+)[:,] |(?:getaddrinfo|connect|read|write) (E[A-Z_]+)\b)/i;
const CUT_OFF = /^(?:fetch failed|terminated|other side closed|socket hang up)$/i;

/** Any other message comes back as it was. */
export function plainTrouble(message: string): string {
  const [, ofFile, ofConnection] = CODED.exec(message) ?? [];
  const trouble = CUT_OFF.test(message)
    ? 'failed'
    : BY_CODE.get((ofFile ?? ofConnection ?? '').toUpperCase());
  return trouble ? SYSTEM_TROUBLES[trouble] : message;
}
