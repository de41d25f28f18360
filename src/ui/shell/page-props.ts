// What the main window hands to the views in its tables. A view declares only the part that it uses.
import type { Account } from '../../shared/account/account.ts';
import type { SettingsAccess } from '../kit/data/use-settings.ts';
import type { AccountGateState } from './gates/use-account-gate.ts';

export interface PageProps extends SettingsAccess {
  /** The whole route, such as "settings/appearance". */
  route: string;
  account: Account | null;
}

export interface OnboardingProps extends SettingsAccess {
  run: 'first' | 'rerun';
  /** The flow signs the user in itself. */
  gate: AccountGateState;
  onFinished: () => void;
}
