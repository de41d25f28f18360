// Airtable: bases, their tables, and the records in them.
import { asList, asRecord, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, folded } from '../../connections/services/texts.ts';
import { airtableBase, airtableTable } from '../formats/ids.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const FIELDS_SHOWN = 6;
const FIELDS_EXAMPLE = JSON.stringify({ Name: 'Sara', Status: 'New' });

function fieldText(value: unknown, max: number): string {
  return clip(typeof value === 'string' ? value : (JSON.stringify(value) ?? ''), max);
}

function airtableFields(record: unknown): string {
  return Object.entries(asRecord(asRecord(record).fields))
    .slice(0, FIELDS_SHOWN)
    .map(([name, value]) => `${name}: ${fieldText(value, 120)}`)
    .join(' | ');
}

function baseOf(args: CallArguments): string {
  return args.read(
    'base',
    airtableBase,
    '"base" is required — the base id (app…) or its link (see airtable.records bases)',
  );
}

function tablePath(args: CallArguments): string {
  return `/${baseOf(args)}/${args.read('table', airtableTable, '"table" is required')}`;
}

async function bases(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const { body } = await service.ask({ path: '/meta/bases' }, 'listing bases');
  const found = asList(asRecord(body).bases)
    .map(asRecord)
    .map(({ name, id, permissionLevel }) => `- ${str(name)} — base ${str(id)} (${str(permissionLevel)})`);
  const none = 'No bases were shared with Dorvane. The user can add more by connecting Airtable again.';
  return { ok: true, text: lines('Bases Dorvane can see:', found, none) };
}

async function tables(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('base');
  const { body } = await service.ask({ path: `/meta/bases/${baseOf(args)}/tables` }, 'reading the base');
  const found = asList(asRecord(body).tables).map((item) => {
    const { name, id, fields } = asRecord(item);
    const names = asList(fields).map((field) => str(asRecord(field).name));
    return `- ${str(name)} — table ${str(id)} — fields: ${names.join(', ')}`;
  });
  return { ok: true, text: lines('Tables:', found, 'No tables.') };
}

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('base', 'table', 'formula', 'limit');
  const limit = args.limit(25, 100);
  const formula = args.text('formula', 800);
  const query = { pageSize: limit, maxRecords: limit, filterByFormula: formula || undefined };
  const { body } = await service.ask({ path: tablePath(args), query }, 'listing records');
  const found = asList(asRecord(body).records).map(
    (record) => `- ${airtableFields(record)} — record ${str(asRecord(record).id)}`,
  );
  return { ok: true, text: lines(`${found.length} record(s):`, found, 'No records match.', limit) };
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('base', 'table', 'record');
  const record = args.matching('record', /^rec[a-z\d]{10,24}$/i, '"record" is required — its id (rec…)');
  const { body } = await service.ask({ path: `${tablePath(args)}/${record}` }, 'reading the record');
  const fields = Object.entries(asRecord(asRecord(body).fields)).map(
    ([name, value]) => `${name}: ${fieldText(value, 2000)}`,
  );
  return { ok: true, text: lines(`Record ${record}:`, fields, 'The record is empty.') };
}

function givenFields({ values }: CallArguments): UnknownRecord {
  const fields = asRecord(values.fields);
  if (Object.keys(fields).length === 0)
    refused(`"fields" is required — an object of field names to values: ${FIELDS_EXAMPLE}`);
  if (Object.values(fields).some((value) => value === null || isRecord(value)))
    refused("each field's value must be text, a number, true/false or a list");
  return fields;
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('base', 'table', 'fields');
  const fields = givenFields(args);
  const path = tablePath(args);
  const body = { fields, typecast: true };
  const made = await service.ask({ method: 'POST', path, body }, 'adding the record');
  const id = str(asRecord(made.body).id);
  const found = id ? await service.peek({ path: `${path}/${id}` }) : null;
  const written = asRecord(asRecord(found?.body).fields);
  const isSame = Object.entries(fields).every(
    ([name, value]) => typeof value !== 'string' || folded(str(written[name])) === folded(value),
  );
  if (!found?.ok || !isSame)
    return unconfirmed(
      `Added record ${id}`,
      'reading the record back did not show the same fields',
      'airtable.records read',
    );
  return proved(`Added the record, read back — record ${id}: ${airtableFields(found.body)}`, {
    claim: 'the Airtable record exists with the fields asked for, read back by id',
    detail: `record ${id}`,
  });
}

export const airtableTool = serviceTool({
  name: 'airtable.records',
  service: 'airtable',
  args: `{ "action": "bases" | "tables" | "list" | "read" | "create", "base"?: "app… or link", "table"?: "name or tbl…", "record"?: "rec…", "formula"?: "{Status}='New'", "fields"?: { "Name": "Sara" }, "limit"?: 25 }`,
  reads: ['bases', 'tables', 'list', 'read'],
  actions: { bases, tables, list, read, create },
});
