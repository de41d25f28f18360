// HubSpot: contacts and deals, and notes on them.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { holds, htmlToText } from '../../connections/services/texts.ts';
import { numericId } from '../formats/ids.ts';
import { dayOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { type Action, serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

type Kind = 'contacts' | 'deals';

const HUBSPOT_PROPERTIES: Readonly<Record<Kind, readonly string[]>> = {
  contacts: ['firstname', 'lastname', 'email', 'company', 'phone', 'lifecyclestage'],
  deals: ['dealname', 'amount', 'dealstage', 'closedate', 'pipeline'],
};

/** HubSpot's own numbers for a note that belongs to one. */
const NOTE_TYPES: Readonly<Record<Kind, number>> = { contacts: 202, deals: 214 };

function objectText(kind: Kind, item: unknown): string {
  const { id, properties } = asRecord(item);
  const value = (name: string) => str(asRecord(properties)[name]);
  if (kind === 'contacts') {
    const name = [value('firstname'), value('lastname')].filter(Boolean).join(' ') || '(no name)';
    const company = value('company');
    return `${name} <${value('email')}>${company && ` — ${company}`} — contact ${str(id)}`;
  }
  const amount = value('amount');
  const closes = dayOf(value('closedate'));
  return `"${value('dealname')}"${amount && ` ${amount}`} — stage ${value('dealstage')}${closes && ` — closes ${closes}`} — deal ${str(id)}`;
}

function listing(kind: Kind): Action {
  return async (args, service) => {
    args.takes('query', 'limit');
    const limit = args.limit(20, 100);
    const query = args.text('query', 200);
    const path = `/crm/v3/objects/${kind}`;
    const properties = HUBSPOT_PROPERTIES[kind];
    const { body } = query
      ? await service.ask(
          { method: 'POST', path: `${path}/search`, body: { query, limit, properties } },
          `searching ${kind}`,
        )
      : await service.ask({ path, query: { limit, properties: properties.join(',') } }, `listing ${kind}`);
    const found = asList(asRecord(body).results).map((item) => `- ${objectText(kind, item)}`);
    return { ok: true, text: lines(`${found.length} ${kind}:`, found, `No ${kind} match.`, limit) };
  };
}

function target({ values }: CallArguments): { kind: Kind; word: 'contact' | 'deal'; id: string } {
  const contact = numericId(values.contact);
  const deal = numericId(values.deal);
  if (contact && deal) refused('name a "contact" or a "deal", not both');
  if (contact) return { kind: 'contacts', word: 'contact', id: contact };
  if (deal) return { kind: 'deals', word: 'deal', id: deal };
  return refused('"contact" or "deal" is required — its id from hubspot.crm contacts or deals');
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('contact', 'deal');
  const { kind, id } = target(args);
  const query = { properties: HUBSPOT_PROPERTIES[kind].join(',') };
  const { body } = await service.ask({ path: `/crm/v3/objects/${kind}/${id}`, query }, 'reading the record');
  const properties = Object.entries(asRecord(asRecord(body).properties))
    .filter(([name, value]) => str(value) && !name.startsWith('hs_object'))
    .map(([name, value]) => `${name}: ${str(value)}`);
  return { ok: true, text: [objectText(kind, body), ...properties].join('\n') };
}

async function note(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('contact', 'deal', 'text');
  const { kind, word, id } = target(args);
  const text = args.requiredText('text', 60_000);
  const types = [{ associationCategory: 'HUBSPOT_DEFINED', associationTypeId: NOTE_TYPES[kind] }];
  const body = {
    properties: { hs_timestamp: new Date().toISOString(), hs_note_body: text },
    associations: [{ to: { id }, types }],
  };
  const path = '/crm/v3/objects/notes';
  const noteId = str(
    asRecord((await service.ask({ method: 'POST', path, body }, 'adding the note')).body).id,
  );
  const query = { properties: 'hs_note_body' };
  const found = noteId ? await service.peek({ path: `${path}/${noteId}`, query }) : null;
  const written = str(asRecord(asRecord(found?.body).properties).hs_note_body);
  // What was sent as plain text may come back as it was, with signs that would pass for tags.
  if (!found?.ok || !(holds(htmlToText(written), text) || holds(written, text)))
    return unconfirmed(
      `Added a note to ${word} ${id}`,
      'reading the note back did not show the same text',
      'hubspot.crm read',
    );
  return proved(`Added a note to ${word} ${id}, read back.`, {
    claim: `the note is on HubSpot ${word} ${id}, read back by id`,
    detail: `note ${noteId}`,
  });
}

export const hubspotTool = serviceTool({
  name: 'hubspot.crm',
  service: 'hubspot',
  args: '{ "action": "contacts" | "deals" | "read" | "note", "query"?: "Sara", "contact"?: "id", "deal"?: "id", "text"?: "…", "limit"?: 20 }',
  reads: ['contacts', 'deals', 'read'],
  actions: { contacts: listing('contacts'), deals: listing('deals'), read, note },
});
