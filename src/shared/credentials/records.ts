// What pages may know of the wallet and the saved logins. No record here holds a stored secret.

export const CREDENTIAL_TYPES = ['account', 'payment', 'api_key', 'identity'] as const;
export type CredentialType = (typeof CREDENTIAL_TYPES)[number];

export const CREDENTIAL_ACTIONS = ['login', 'checkout', 'api_call', 'form_fill', 'verification'] as const;
export type CredentialAction = (typeof CREDENTIAL_ACTIONS)[number];

export const CREDENTIAL_FIELDS = [
  'username',
  'email',
  'password',
  'pin',
  'card_number',
  'card_expiry',
  'card_cvv',
  'card_holder_name',
  'billing_address',
  'api_key',
  'api_secret',
  'bearer_token',
  'access_token',
  'refresh_token',
  'private_key',
  'phone_number',
  'otp',
  'recovery_code',
  'security_answer',
  'passport_number',
  'government_id',
  'address',
] as const;
export type CredentialField = (typeof CREDENTIAL_FIELDS)[number];

export interface FieldPermission {
  field: string;
  originPattern: string;
  allowedActions: string[];
}

/** `type` is any text: a value kept from a scan is stored under the type that its caller gave. */
export interface CredentialInput {
  type: string;
  label: string;
  origin: string;
  fields: Record<string, string>;
  fieldPermissions: FieldPermission[];
  requiresUserAuth: boolean;
  isDefault?: boolean;
}

export interface DisplayInfo {
  maskedUsername?: string;
  brand?: string;
  last4?: string;
  expiryMonth?: string;
  expiryYear?: string;
  billingCountry?: string;
  provider?: string;
  maskedKey?: string;
  identityType?: string;
  maskedValue?: string;
}

export interface CredentialMetadata {
  id: string;
  type: string;
  label: string;
  allowedOrigins: string[];
  providesFields: string[];
  displayInfo: DisplayInfo;
  requiresUserAuth: boolean;
  isDefault: boolean;
  createdAt: number;
  lastUsedAt?: number;
  useCount: number;
}

export interface CredentialRefusal {
  ok: false;
  error: string;
}

export type VaultIssue =
  | 'encryption-unavailable'
  | 'decryption-failed'
  | 'invalid-format'
  | 'invalid-json'
  | 'file-unreadable';

export interface VaultDiagnostics {
  path: string;
  encryptionAvailable: boolean;
  fileExists: boolean;
  issue: VaultIssue | null;
}

export interface AuditEvent {
  at: number;
  credentialId: string;
  credentialLabel: string;
  credentialType: string;
  /** A host, never a full address. */
  origin: string;
  field?: string;
  action?: string;
  allowed: boolean;
  reason?: string;
}

export interface CredentialUseRequest {
  credentialRef: string;
  /** The name of the entry's field to use. */
  component?: string;
  targetOrigin: string;
  targetPage?: number;
  /** The control to fill, as the background browser's snapshot names it. */
  targetField: string;
  targetDescription: string;
  action?: string;
  userAuthorized?: boolean;
}

export type CredentialUseResult =
  | { success: true; metadata: { label: string; type: string } }
  | { success: false; error: string };

export interface SecretRef {
  id: string;
  type: string;
  component: string;
  label: string;
}

export interface DetectedSecret {
  type: string;
  value: string;
  startIndex: number;
  endIndex: number;
  suggestedRef: SecretRef;
}

export interface SecretScan {
  text: string;
  detectedSecrets: DetectedSecret[];
  /** The last span's first. */
  secretRefs: SecretRef[];
}

export interface KeepDetectedRequest {
  field: string;
  value: string;
  credentialType: string;
  origin: string;
  label?: string;
}

export interface LoginView {
  host: string;
  label: string;
  username: string;
  addedAt: number;
  usedAt?: number;
}

export interface LoginInput {
  /** Any address on the site. */
  host: string;
  label?: string;
  username?: string;
  secret: string;
}
