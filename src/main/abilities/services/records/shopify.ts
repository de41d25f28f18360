// The user's Shopify store. It is only ever read.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { str } from '../../connections/services/arguments.ts';
import { minuteOf } from '../formats/times.ts';
import { failedWith, lines } from '../frame/outcomes.ts';
import { type Action, serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

function price(value: unknown): string {
  const { amount, currencyCode } = asRecord(value);
  return `${str(amount)} ${str(currencyCode)}`;
}

async function run(service: Service, operation: string, variables?: UnknownRecord): Promise<UnknownRecord> {
  const { body } = await service.ask({ operation, variables }, `reading ${operation}`);
  const { data, errors } = asRecord(body);
  const message = str(asRecord(asList(errors)[0]).message);
  if (message) failedWith(`Shopify said ${message}`);
  return asRecord(data);
}

function listing(what: string, line: (item: UnknownRecord) => string): Action {
  return async (args, service) => {
    args.takes('query', 'limit');
    const first = args.limit(20, 100);
    const query = args.text('query', 300) || null;
    const data = await run(service, what, { first, query });
    const items = asList(asRecord(data[what]).nodes).map((item) => `- ${line(asRecord(item))}`);
    return { ok: true, text: lines(`${items.length} ${what}:`, items, `No ${what} match.`, first) };
  };
}

const shop: Action = async (args, service) => {
  args.takes('query', 'limit');
  args.limit(20, 100);
  args.text('query', 300);
  const { name, myshopifyDomain, currencyCode } = asRecord((await run(service, 'shop')).shop);
  return { ok: true, text: `${str(name)} — ${str(myshopifyDomain)} — prices in ${str(currencyCode)}.` };
};

export const shopifyTool = serviceTool({
  name: 'shopify.store',
  service: 'shopify',
  choice: 'what',
  args: '{ "what": "shop" | "orders" | "products" | "customers", "query"?: "financial_status:paid", "limit"?: 20 }',
  reads: ['shop', 'orders', 'products', 'customers'],
  actions: {
    shop,
    orders: listing('orders', (order) => {
      const total = price(asRecord(order.totalPriceSet).shopMoney);
      const status = `${str(order.displayFinancialStatus)}/${str(order.displayFulfillmentStatus)}`;
      const customer = str(asRecord(order.customer).displayName);
      return `${str(order.name)} ${minuteOf(order.createdAt)} ${total} ${status} — ${customer}`;
    }),
    products: listing('products', (product) => {
      const lowest = price(asRecord(product.priceRangeV2).minVariantPrice);
      return `"${str(product.title)}" ${str(product.status)} — from ${lowest} — ${str(product.totalInventory)} in stock`;
    }),
    customers: listing(
      'customers',
      (customer) =>
        `${str(customer.displayName)} <${str(customer.email)}> — ${str(customer.numberOfOrders)} orders, ${price(customer.amountSpent)} spent`,
    ),
  },
});
