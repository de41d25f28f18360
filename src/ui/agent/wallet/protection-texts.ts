// What encrypts the wallet, as the computer's own system has it.
import { usePlatformCapabilities } from '../../kit/data/use-platform-capabilities.ts';
import { phrase } from '../../kit/language/phrase.ts';

const ON_WINDOWS = {
  howKept: phrase(
    'What you type here is encrypted with your Windows account and stored on this computer. It is never included in anything sent to the AI.',
  ),
  sealed: phrase('Encrypted, unlocked only by your Windows account'),
  unsealed: phrase('Windows could not protect the vault — treat this computer as the only lock'),
  cannotSave: phrase(
    'Windows encryption is not available right now, so the wallet cannot save anything. Nothing is ever stored unencrypted. Sign in to Windows normally and open this page again.',
  ),
  issues: {
    'encryption-unavailable': {
      text: phrase(
        'Windows encryption is unavailable for this app session. Sign in to your Windows account and restart Dorvane.',
      ),
    },
    'decryption-failed': {
      text: phrase(
        'The wallet file exists but Windows could not decrypt it. Check that you are using the same Windows account that saved it.',
      ),
    },
  },
};

const ELSEWHERE = {
  howKept: phrase(
    'What you type here is encrypted for your account on this computer, and stored here. It is never included in anything sent to the AI.',
  ),
  sealed: phrase('Encrypted, unlocked only by your account on this computer'),
  unsealed: phrase('The vault could not be protected — treat this computer as the only lock'),
  cannotSave: phrase(
    'Encryption is not available right now, so the wallet cannot save anything. Nothing is ever stored unencrypted. Unlock your keyring (GNOME Keyring or KWallet) and open this page again.',
  ),
  issues: {
    'encryption-unavailable': {
      text: phrase(
        'Encryption is unavailable for this app session. Unlock your keyring (GNOME Keyring or KWallet) and restart Dorvane.',
      ),
    },
    'decryption-failed': {
      text: phrase(
        'The wallet file exists but could not be decrypted. Check that you are using the same account that saved it.',
      ),
    },
  },
};

export function useProtectionTexts() {
  const { os } = usePlatformCapabilities();
  return os && os !== 'win32' ? ELSEWHERE : ON_WINDOWS;
}
