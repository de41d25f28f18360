// A file's content, encrypted by the operating system where that can: {"enc": "dpapi" or "plain", "body": …}.
import { platform } from '../../../../platform/current.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { decryptBySystem } from '../../../core/store/install-key.ts';

interface Contained {
  /** What to write. */
  content: string;
  isEncrypted: boolean;
}

export function contain(text: string): Contained {
  const { encryption } = platform();
  if (!orElse(() => encryption.isAvailable(), false))
    return { content: JSON.stringify({ enc: 'plain', body: text }), isEncrypted: false };
  // Base64 needs no escaping, and looking for what does takes longer than all the rest.
  const body = encryption.encrypt(text).toString('base64');
  return { content: `{"enc":"dpapi","body":"${body}"}`, isEncrypted: true };
}

/** Throws when it cannot be decrypted, an `UnreadableNow` where that may change. */
export function contentOf(contained: string): string {
  const { enc, body } = asRecord(JSON.parse(contained));
  const stored = asString(body);
  return enc === 'dpapi' ? decryptBySystem(Buffer.from(stored, 'base64')) : stored;
}
