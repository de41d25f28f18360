// Channels of the credential vault and the saved site logins.
import type {
  AuditEvent,
  CredentialInput,
  CredentialMetadata,
  CredentialRefusal,
  CredentialUseRequest,
  CredentialUseResult,
  KeepDetectedRequest,
  LoginInput,
  LoginView,
  SecretScan,
  VaultDiagnostics,
} from '../../credentials/records.ts';
import { call } from '../member.ts';

type Saved = CredentialMetadata | CredentialRefusal;

const logins = {
  list: call('agent:logins').typed<[], LoginView[]>(),
  save: call('agent:login-save', 'login').typed<
    [login: LoginInput],
    { ok: boolean; error?: string; logins: LoginView[] }
  >(),
  forget: call('agent:login-forget', 'host').typed<[host: string], LoginView[]>(),
  sealed: call('agent:logins-sealed').typed<[], boolean>(),
};

export const credentials = {
  diagnostics: call('credentials:diagnostics').typed<[], VaultDiagnostics>(),
  reset: call('credentials:reset').typed<[], boolean>(),
  list: call('credentials:list').typed<[], CredentialMetadata[]>(),
  get: call('credentials:get', 'credentialId').typed<[id: string], CredentialMetadata | null>(),
  audit: call('credentials:audit', 'credentialId').typed<[id?: string], AuditEvent[]>(),
  forOrigin: call('credentials:for-origin', 'origin').typed<[origin: string], CredentialMetadata[]>(),
  use: call('credentials:use', 'request').typed<[request: CredentialUseRequest], CredentialUseResult>(),
  create: call('credentials:create', 'credential').typed<[credential: CredentialInput], Saved>(),
  update: call('credentials:update', 'credentialId', 'patch').typed<
    [id: string, patch: Partial<CredentialInput>],
    Saved | null
  >(),
  delete: call('credentials:delete', 'credentialId').typed<[id: string], boolean>(),
  canUse: call('credentials:can-use', 'credentialId', 'field', 'origin', 'action').typed<
    [id: string, field: string, origin: string, action: string],
    boolean
  >(),
  getDefault: call('credentials:get-default', 'credentialType').typed<
    [type: string],
    CredentialMetadata | null
  >(),
  setDefault: call('credentials:set-default', 'credentialId', 'credentialType').typed<
    [id: string, type: string],
    boolean
  >(),
  sealed: call('credentials:sealed').typed<[], boolean>(),
  scan: call('credentials:scan', 'text').typed<[text: string], SecretScan>(),
  keepDetected: call('credentials:keep-detected', 'request').typed<[request: KeepDetectedRequest], Saved>(),
  logins,
};
