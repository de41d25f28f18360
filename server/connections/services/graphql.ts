// Linear and Shopify take queries, which could ask for anything. The program names an operation, and these are all.
import { outsideUrl } from '../../../src/main/core/net/addresses.ts';
import { Refused } from '../../http/route.ts';
import { type Connector, type ConnectorCall, tokenConnector } from '../connector.ts';

function operations(path: string, queries: Readonly<Record<string, string>>): Connector['operations'] {
  return Object.fromEntries(
    Object.entries(queries).map(([name, query]) => [
      name,
      (variables, send) => send({ method: 'POST', path, body: { query, variables } }),
    ]),
  );
}

const ISSUE = 'id identifier title url state { name } assignee { name }';

const LINEAR_QUERIES = {
  teams: 'query { teams(first: 100) { nodes { id key name } } }',
  issues: `query ($filter: IssueFilter, $first: Int) { issues(filter: $filter, first: $first, orderBy: updatedAt) { nodes { ${ISSUE} } } }`,
  issue: `query ($id: String!) { issue(id: $id) { ${ISSUE} description team { id } comments(first: 50) { nodes { body user { name } } } } }`,
  createIssue:
    'mutation ($input: IssueCreateInput!) { issueCreate(input: $input) { success issue { id identifier } } }',
  updateIssue:
    'mutation ($id: String!, $input: IssueUpdateInput!) { issueUpdate(id: $id, input: $input) { success issue { id identifier } } }',
  states:
    'query ($teamId: ID!) { workflowStates(filter: { team: { id: { eq: $teamId } } }, first: 100) { nodes { id name } } }',
  createComment:
    'mutation ($input: CommentCreateInput!) { commentCreate(input: $input) { success comment { id } } }',
  comment: 'query ($id: String!) { comment(id: $id) { id body url } }',
};

export const linearConnector: Connector = {
  ...tokenConnector('linear', 'linearApi', (token) => ({ authorization: token })),
  relays: 'nothing',
  operations: operations('/graphql', LINEAR_QUERIES),
};

const SHOP = 'DORVANE_SHOPIFY_SHOP';
const SHOPIFY_KEY = 'DORVANE_SHOPIFY_KEY';
const MONEY = '{ amount currencyCode }';

function listing(name: string, fields: string): string {
  return `query ($first: Int!, $query: String) { ${name}(first: $first, query: $query, reverse: true) { nodes { ${fields} } } }`;
}

const SHOPIFY_QUERIES = {
  shop: 'query { shop { name myshopifyDomain currencyCode } }',
  orders: listing(
    'orders',
    `name createdAt totalPriceSet { shopMoney ${MONEY} } displayFinancialStatus displayFulfillmentStatus customer { displayName }`,
  ),
  products: listing('products', `title status totalInventory priceRangeV2 { minVariantPrice ${MONEY} }`),
  customers: listing('customers', `displayName email numberOfOrders amountSpent ${MONEY}`),
};

function shopHost(read: ConnectorCall['read']): string {
  const name = read(SHOP)
    .trim()
    .toLowerCase()
    .replace(/^https:\/\//, '')
    .replace(/(?:\.myshopify\.com)?\/*$/, '');
  if (/^[a-z\d][a-z\d-]{0,60}$/.test(name)) return `${name}.myshopify.com`;
  throw new Refused(409, `${SHOP} must be the name before ".myshopify.com".`);
}

export const shopifyConnector: Connector = {
  variables: [SHOP, SHOPIFY_KEY],
  base: ({ read }) => outsideUrl(`https://${shopHost(read)}/admin/api/2025-07`),
  headers: ({ read }) => ({ 'x-shopify-access-token': read(SHOPIFY_KEY) }),
  relays: 'nothing',
  operations: operations('/graphql.json', SHOPIFY_QUERIES),
};
