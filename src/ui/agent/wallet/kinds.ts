// The four kinds of wallet item: what each is called, where it is listed, what it holds and what it may be used for.
import { CreditCard, IdCard, KeyRound, type LucideIcon, UserRound } from 'lucide-react';
import type {
  CredentialAction,
  CredentialField,
  CredentialType,
} from '../../../shared/credentials/records.ts';
import { phrase } from '../../kit/language/phrase.ts';

interface FormField {
  field: CredentialField;
  label: string;
  secret?: boolean;
  digits?: boolean;
  placeholder?: string;
  /** Only for a field that is no secret. */
  autofill?: string;
  hint?: string;
}

export interface WalletType {
  type: CredentialType;
  name: string;
  description: string;
  icon: LucideIcon;
  section: { title: string; note: string };
  useLabel: string;
  /** Granted to every field of a new item. */
  actions: CredentialAction[];
  canBeDefault: boolean;
  fields: FormField[];
}

const OPTIONAL = phrase('Optional');

export const walletTypes: readonly WalletType[] = [
  {
    type: 'account',
    name: phrase('Account'),
    description: phrase('Email or username, and a password.'),
    icon: UserRound,
    section: { title: phrase('Accounts'), note: phrase('Your logins for these sites.') },
    useLabel: phrase('Browser login'),
    actions: ['login', 'form_fill'],
    canBeDefault: true,
    fields: [
      {
        field: 'username',
        label: phrase('Username or email'),
        placeholder: 'you@example.com',
        autofill: 'username',
      },
      {
        field: 'password',
        label: phrase('Password'),
        secret: true,
        hint: phrase('Never leaves this computer. Not shown again.'),
      },
      { field: 'phone_number', label: phrase('Phone number'), secret: true, placeholder: OPTIONAL },
    ],
  },
  {
    type: 'payment',
    name: phrase('Payment'),
    description: phrase('A card. The number stays here.'),
    icon: CreditCard,
    section: {
      title: phrase('Payments'),
      note: phrase('The numbers and the security codes stay here.'),
    },
    useLabel: phrase('Checkout'),
    actions: ['checkout'],
    canBeDefault: true,
    fields: [
      {
        field: 'card_number',
        label: phrase('Card number'),
        secret: true,
        digits: true,
        placeholder: '0000 0000 0000 0000',
      },
      {
        field: 'card_holder_name',
        label: phrase('Name on card'),
        placeholder: phrase('As printed'),
        autofill: 'cc-name',
      },
      { field: 'card_expiry', label: phrase('Expiry'), placeholder: 'MM/YY', autofill: 'cc-exp' },
      {
        field: 'card_cvv',
        label: phrase('Security code'),
        secret: true,
        digits: true,
        placeholder: 'CVC',
        hint: phrase('Kept encrypted on this computer.'),
      },
      { field: 'billing_address', label: phrase('Billing address'), secret: true, placeholder: OPTIONAL },
    ],
  },
  {
    type: 'api_key',
    name: phrase('Secret key'),
    description: phrase('The key to a service.'),
    icon: KeyRound,
    section: {
      title: phrase('Developer keys'),
      note: phrase('Keys that nothing else can read.'),
    },
    useLabel: phrase('Service access'),
    actions: ['api_call'],
    canBeDefault: false,
    fields: [
      {
        field: 'api_key',
        label: phrase('Key or secret'),
        secret: true,
        hint: phrase('Never leaves this computer. Not shown again.'),
      },
    ],
  },
  {
    type: 'identity',
    name: phrase('Phone / identity'),
    description: phrase('A phone number or a document.'),
    icon: IdCard,
    section: {
      title: phrase('Identity'),
      note: phrase('Your phone numbers and documents.'),
    },
    useLabel: phrase('Form filling'),
    actions: ['form_fill'],
    canBeDefault: false,
    fields: [
      { field: 'phone_number', label: phrase('Phone number'), secret: true, placeholder: '+1 555 000 0000' },
      { field: 'address', label: phrase('Address'), secret: true, placeholder: OPTIONAL },
      { field: 'passport_number', label: phrase('Passport number'), secret: true, placeholder: OPTIONAL },
      { field: 'government_id', label: phrase('Government ID'), secret: true, placeholder: OPTIONAL },
    ],
  },
];
