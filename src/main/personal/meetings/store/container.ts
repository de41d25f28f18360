// A file's content, encrypted by the operating system where that can.
import { platform } from '../../../../platform/current.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';

interface Container {
  enc: 'dpapi' | 'plain';
  /** The text itself, or in Base64 once it is encrypted. */
  body: string;
}

export function contain(text: string): Container {
  const { encryption } = platform();
  return orElse(() => encryption.isAvailable(), false)
    ? { enc: 'dpapi', body: encryption.encrypt(text).toString('base64') }
    : { enc: 'plain', body: text };
}

/** Throws when it cannot be decrypted. */
export function contentOf(container: unknown): string {
  const { enc, body } = asRecord(container);
  const stored = asString(body);
  return enc === 'dpapi' ? platform().encryption.decrypt(Buffer.from(stored, 'base64')) : stored;
}
