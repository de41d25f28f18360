// The envelope that the wallet and the saved logins share: a list, encrypted by the operating system.
import { platform } from '../../../platform/current.ts';
import { parseJson } from '../../../shared/basics/records.ts';
import { canEncrypt, decryptBySystem } from '../../core/store/install-key.ts';

export const NO_ENCRYPTION =
  "This computer's encryption is not available, so nothing was saved. Sign in to Windows normally and try again.";

/** `enc` says "dpapi" on every system. */
export function sealList(list: readonly unknown[]): { enc: 'dpapi'; body: string } {
  if (!canEncrypt()) throw new Error(NO_ENCRYPTION);
  return { enc: 'dpapi', body: platform().encryption.encrypt(JSON.stringify(list)).toString('base64') };
}

/** Throws when the body was not encrypted for this user; undefined when what it holds is not JSON. */
export function unsealBody(body: string): unknown {
  return parseJson(decryptBySystem(Buffer.from(body, 'base64')));
}
