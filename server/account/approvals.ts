// Sign-ins that the user approved in the browser and the program has not collected yet.
import { randomBytes } from 'node:crypto';
import { signInExpired } from '../../src/main/core/account/sign-in/rules.ts';
import { pkceChallenge } from '../../src/main/core/store/digest.ts';

export class Approvals {
  readonly #byChallenge = new Map<string, { code: string; startedAt: number }>();

  /** Gives the code that the browser may hand to the program. */
  approve(challenge: string): string {
    const code = randomBytes(24).toString('base64url');
    this.#byChallenge.set(challenge, { code, startedAt: Date.now() });
    return code;
  }

  /** True once per approval, for the holder of its verifier. A poll has no `code`. */
  redeem(verifier: string, code?: string): boolean {
    const challenge = pkceChallenge(verifier);
    const approval = this.#byChallenge.get(challenge);
    if (!approval || (code !== undefined && code !== approval.code)) return false;
    this.#byChallenge.delete(challenge);
    return !signInExpired(approval, Date.now());
  }
}
