// Where a provider's calls go, and what it says itself when it refuses one.
import { asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { type Sayable, sentenceIn } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { isWebPage } from '../../net/answers.ts';

/** Users also paste the whole address of a call. */
const ENDPOINT = /\/(?:chat\/completions|audio\/transcriptions)$/;
const LONGEST_WORDS = 200;
/** With these the local API says in a sentence what is wrong with a provider: no credit, a wrong setting, or out of reach. */
const PROBLEM_STATUSES = [402, 424, 501, 502];

/** Null for what is no web address. */
export function providerAddress(base: string, endpoint: string): URL | null {
  const address = URL.parse(base.trim());
  if (!address || !/^https?:$/.test(address.protocol)) return null;
  address.pathname = address.pathname.replace(/\/+$/, '').replace(ENDPOINT, '') + endpoint;
  return address;
}

/** Its own sentence, from any of the shapes in which providers send one, or the empty text. */
export function providerWords(body: string): string {
  const answer = parseJson(body);
  if (answer === undefined) return isWebPage(body) ? '' : cutText(body.trim(), LONGEST_WORDS);
  const { error, message, detail } = asRecord(answer);
  const words = asString(asRecord(error).message) || asString(error) || asString(message) || asString(detail);
  return cutText(words.trim(), LONGEST_WORDS);
}

/** What keeps the provider from answering, in the local API's own sentence for the user, or the empty text. */
export function providerProblem(status: number, body: string): Sayable {
  return PROBLEM_STATUSES.includes(status) ? sentenceIn(asRecord(parseJson(body))) : '';
}
