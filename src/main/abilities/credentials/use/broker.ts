// Turns a request to use a secret into a typed value, without the one who asked ever holding it.
import { Slot } from '../../../../shared/basics/slot.ts';
import type {
  AuditEvent,
  CredentialUseRequest,
  CredentialUseResult,
} from '../../../../shared/credentials/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSecretForInjection, recordCredentialUse } from '../vault/vault.ts';
import { listAuditEvents } from './audit.ts';
import type { Injector } from './inject.ts';
import { evaluatePolicy } from './policy.ts';

const log = logger('credentials');

export const browserInjector = new Slot<Injector>('browserInjector');

const failure = (error: string): CredentialUseResult => ({ success: false, error });

async function executeCredentialInjection(
  request: CredentialUseRequest,
  inject: (secret: string) => Promise<boolean>,
): Promise<CredentialUseResult> {
  const decision = evaluatePolicy(request);
  if (!decision.allowed) return failure(decision.reason);
  const { id, label, type } = decision.credential;
  const secret = getSecretForInjection(id, request.component ?? '');
  if (!secret) return failure('secret not found in vault');
  try {
    if (!(await inject(secret))) return failure('injection failed - field not found or not interactable');
  } catch {
    return failure('credential injection failed');
  }
  try {
    recordCredentialUse(id);
  } catch {
    log.warn('a secret was typed, but its use could not be counted');
  }
  return { success: true, metadata: { label, type } };
}

export async function requestCredentialUse(request: CredentialUseRequest): Promise<CredentialUseResult> {
  const inject = browserInjector.current;
  if (!inject) return failure('browser injector not available');
  return executeCredentialInjection(request, (secret) => inject(request, secret));
}

export function credentialActivity(id: string, limit = 20): AuditEvent[] {
  return listAuditEvents(id, limit);
}
