// The words for an item's masked values and for the lines of its log.
import type { CredentialMetadata } from '../../../shared/credentials/records.ts';
import { localeFor } from '../../../shared/language/local-times.ts';
import { phrase } from '../../kit/language/phrase.ts';

type Labels = Readonly<Record<string, string | undefined>>;

export const walletActionLabels: Labels = {
  login: phrase('Sign in'),
  checkout: phrase('Checkout'),
  api_call: phrase('Service call'),
  form_fill: phrase('Form filling'),
  verification: phrase('Verification'),
};

export const walletFieldLabels: Labels = {
  username: phrase('Username'),
  email: phrase('Email'),
  password: phrase('Password'),
  pin: phrase('PIN'),
  card_number: phrase('Card number'),
  card_expiry: phrase('Expiry'),
  card_cvv: phrase('Security code'),
  card_holder_name: phrase('Name on card'),
  billing_address: phrase('Billing address'),
  api_key: phrase('Secret key'),
  api_secret: phrase('Secret'),
  bearer_token: phrase('Service key'),
  access_token: phrase('Access key'),
  refresh_token: phrase('Renewal key'),
  private_key: phrase('Private key'),
  phone_number: phrase('Phone number'),
  otp: phrase('Verification code'),
  recovery_code: phrase('Recovery code'),
  security_answer: phrase('Security answer'),
  passport_number: phrase('Passport number'),
  government_id: phrase('Government ID'),
  address: phrase('Address'),
};

const DAMAGED = phrase(
  'The wallet file is damaged or uses an unsupported format. Reset wallet will remove it after confirmation.',
);

/** The others are about the encryption, which each system has its own texts for. */
export const FILE_ISSUES = {
  'invalid-json': { text: DAMAGED, offersReset: true },
  'invalid-format': { text: DAMAGED, offersReset: true },
  'file-unreadable': {
    text: phrase('Dorvane cannot read the wallet file. Check file and folder permissions, then retry.'),
  },
};

const CARD_BRANDS: Labels = { visa: 'Visa', mastercard: 'Mastercard', amex: 'Amex', discover: 'Discover' };

export function cardBrandLabel(brand = ''): string {
  return CARD_BRANDS[brand] ?? phrase('Card');
}

export function isPaymentItem(item: CredentialMetadata): boolean {
  return item.type === 'payment';
}

/** Empty when the item has nothing to show. `dots` stands for a card's hidden digits. */
export function maskedValueOf(item: CredentialMetadata, dots: string): string {
  const { last4, maskedUsername, maskedKey, maskedValue } = item.displayInfo;
  return isPaymentItem(item)
    ? `${dots} ${last4 || dots}`
    : (maskedUsername ?? maskedKey ?? maskedValue ?? '');
}

const WITHOUT_A_VALUE: Labels = {
  account: phrase('Username and password'),
  api_key: phrase('Key held on this device'),
};

export function walletItemSubtitle(item: CredentialMetadata): string {
  return maskedValueOf(item, '••••') || (WITHOUT_A_VALUE[item.type] ?? phrase('Held on this device'));
}

export function hostnameOf(address: string): string {
  return URL.parse(address)?.hostname || address;
}

export function shortDateTime(time: number | undefined, language: string): string {
  const date = new Date(time ?? NaN);
  if (Number.isNaN(date.getTime())) return '';
  return date.toLocaleString(localeFor(language), {
    day: 'numeric',
    month: 'short',
    hour: 'numeric',
    minute: '2-digit',
  });
}
