// A domain's name as people write it, its registration, and how the three sources about it are shown.
import { asList, asRecord, asString, asTrimmed, toText } from '../../../../shared/basics/records.ts';
import { type Capture, captureDate, snapshotUrl } from './captures.ts';
import type { FirstCertificate } from './certificate-log.ts';

const MIN_DOMAIN_CHARS = 3;
const MAX_DOMAIN_CHARS = 253;
const DATE_CHARS = 'YYYY-MM-DD'.length;

const LABEL = String.raw`(?!-)[a-z0-9\u{A1}-\u{10FFFF}-]{1,63}(?<!-)`;
const LAST_LABEL = String.raw`(?=[a-z\u{A1}-\u{10FFFF}])[a-z0-9\u{A1}-\u{10FFFF}-]{2,63}(?<!-)`;
const DOMAIN = new RegExp(String.raw`^(?:${LABEL}\.)+${LAST_LABEL}$`, 'u');

export interface DomainRecord {
  status: string[];
  nameservers: string[];
  created?: string;
  updated?: string;
  expires?: string;
  registrar?: string;
}

export type Outcome<Found> = { ok: true; found: Found } | { ok: false; why: string };

/** "https://www.Example.com:8080/a" gives "example.com"; null for what is no domain. */
export function normaliseDomain(text: string): string | null {
  const host = text
    .trim()
    .replace(/^[a-z]+:\/\//i, '')
    .replace(/[/?#:].*$/s, '')
    .replace(/\.$/, '')
    .toLowerCase()
    .replace(/^www\./, '');
  const fits = host.length >= MIN_DOMAIN_CHARS && host.length <= MAX_DOMAIN_CHARS;
  return fits && DOMAIN.test(host) ? host : null;
}

function registrarOf(entities: readonly unknown[]): string | undefined {
  const registrar = entities.map(asRecord).find(({ roles }) => asList(roles).includes('registrar'));
  if (!registrar) return undefined;
  // A vCard is ["vcard", [[name, parameters, type, value], ...]].
  const properties = asList(asList(registrar.vcardArray)[1]).map(asList);
  const name = properties.filter(([property]) => property === 'fn').map((property) => asTrimmed(property[3]));
  const id = toText(asRecord(asList(registrar.publicIds)[0]).identifier);
  return name.find(Boolean) ?? (id ? `IANA registrar ${id}` : undefined);
}

export function parseRdap(json: unknown): DomainRecord {
  const { status, nameservers, events, entities } = asRecord(json);
  const dates = new Map<string, string>();
  for (const { eventAction, eventDate } of asList(events).map(asRecord))
    if (asString(eventDate)) dates.set(asString(eventAction).toLowerCase(), asString(eventDate));
  return {
    status: asList(status).map(toText),
    nameservers: asList(nameservers).flatMap(
      (server) => asString(asRecord(server).ldhName).toLowerCase() || [],
    ),
    created: dates.get('registration'),
    updated: dates.get('last changed'),
    expires: dates.get('expiration'),
    registrar: registrarOf(asList(entities)),
  };
}

const dayOf = (date?: string) => date?.slice(0, DATE_CHARS) || 'not given';

function registrationLines(registration: Outcome<DomainRecord>): string[] {
  if (!registration.ok) return [`Registration (RDAP): not available — ${registration.why}`];
  const { created, updated, expires, registrar, status, nameservers } = registration.found;
  return [
    "Registration (RDAP, the registry's own record):",
    `- registered: ${dayOf(created)}`,
    ...(updated ? [`- last changed: ${dayOf(updated)}`] : []),
    `- expires: ${dayOf(expires)}`,
    `- registrar: ${registrar ?? 'not given'}`,
    ...(status.length > 0 ? [`- status: ${status.join(', ')}`] : []),
    ...(nameservers.length > 0 ? [`- nameservers: ${nameservers.join(', ')}`] : []),
    "  (the owner's name and address are redacted in RDAP for almost every domain since 2018; that is normal)",
  ];
}

function certificateLine(domain: string, certificate: Outcome<FirstCertificate | null>): string {
  if (!certificate.ok) return `First HTTPS certificate (crt.sh): not available — ${certificate.why}`;
  if (!certificate.found) return 'First HTTPS certificate (crt.sh): none logged for this name';
  const { date, issuer, name, count } = certificate.found;
  return `First HTTPS certificate (crt.sh, certificate transparency logs): ${dayOf(date)}, issued by ${issuer || 'unknown'} for ${name || domain} — ${count} certificates logged in all`;
}

function captureLine(capture: Outcome<Capture | null>): string {
  const lead = 'First Wayback Machine capture:';
  if (!capture.ok) return `${lead} not available — ${capture.why}`;
  const { found } = capture;
  return found ? `${lead} ${captureDate(found.timestamp)} — ${snapshotUrl(found)}` : `${lead} never captured`;
}

export function renderDomain(
  domain: string,
  registration: Outcome<DomainRecord>,
  certificate: Outcome<FirstCertificate | null>,
  capture: Outcome<Capture | null>,
): string {
  return [
    `${domain}:`,
    ...registrationLines(registration),
    certificateLine(domain, certificate),
    captureLine(capture),
    'The registration date can be later than the site if the domain lapsed and was re-registered; a much older first capture than registration means exactly that. web.archive shows what it said then.',
  ].join('\n');
}
