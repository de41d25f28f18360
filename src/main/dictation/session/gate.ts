// Whether the user may dictate at all.
import { platform } from '../../../platform/current.ts';
import { said } from '../../../shared/language/said.ts';
import { hasAgreed } from '../../core/account/credentials.ts';
import { appLocked } from '../../core/lifecycle/app-lock.ts';
import { wordedBy } from '../../core/store/interface-words.ts';
import { openBehind, showMainWindow } from '../../core/windows/main-window.ts';
import { barStatus } from './surroundings.ts';

const inWords = wordedBy({
  'Update Dorvane to continue': 'حدّث Dorvane للمتابعة',
  'It hears you again once the update is installed. Click here to install it.':
    'سيسمعك من جديد بعد تثبيت التحديث. اضغط هنا لتثبيته.',
});

let takeBackNotice: (() => void) | undefined;

/** Signed in, the data policy agreed to, and no required update waiting. */
export function gateOpen(): boolean {
  return hasAgreed() && !appLocked();
}

/** A required update hides the bar, so it cannot say this. */
function askForUpdate(): void {
  takeBackNotice?.();
  takeBackNotice = platform().notifications.show({
    title: inWords('Update Dorvane to continue'),
    body: inWords('It hears you again once the update is installed. Click here to install it.'),
    staysUntilAnswered: true,
    onClick: () => showMainWindow('/'),
  });
}

/** A shut gate says what is in the way, and leads to the page that says it too. */
export function passesGate(): boolean {
  if (gateOpen()) return true;
  if (appLocked()) askForUpdate();
  else barStatus(said('Sign in to Dorvane first'), 'failed');
  openBehind('/');
  return false;
}
