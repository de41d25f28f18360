// What the user reads of a sign-in that did not work. It names the button to press, which a local account does not have.
import { usesLocalApi } from '../../net/addresses.ts';

const WITH_A_SERVICE = {
  notCompleted: 'That sign-in could not be completed. Press Sign in with Google again.',
  linkUsed: 'That sign-in link has already been used. Press Sign in with Google again.',
  timedOut: 'The sign-in timed out. Press Sign in with Google to try again.',
};

const ON_THIS_COMPUTER: typeof WITH_A_SERVICE = {
  notCompleted: 'That sign-in could not be completed. Try again.',
  linkUsed: 'That sign-in link has already been used. Sign in again.',
  timedOut: 'The sign-in timed out. Try again.',
};

export function signInTexts(): typeof WITH_A_SERVICE {
  return usesLocalApi() ? ON_THIS_COMPUTER : WITH_A_SERVICE;
}
