// A wallet entry with its secrets, and the masked view of it that may leave the vault.
import { randomUUID } from 'node:crypto';
import type {
  CredentialInput,
  CredentialMetadata,
  DisplayInfo,
} from '../../../../shared/credentials/records.ts';
import { detectCardBrand, digitsOf } from '../cards.ts';

export interface NewEntry extends CredentialInput {
  /** Details that are no secret: `billingCountry`, `provider`, `identityType`. */
  context?: Record<string, string>;
}

export interface CredentialEntry extends NewEntry {
  id: string;
  isDefault: boolean;
  displayInfo: DisplayInfo;
  createdAt: number;
  updatedAt: number;
  lastUsedAt?: number;
  useCount: number;
}

function maskUsername(username = ''): string {
  if (!username) return '';
  const [name = '', domain] = username.split('@');
  return domain === undefined ? `${name.charAt(0)}***` : `${name.charAt(0)}***@${domain}`;
}

function maskKey(key = ''): string {
  if (!key) return '';
  return key.length <= 8 ? '****' : `${key.slice(0, 4)}****${key.slice(-4)}`;
}

function maskValue(value = ''): string {
  if (!value) return '';
  return value.length <= 4 ? '****' : `****${value.slice(-4)}`;
}

function cardDisplay({ fields, context }: NewEntry): DisplayInfo {
  const { card_number: cardNumber = '', card_expiry: expiry = '' } = fields;
  const [month = '', year = ''] = expiry.split('/').map((part) => part.trim());
  return {
    brand: detectCardBrand(cardNumber),
    last4: digitsOf(cardNumber).slice(-4),
    expiryMonth: month.padStart(2, '0'),
    expiryYear: year.slice(-2),
    ...(context?.billingCountry && { billingCountry: context.billingCountry }),
  };
}

export function buildDisplayInfo(entry: NewEntry): DisplayInfo {
  const { fields, context, origin } = entry;
  switch (entry.type) {
    case 'account':
      return { maskedUsername: maskUsername(fields.username || fields.email) };
    case 'payment':
      return cardDisplay(entry);
    case 'api_key':
      return {
        provider: context?.provider || origin,
        maskedKey: maskKey(fields.api_key || fields.bearer_token),
      };
    case 'identity':
      return {
        identityType: context?.identityType || 'phone',
        maskedValue: maskValue(
          fields.passport_number || fields.government_id || fields.address || fields.phone_number,
        ),
      };
    default:
      return {};
  }
}

export function newEntry(input: NewEntry): CredentialEntry {
  const now = Date.now();
  const named = { ...input, label: input.label.trim() || input.origin, origin: input.origin.toLowerCase() };
  return {
    ...named,
    id: `cred_${randomUUID().replaceAll('-', '').slice(0, 16)}`,
    isDefault: input.isDefault ?? false,
    displayInfo: buildDisplayInfo(named),
    createdAt: now,
    updatedAt: now,
    useCount: 0,
  };
}

export function toMetadata(entry: CredentialEntry): CredentialMetadata {
  const { id, type, label, displayInfo, requiresUserAuth, isDefault, createdAt, lastUsedAt, useCount } =
    entry;
  return {
    id,
    type,
    label,
    allowedOrigins: [...new Set(entry.fieldPermissions.map(({ originPattern }) => originPattern))],
    providesFields: [...new Set(entry.fieldPermissions.map(({ field }) => field))],
    displayInfo,
    requiresUserAuth,
    isDefault,
    createdAt,
    lastUsedAt,
    useCount,
  };
}
