// What a step shows to whoever is not signed in: the way to do it, and why.
import { SignInPanel } from '../../../shell/gates/sign-in.tsx';
import type { AccountGateState } from '../../../shell/gates/use-account-gate.ts';
import { Note } from '../../settings/pane-parts.tsx';
import styles from './steps.module.css';

export function SignInFirst({ gate, why }: { gate: AccountGateState; why: string }) {
  return (
    <div className={styles.signIn}>
      <SignInPanel account={gate.account} error={gate.error} stage={gate.stage} />
      <Note id="step-title">{why}</Note>
    </div>
  );
}
