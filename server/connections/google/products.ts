// Google's products: the permissions that each needs, and the API that its requests go to.
import type { OutsideName } from '../../../src/main/core/net/addresses.ts';
import { GOOGLE_PRODUCTS, type GoogleProduct } from '../../../src/shared/connections/catalogue.ts';
import { GOOGLE_SCOPES } from '../../../src/shared/connections/google-scopes.ts';

interface GoogleApi {
  product: GoogleProduct;
  address: OutsideName;
}

/** By the `api` of a request. */
export const GOOGLE_APIS: Readonly<Record<string, GoogleApi>> = {
  // Only for the calendar routes: the program asks those.
  calendar: { product: 'calendar', address: 'googleCalendar' },
  gmail: { product: 'gmail', address: 'googleMail' },
  gmailSend: { product: 'gmail', address: 'googleMail' },
  docs: { product: 'docs', address: 'googleDocs' },
  sheets: { product: 'sheets', address: 'googleSheets' },
  drive: { product: 'drive', address: 'googleDrive' },
  meet: { product: 'meet', address: 'googleMeet' },
  meetCreate: { product: 'meet', address: 'googleMeet' },
};

/** The products that a grant covers in full. */
export function productsOf(scopes: readonly string[]): GoogleProduct[] {
  return GOOGLE_PRODUCTS.filter((product) => GOOGLE_SCOPES[product].every((scope) => scopes.includes(scope)));
}
