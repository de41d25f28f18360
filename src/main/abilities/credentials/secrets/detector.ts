// Keeps secrets out of what the agent reads and stores, by putting a reference in the place of each.
import { createHmac, randomBytes } from 'node:crypto';
import { answerOr } from '../../../../shared/basics/attempt.ts';
import { lazy } from '../../../../shared/basics/lazy.ts';
import type {
  CredentialMetadata,
  DetectedSecret,
  KeepDetectedRequest,
  SecretRef,
  SecretScan,
} from '../../../../shared/credentials/records.ts';
import { digitsOf } from '../cards.ts';
import { createCredential, listCredentialMetadata } from '../vault/vault.ts';
import { SECRET_PATTERNS, type SecretPattern } from './patterns.ts';

interface Finding {
  row: SecretPattern;
  value: string;
  startIndex: number;
  endIndex: number;
}

function* findings(text: string, patterns = SECRET_PATTERNS): Generator<Finding> {
  const taken = new Uint8Array(text.length);
  for (const row of patterns) {
    for (const match of (row.within?.(text) ?? text).matchAll(row.pattern)) {
      const value = match[1] ?? match[0];
      const startIndex = match.index + match[0].lastIndexOf(value);
      const endIndex = startIndex + value.length;
      if (row.confirm?.(value) === false || taken.subarray(startIndex, endIndex).includes(1)) continue;
      taken.fill(1, startIndex, endIndex);
      yield { row, value, startIndex, endIndex };
    }
  }
}

/** Cards and keys are known again by their last four characters; nothing of a password is on display to match. */
function findExistingCredential(
  { row, value }: Finding,
  stored: () => CredentialMetadata[],
): SecretRef | undefined {
  const type = row.credentialType;
  if (type !== 'payment' && type !== 'api_key') return undefined;
  const matches = ({ displayInfo }: CredentialMetadata) =>
    type === 'payment'
      ? displayInfo.last4 === digitsOf(value).slice(-4)
      : displayInfo.maskedKey?.endsWith(value.slice(-4));
  const entry = stored().find((candidate) => candidate.type === type && matches(candidate));
  return (
    entry && {
      id: entry.id,
      type,
      component: type === 'payment' ? 'card_number' : 'api_key',
      label: entry.label,
    }
  );
}

const idKey = lazy(() => randomBytes(32));

/** Its id only tells one secret from another, until the program ends: it opens nothing. */
function proposeCredential({ row, value }: Finding): SecretRef {
  const id = `pending_${createHmac('sha256', idKey()).update(value).digest('hex').slice(0, 8)}`;
  return { id, type: row.credentialType, component: row.type, label: 'Not saved yet' };
}

export function detectAndSanitizeSecrets(text: string, patterns = SECRET_PATTERNS): SecretScan {
  const stored = lazy(listCredentialMetadata);
  const detectedSecrets: DetectedSecret[] = [];
  let sanitized = '';
  let copiedTo = 0;
  for (const finding of Array.from(findings(text, patterns)).sort(
    (one, other) => one.startIndex - other.startIndex,
  )) {
    const { row, value, startIndex, endIndex } = finding;
    // Whatever is wrong with the wallet, the secret is masked.
    const suggestedRef = answerOr(() => findExistingCredential(finding, stored), proposeCredential(finding));
    detectedSecrets.push({ type: row.type, value, startIndex, endIndex, suggestedRef });
    sanitized += `${text.slice(copiedTo, startIndex)}${referenceTo(suggestedRef)}`;
    copiedTo = endIndex;
  }
  const secretRefs = detectedSecrets.map(({ suggestedRef }) => suggestedRef).reverse();
  return { text: sanitized + text.slice(copiedTo), detectedSecrets, secretRefs };
}

const referenceTo = ({ id }: Pick<SecretRef, 'id'>) => `[SECRET_REF:${id}]`;

/** People say their number so that it is used: "text Omar that my mobile is…" */
const IN_REQUESTS = SECRET_PATTERNS.filter(({ type }) => type !== 'phone_number');

export function maskedRequest(text: string): string {
  return detectAndSanitizeSecrets(text, IN_REQUESTS).text;
}

/** A text by the model, with the secrets in it that the person said. Only for what stays with the person. */
export function withSecretsSaid(text: string, said: string): string {
  return detectAndSanitizeSecrets(said, IN_REQUESTS).detectedSecrets.reduce(
    (filled, { value, suggestedRef }) => filled.replaceAll(referenceTo(suggestedRef), () => value),
    text,
  );
}

/** Stores a found value in the wallet. Nobody chose its permissions, so every use of it asks the user. */
export function confirmDetectedSecret(request: KeepDetectedRequest): SecretRef {
  const { field, value, credentialType: type, origin, label = '' } = request;
  if (!field || !value || !type || !origin)
    throw new Error('that value is missing something it needs to be stored');
  const allowedActions = ['login', 'form_fill', ...(type === 'payment' ? ['checkout'] : [])];
  const entry = createCredential({
    type,
    label,
    origin,
    fields: { [field]: value },
    fieldPermissions: [{ field, originPattern: origin, allowedActions }],
    requiresUserAuth: true,
  });
  return { id: entry.id, type, component: field, label: entry.label };
}
