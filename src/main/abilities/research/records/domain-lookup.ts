// Asks the registry, the certificate logs and the Internet Archive about a domain.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { askIndex } from './archive.ts';
import type { Capture } from './captures.ts';
import { CertificateLog, type FirstCertificate } from './certificate-log.ts';
import {
  type DomainRecord,
  normaliseDomain,
  type Outcome,
  parseRdap,
  renderDomain,
} from './domain-record.ts';
import { fetchJson, fetchPieces, serviceFault } from './fetch-text.ts';

const REGISTRY_MS = 15 * SECOND_MS;
const CERTIFICATES_MS = 25 * SECOND_MS;
const CERTIFICATES_BYTES = 12_000_000;
const CAPTURE_MS = 20 * SECOND_MS;

async function askRegistry(domain: string, signal: AbortSignal): Promise<Outcome<DomainRecord>> {
  const headers = { accept: 'application/rdap+json, application/json' };
  const address = `${outsideAddress('domainRecords')}/${encodeURIComponent(domain)}`;
  const answer = await fetchJson(address, { signal, headers, timeoutMs: REGISTRY_MS });
  if (!answer.ok) return answer;
  const { status, json } = answer;
  if (status === 404)
    return {
      ok: false,
      why: 'the registry has no record — it is not registered, or its registry does not offer RDAP',
    };
  if (status >= 400) return { ok: false, why: `the registry answered ${status}` };
  return { ok: true, found: parseRdap(json) };
}

async function askCertificates(
  domain: string,
  signal: AbortSignal,
): Promise<Outcome<FirstCertificate | null>> {
  const log = new CertificateLog();
  const address = `${outsideAddress('certificates')}/?q=${encodeURIComponent(domain)}&output=json`;
  const answer = await fetchPieces(
    address,
    { signal, timeoutMs: CERTIFICATES_MS, maxBytes: CERTIFICATES_BYTES },
    (text) => log.take(text),
  );
  if (!answer.ok) return answer;
  const fault = serviceFault(answer.status, log.end());
  if (fault) return fault;
  if (answer.status >= 400) return { ok: false, why: `crt.sh answered ${answer.status}` };
  return { ok: true, found: log.earliestCertificate() };
}

async function askFirstCapture(domain: string, signal: AbortSignal): Promise<Outcome<Capture | null>> {
  const answer = await askIndex(domain, 'limit=1', CAPTURE_MS, signal);
  return answer.ok ? { ok: true, found: answer.captures[0] ?? null } : answer;
}

export async function domainLookup(
  args: UnknownRecord,
  { signal, progress }: Pick<ToolContext, 'signal' | 'progress'>,
): Promise<ToolResult> {
  const asked = (str(args.domain) || str(args.url)).trim();
  const domain = normaliseDomain(asked);
  if (!domain) return failed(`"${asked}" is not a domain — pass one like example.com`);

  progress(said('looking up {domain}', { domain }));
  const [registration, certificate, capture] = await Promise.all([
    askRegistry(domain, signal),
    askCertificates(domain, signal),
    askFirstCapture(domain, signal),
  ]);
  if (signal.aborted) return failed('cancelled');
  if (!registration.ok && !certificate.ok && !capture.ok)
    return failed(
      `none of the registry, crt.sh or the Wayback Machine answered for ${domain} (${registration.why}). HINT: check the internet connection and try once more.`,
    );
  return succeeded(renderDomain(domain, registration, certificate, capture));
}
