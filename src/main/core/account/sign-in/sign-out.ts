// Signing out takes effect here at once; the server hears of it in the background.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { logger } from '../../log/logger.ts';
import { call } from '../api-call.ts';
import { credentials, forgetCredentials } from '../credentials.ts';
import { cancelSignIn } from './pending.ts';

const log = logger('account');

const SIGN_OUT_REVOKE_TIMEOUT_MS = 8000;

export function signOut(): void {
  const token = credentials()?.token;
  cancelSignIn();
  forgetCredentials();
  if (token) void revoke(token);
}

async function revoke(token: string): Promise<void> {
  try {
    const options = { method: 'POST', headers: { authorization: `Bearer ${token}` } };
    await call('/api/auth/signout', options, SIGN_OUT_REVOKE_TIMEOUT_MS);
  } catch (error) {
    log.warn('could not revoke the token remotely:', errorMessage(error));
  }
}
