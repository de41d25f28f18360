// The kinds of bridge member. A row of the channel table names its channel and parameters, and a final `typed`
// gives both sides their types. A row without `typed` is not in use: it can have no handler.

/** What a page can work out by itself, without the main process. */
export interface PageLocal {
  /** The path of a dropped or pasted file, or the empty text. */
  pathForFile(file: object): string;
}

/** A parameter that the page may leave out, because the bridge fills it in. Such parameters come last. */
interface FilledParam {
  name: string;
  fill(given: unknown): unknown;
}

type Param = string | FilledParam;

/** The default replaces a missing argument and null. */
export function ifNullish(name: string, fallback: unknown): FilledParam {
  return { name, fill: (given) => given ?? fallback };
}

/** The default replaces a missing argument; an explicit null is forwarded. */
export function ifAbsent(name: string, fallback: unknown): FilledParam {
  return { name, fill: (given) => (given === undefined ? fallback : given) };
}

export function truthValue(name: string): FilledParam {
  return { name, fill: Boolean };
}

/** One slot for each parameter, so that the types cannot disagree with the names in number. */
type OnePerParam<Params extends Param[]> = { [Index in keyof Params]?: unknown } & unknown[];

/** The handler's arguments as the page passes them: the filled ones are optional. */
type PageArgsOf<Params, Args extends unknown[]> = Params extends string[]
  ? Args
  : Params extends [string, ...infer LaterParams]
    ? Args extends [infer First, ...infer Later]
      ? [First, ...PageArgsOf<LaterParams, Later>]
      : Args
    : { [Index in keyof Args]?: Args[Index] | null };

/** Turns what the page passed into what crosses the channel. */
export type Outgoing = (page: PageLocal, ...given: never) => unknown[];

/** Turns a pushed payload into the callback's arguments. */
export type Incoming = (...payload: unknown[]) => unknown[];

interface Request<Kind, Channel, Args, Result, PageArgs> {
  kind: Kind;
  channel: Channel;
  outgoing: Outgoing;
  /** Never set: it only carries the types. */
  types?: { args: Args; result: Result; pageArgs: PageArgs };
}

function request<Kind extends 'call' | 'send'>(kind: Kind) {
  return <Channel extends string, Params extends Param[]>(channel: Channel, ...params: Params) => {
    const outgoing = (_page: PageLocal, ...given: unknown[]) =>
      params.map((param, index) => (typeof param === 'string' ? given[index] : param.fill(given[index])));
    const member = { kind, channel, outgoing };
    return {
      ...member,
      /** `Args` is what the handler receives. */
      typed: <Args extends OnePerParam<Params>, Result = void>(): Request<
        Kind,
        Channel,
        Args,
        Result,
        PageArgsOf<Params, Args>
      > => member,
      /** For the few members whose arguments take another shape on the page's side. */
      from<PageArgs extends unknown[]>(reshape: (page: PageLocal, ...given: PageArgs) => unknown[]) {
        const reshaped = { kind, channel, outgoing: reshape };
        return {
          ...reshaped,
          typed: <Args extends OnePerParam<Params>, Result = void>(): Request<
            Kind,
            Channel,
            Args,
            Result,
            PageArgs
          > => reshaped,
        };
      },
    };
  };
}

/** A request with a reply: `call('clipboard:write', 'text').typed<[text: string], boolean>()`. */
export const call = request('call');

/** A one-way message to the main process. */
export const send = request('send');

export interface Subscription<Channel, Payload, Delivered = Payload> {
  kind: 'subscription';
  channel: Channel;
  incoming?: Incoming;
  /** Never set: it only carries the types. */
  types?: { payload: Payload; delivered: Delivered };
}

/** Pushes from the main process: `subscription('incognito:state').typed<[on: boolean]>()`. */
export function subscription<Channel extends string>(channel: Channel) {
  const member = { kind: 'subscription', channel } as const;
  return {
    ...member,
    typed: <Payload extends unknown[]>(): Subscription<Channel, Payload> => member,
    /** For the few members whose callback gets something other than the payload. */
    as<Delivered extends unknown[] | []>(incoming: (...payload: unknown[]) => Delivered) {
      const converted = { ...member, incoming };
      return {
        ...converted,
        typed: <Payload extends unknown[]>(): Subscription<Channel, Payload, Delivered> => converted,
      };
    },
  };
}

/** A push whose callback gets nothing, whatever the main process attaches. */
export function signal<Channel extends string>(
  channel: Channel,
): Subscription<Channel, [detail?: unknown], []> {
  return { kind: 'subscription', channel, incoming: () => [] };
}

/** The one member that the page answers itself. */
export const pathForFile = { kind: 'local', channel: '' } as const;
