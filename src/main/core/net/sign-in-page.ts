// Hotels and trains answer every request with a page to sign in on, and as if all were well.
import { SaidError } from '../../../shared/basics/failures.ts';
import { said } from '../../../shared/language/said.ts';

/** Call before anything of a download is kept. Throws when a web page came in place of the file. */
export async function refuseWebPage({ headers, body }: Response): Promise<void> {
  if (!headers.get('content-type')?.startsWith('text/html')) return;
  await body?.cancel();
  throw new SaidError(
    said('A web page came in place of the file. Sign in to this network in your browser, and try again.'),
  );
}
