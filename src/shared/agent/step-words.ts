// Ways to word a tool's steps, for its record. What the step names goes into a text of "step-texts.ts", which has
// each in both languages.
import { asTrimmed, toText, type UnknownRecord } from '../basics/records.ts';
import { SERVICES, type ServiceId } from '../connections/catalogue.ts';
import { cutWithEllipsis } from '../text/cut.ts';
import type { StepPhrase, StepText } from './step-texts.ts';

const QUERY_CHARS = 44;
const PATH_CHARS = 32;
const PLAIN_CHARS = 56;
const NOTE_CHARS = 40;
const QUERY_PARAMETERS = ['q', 'search_query', 'query'];
const APP_ARGUMENTS = ['name', 'target', 'app', 'application', 'program', 'title', 'window'];

/** What a step with a tool is called: always the same, or by what the step is given. */
export type StepWords = StepText | ((args: UnknownRecord) => StepPhrase);

const say = (text: StepText): StepPhrase => ({ text });

/** `text` with the name in its place, or `otherwise` when the step gave none. */
export function naming(text: StepText, name: unknown, otherwise: StepText): StepPhrase {
  const given = toText(name).trim();
  return given ? { text, values: { name: given } } : say(otherwise);
}

/** A web address as its host with what it searches for, or with the start of its path. */
function readableUrl(value: unknown): string {
  const text = asTrimmed(value);
  const url = URL.parse(text);
  if (!url) return cutWithEllipsis(text, PLAIN_CHARS);
  const host = url.host.replace(/^www\./, '');
  const query = QUERY_PARAMETERS.map((name) => url.searchParams.get(name)).find((found) => found !== null);
  if (query) return `${host} — ${cutWithEllipsis(query, QUERY_CHARS)}`;
  return host + cutWithEllipsis(url.pathname.replace(/\/$/, ''), PATH_CHARS);
}

/** Names a web address, or `missing` when the step gave none. */
export const onAddress =
  (text: StepText, key = 'url', missing = ''): StepWords =>
  (args) => ({ text, values: { name: readableUrl(args[key]) || toText(args[key]) || missing } });

/** Names the app, by whichever argument has it. */
export const onApp =
  (text: StepText): StepWords =>
  (args) => {
    const name = APP_ARGUMENTS.map((key) => asTrimmed(args[key])).find(Boolean);
    return { text, values: { name: name ? readableUrl(name) || name : '(no app named)' } };
  };

const fileName = (path: unknown) => toText(path).split(/[\\/]/).findLast(Boolean);

/** Names the file, without its folder. */
export const onFile =
  (text: StepText, otherwise: StepText, key = 'path'): StepWords =>
  (args) =>
    naming(text, fileName(args[key]), otherwise);

/** Names what the first of these arguments that holds something says. */
export const quoting =
  (text: StepText, otherwise: StepText, ...keys: string[]): StepWords =>
  (args) =>
    naming(
      text,
      keys.map((key) => args[key]).find((value) => toText(value).trim()),
      otherwise,
    );

/** By the argument `action`, in any case. `otherwise` is for every action without a row. */
export function byAction(otherwise: StepWords, rows: Readonly<Record<string, StepWords>>): StepWords {
  const actions = new Map(Object.entries(rows));
  return (args) => phraseOf(actions.get(toText(args.action).trim().toLowerCase()) ?? otherwise, args);
}

export function phraseOf(words: StepWords, args: UnknownRecord): StepPhrase {
  return typeof words === 'string' ? say(words) : words(args);
}

/** Names the beginning of a text that is kept. */
export const noting =
  (text: StepText): StepWords =>
  ({ what, text: words }) => ({
    text,
    values: { name: cutWithEllipsis(toText(what).trim() || toText(words), NOTE_CHARS) },
  });

/** What an action of a connected service does there. Any other only looks, or says for itself what it is. */
const SERVICE_ACTIONS = new Map<string, StepText>(
  Object.entries<StepText>({
    send: 'send with {name}',
    reply: 'answer in {name}',
    post: 'publish on {name}',
    create: 'create in {name}',
    add: 'add to {name}',
    append: 'add to {name}',
    comment: 'comment in {name}',
    share: 'share from {name}',
    upload: 'upload to {name}',
    update: 'change in {name}',
    write: 'change in {name}',
    move: 'change in {name}',
    complete: 'change in {name}',
    delete: 'delete from {name}',
    read: 'look into {name}',
    list: 'look into {name}',
    search: 'look into {name}',
  }),
);

/** What a connected service's tool does there, by its action. */
export const inService =
  (service: ServiceId): StepWords =>
  ({ action, email, file, role }): StepPhrase => {
    const done = toText(action).trim().toLowerCase();
    // Who gets in matters more than where.
    if (done === 'share' && email && file)
      return {
        text: role === 'writer' ? 'let {who} read and change "{name}"' : 'let {who} read "{name}"',
        // The sentence says what the role means, so that the card need not name it again.
        values: { who: toText(email), name: toText(file), role: toText(role) },
      };
    return {
      text: SERVICE_ACTIONS.get(done) ?? 'work in {name}',
      values: { name: SERVICES[service].label },
    };
  };
