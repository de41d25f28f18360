// Google Sheets: reading cells, and writing them as the user would type them.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import { confirmed } from '../../../agent/tools/checked.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { type Cell, str } from '../../connections/services/arguments.ts';
import { describeValues, encodeRange, sameCells, typedCell } from '../formats/google-files.ts';
import { googleFileId } from '../formats/ids.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { failedWith, need, proved, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const SHEET_READ_ROWS = 200;
const MAX_RANGE = 200;
const TITLES = 'properties.title,sheets.properties.title';
const TITLES_AND_SIZES = 'properties.title,sheets.properties(title,gridProperties(rowCount,columnCount))';
const NOT_THE_CELLS = 'the cells read back are not the ones written';

function spreadsheetLink(id: string): string {
  return `https://${SITES.docs}/spreadsheets/d/${id}/edit`;
}

function valuesRequest(id: string, range: string, query: Record<string, string> = {}) {
  return { api: 'sheets', path: `/spreadsheets/${id}/values/${need(encodeRange(range))}`, query } as const;
}

/** What was typed into the cells, so that a written formula compares with itself. */
function peekFormulas(service: Service, id: string, range: string) {
  return service.peek(valuesRequest(id, range, { valueRenderOption: 'FORMULA' }));
}

const typed = (rows: readonly Cell[][]) => rows.map((row) => row.map(typedCell));

function putRequest(id: string, range: string, values: readonly Cell[][]) {
  return {
    ...valuesRequest(id, range, { valueInputOption: 'USER_ENTERED' }),
    method: 'PUT',
    body: { values: typed(values) },
  } as const;
}

function tabsOf(spreadsheet: unknown) {
  return asList(asRecord(spreadsheet).sheets).map((sheet) => asRecord(asRecord(sheet).properties));
}

function firstTab(spreadsheet: unknown): string {
  return str(tabsOf(spreadsheet)[0]?.title) || 'Sheet1';
}

/** A sheet's name as a range writes it. */
function inRange(tab: string): string {
  return /^\w+$/.test(tab) ? tab : `'${tab.replaceAll("'", "''")}'`;
}

function spreadsheetId(args: CallArguments): string {
  return args.read('spreadsheet', googleFileId, `"spreadsheet" is required — the spreadsheet's link or id`);
}

async function open(service: Service, id: string, fields: string) {
  const request = { api: 'sheets', path: `/spreadsheets/${id}`, query: { fields } } as const;
  const { body } = await service.ask(request, 'opening the spreadsheet');
  return { spreadsheet: body, title: str(asRecord(asRecord(body).properties).title) };
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('title', 'rows', 'values');
  const title = args.requiredText('title', 300);
  const rows = args.isGiven('rows') || args.isGiven('values') ? args.rows() : [];
  const making = {
    api: 'sheets',
    method: 'POST',
    path: '/spreadsheets',
    body: { properties: { title } },
  } as const;
  const { body } = await service.ask(making, 'creating the spreadsheet');
  const id = str(asRecord(body).spreadsheetId);
  if (!id) failedWith('Google made no spreadsheet.');
  const link = spreadsheetLink(id);
  if (rows.length === 0) return confirmed(`Created the spreadsheet "${title}" — ${link}`);

  const tab = inRange(firstTab(body));
  await service.ask(putRequest(id, `${tab}!A1`, rows), 'filling it in');
  const found = await peekFormulas(service, id, tab);
  if (!found?.ok || !sameCells(rows, asRecord(found.body).values))
    return unconfirmed(
      `Created "${title}" with ${rows.length} row(s) — ${link}`,
      NOT_THE_CELLS,
      'google.sheets read',
    );
  return proved(`Created "${title}" with ${rows.length} row(s), read back — ${link}`, {
    claim: `the spreadsheet "${title}" holds the ${rows.length} row(s) asked for, read back`,
    detail: link,
  });
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  const id = spreadsheetId(args);
  args.takes('spreadsheet', 'range');
  const asked = args.text('range', MAX_RANGE);
  need(encodeRange(asked));
  const { spreadsheet, title } = await open(service, id, TITLES_AND_SIZES);
  const tab = firstTab(spreadsheet);
  const range = asked || `${inRange(tab)}!1:${SHEET_READ_ROWS}`;
  const { body } = await service.ask(valuesRequest(id, range), 'reading the cells');
  const { range: named, values } = asRecord(body);
  const tabs = tabsOf(spreadsheet).map(
    (sheet) => `${str(sheet.title)} (${str(asRecord(sheet.gridProperties).rowCount) || '?'} rows)`,
  );
  const isCut = !asked && asList(values).length >= SHEET_READ_ROWS;
  return {
    ok: true,
    text: [
      `"${title}" — ${spreadsheetLink(id)}`,
      ...(tabs.length > 1 ? [`Tabs: ${tabs.join(', ')}`] : []),
      describeValues(values, str(named) || range),
      ...(isCut
        ? [
            `(only the first ${SHEET_READ_ROWS} rows were read — pass a range such as "${inRange(tab)}!201:400" for more; append adds after the last row by itself)`,
          ]
        : []),
    ].join('\n'),
  };
}

async function append(args: CallArguments, service: Service): Promise<CheckedResult> {
  const id = spreadsheetId(args);
  const rows = args.rows();
  args.takes('spreadsheet', 'range', 'rows', 'values');
  const asked = args.text('range', MAX_RANGE);
  need(encodeRange(asked));
  const { spreadsheet, title } = await open(service, id, TITLES);
  const { path } = valuesRequest(id, asked || inRange(firstTab(spreadsheet)));
  const query = { valueInputOption: 'USER_ENTERED', insertDataOption: 'INSERT_ROWS' };
  const adding = {
    api: 'sheets',
    method: 'POST',
    path: `${path}:append`,
    query,
    body: { values: typed(rows) },
  } as const;
  const { body } = await service.ask(adding, 'adding the rows');

  const written = str(asRecord(asRecord(body).updates).updatedRange);
  // A name that cannot stand in a path must not turn a write that went through into a refusal.
  const canRead = written && !/[/\\]/.test(written);
  const found = canRead ? await peekFormulas(service, id, written) : null;
  const added = `Added ${rows.length} row(s) to "${title}"`;
  if (!found?.ok || !sameCells(rows, asRecord(found.body).values))
    return unconfirmed(added, 'the rows read back are not the ones written', 'google.sheets read');
  const link = spreadsheetLink(id);
  return proved(`${added} at ${written}, read back — ${link}`, {
    claim: `${rows.length} row(s) were added to "${title}" at ${written}, read back`,
    detail: link,
  });
}

async function update(args: CallArguments, service: Service): Promise<CheckedResult> {
  const id = spreadsheetId(args);
  const rows = args.rows();
  args.takes('spreadsheet', 'range', 'rows', 'values');
  const range = args.requiredText('range', MAX_RANGE);
  const putting = putRequest(id, range, rows);
  const { title } = await open(service, id, TITLES);
  await service.ask(putting, 'changing the cells');
  const found = await peekFormulas(service, id, range);
  if (!found?.ok || !sameCells(rows, asRecord(found.body).values))
    return unconfirmed(`Changed ${range} in "${title}"`, NOT_THE_CELLS, 'google.sheets read');
  const link = spreadsheetLink(id);
  return proved(`Changed ${range} in "${title}", read back — ${link}`, {
    claim: `${range} in "${title}" holds what was asked, read back`,
    detail: link,
  });
}

export const sheetsTool = serviceTool({
  name: 'google.sheets',
  service: 'sheets',
  version: 2,
  args: '{ "action": "read" | "append" | "update" | "create", "spreadsheet"?: "link or id", "range"?: "Sheet1!A1:C10", "rows"?: [["Name", "Total"], ["Sara", 12]], "title"?: "…" }',
  reads: ['read'],
  actions: { read, append, update, create },
});
