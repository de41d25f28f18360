// The user's Stripe account. It is only ever read.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { str } from '../../connections/services/arguments.ts';
import { dayOf, money, unixDate } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, refused } from '../frame/outcomes.ts';
import { type Action, serviceTool } from '../frame/service-tool.ts';

interface Call {
  query: string;
  limit: number;
  /** Nothing when the call names no days. */
  created: Record<string, number>;
}

function readCall(args: CallArguments): Call {
  args.takes('query', 'days', 'limit');
  const limit = args.limit(20, 100);
  const days = args.isGiven('days') ? Number(args.values.days) : 0;
  const since = Math.floor((Date.now() - days * DAY_MS) / SECOND_MS);
  if (!Number.isFinite(since)) refused('"days" must be a number');
  return { query: args.text('query'), limit, created: args.isGiven('days') ? { 'created[gte]': since } : {} };
}

interface Listing {
  path: string;
  query?: Record<string, string>;
  /** For a refusal: "reading payments". */
  doing: string;
  head: (count: number) => string;
  line: (item: UnknownRecord) => string;
  empty: string;
}

/** An action that lists the records of one path. */
function listing({ path, query, doing, head, line, empty }: Listing): Action {
  return async (args, service) => {
    const { limit, created } = readCall(args);
    const { body } = await service.ask({ path, query: { limit, ...query, ...created } }, doing);
    const items = asList(asRecord(body).data).map((item) => `- ${line(asRecord(item))}`);
    return { ok: true, text: lines(head(items.length), items, empty, limit) };
  };
}

function moneyOf({ amount, currency }: UnknownRecord): string {
  return money(amount, currency);
}

const balance: Action = async (args, service) => {
  readCall(args);
  const { available, pending } = asRecord(
    (await service.ask({ path: '/balance' }, 'reading the balance')).body,
  );
  const total = (entries: unknown) =>
    asList(entries)
      .map((entry) => moneyOf(asRecord(entry)))
      .join(', ') || '0';
  return { ok: true, text: `Stripe balance — available: ${total(available)}; pending: ${total(pending)}.` };
};

/** Part of a line, only when the answer has it. */
function part(text: unknown, before = ''): string {
  return str(text) && ` — ${before}${str(text)}`;
}

function customerLine({ name, email, created, id }: UnknownRecord): string {
  return `${str(name) || '(no name)'} <${str(email)}> since ${dayOf(unixDate(created))} — ${str(id)}`;
}

const customers: Action = async (args, service) => {
  const { query, limit, created } = readCall(args);
  // Neither a quote nor a backslash before the closing one may end the text that is searched for.
  const text = query.replace(/['\\]/g, '');
  const search = text.includes('@') ? `email:'${text}'` : `name~'${text}'`;
  const { body } = query
    ? await service.ask({ path: '/customers/search', query: { limit, query: search } }, 'searching customers')
    : await service.ask({ path: '/customers', query: { limit, ...created } }, 'reading customers');
  const found = asList(asRecord(body).data).map((item) => `- ${customerLine(asRecord(item))}`);
  return { ok: true, text: lines(`${found.length} customer(s):`, found, 'No customers match.', limit) };
};

export const stripeTool = serviceTool({
  name: 'stripe.data',
  service: 'stripe',
  choice: 'what',
  args: '{ "what": "balance" | "payments" | "customers" | "invoices" | "payouts" | "subscriptions", "query"?: "sara@example.com", "days"?: 30, "limit"?: 20 }',
  reads: ['balance', 'payments', 'customers', 'invoices', 'payouts', 'subscriptions'],
  actions: {
    balance,
    payments: listing({
      path: '/payment_intents',
      doing: 'reading payments',
      head: (count) => `${count} payment(s), newest first:`,
      line: (item) =>
        `${unixDate(item.created)} ${moneyOf(item)} ${str(item.status)}${part(item.description)}${part(item.customer, 'customer ')} — ${str(item.id)}`,
      empty: 'No payments.',
    }),
    customers,
    invoices: listing({
      path: '/invoices',
      doing: 'reading invoices',
      head: (count) => `${count} invoice(s):`,
      line: (item) =>
        `${dayOf(unixDate(item.created))} ${money(item.amount_due, item.currency)} ${str(item.status)} — ${str(item.customer_email)} — ${str(item.hosted_invoice_url) || str(item.id)}`,
      empty: 'No invoices.',
    }),
    payouts: listing({
      path: '/payouts',
      doing: 'reading payouts',
      head: (count) => `${count} payout(s):`,
      line: (item) =>
        `arrives ${dayOf(unixDate(item.arrival_date))} ${moneyOf(item)} ${str(item.status)} — ${str(item.id)}`,
      empty: 'No payouts.',
    }),
    subscriptions: listing({
      path: '/subscriptions',
      doing: 'reading subscriptions',
      head: (count) => `${count} subscription(s):`,
      line: (item) => {
        const price = asRecord(asRecord(asList(asRecord(item.items).data)[0]).price);
        const each = `${money(price.unit_amount, price.currency)}/${str(asRecord(price.recurring).interval)}`;
        return `${str(item.status)} ${each} — customer ${str(item.customer)} — ${str(item.id)}`;
      },
      empty: 'No subscriptions.',
      query: { status: 'all' },
    }),
  },
});
