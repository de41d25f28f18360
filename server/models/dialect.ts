// Providers differ in which tuning fields they accept. One that objects to a field is asked again without it.
import type { UnknownRecord } from '../../src/shared/basics/records.ts';
import type { Reply } from '../http/route.ts';

/** A call means the same without these. */
const TUNING_FIELDS = ['thinking', 'reasoning_effort', 'reasoning_format', 'stream_options', 'temperature'];
const OLD_CAP = 'max_tokens';
const NEW_CAP = 'max_completion_tokens';

/** The fields objected to so far, by provider and model, so that only the first call pays for finding out. */
const objections = new Map<string, string[]>();

function adapted(body: UnknownRecord, refusedFields: readonly string[]): UnknownRecord {
  const kept = Object.fromEntries(Object.entries(body).filter(([field]) => !refusedFields.includes(field)));
  return refusedFields.includes(OLD_CAP) ? { ...kept, [NEW_CAP]: body[OLD_CAP] } : kept;
}

function fieldsObjectedTo({ status, body: complaint }: Reply, sent: UnknownRecord): string[] {
  if ((status !== 400 && status !== 422) || typeof complaint !== 'string') return [];
  const named = TUNING_FIELDS.filter((field) => complaint.includes(field));
  if (complaint.includes(NEW_CAP) && /unsupported|not supported/i.test(complaint)) named.push(OLD_CAP);
  return named.filter((field) => field in sent);
}

export async function sendInDialect(
  speaker: string,
  body: UnknownRecord,
  send: (body: UnknownRecord) => Promise<Reply>,
): Promise<Reply> {
  let refusedFields = objections.get(speaker) ?? [];
  // Every round takes at least one more field out, so this ends.
  for (;;) {
    const sent = adapted(body, refusedFields);
    const reply = await send(sent);
    if (reply.status < 300) objections.set(speaker, refusedFields);
    const more = fieldsObjectedTo(reply, sent);
    if (more.length === 0) return reply;
    refusedFields = [...refusedFields, ...more];
  }
}
