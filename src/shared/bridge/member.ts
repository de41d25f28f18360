// The kinds of bridge member. A row of the channel table names its channel and parameters, and `typed` gives
// both sides their types. A row without `typed` belongs to a feature that is not built: it can have no handler.

/** Turns what the page passed into what crosses the channel, or a pushed payload into the callback's arguments. */
export type Adapter = (...values: never) => unknown[];

/** One slot for each parameter name, so that the types cannot disagree with the names in number. */
type OnePerName<Names extends string[]> = { [Index in keyof Names]?: unknown };

export interface Request<Kind, Channel, Args extends unknown[], Result, PageArgs extends unknown[] = Args> {
  kind: Kind;
  channel: Channel;
  params: readonly string[];
  adapt?: Adapter;
  /** Never set: it only carries the types. */
  types?: { args: Args; result: Result; pageArgs: PageArgs };
}

interface TypedRequest<Kind, Channel, Args extends unknown[], Result> extends Request<
  Kind,
  Channel,
  Args,
  Result
> {
  /** For the few members that fill in defaults or reshape their arguments on the page's side. */
  from<PageArgs extends unknown[]>(
    adapt: (...pageArgs: PageArgs) => Args,
  ): Request<Kind, Channel, Args, Result, PageArgs>;
}

function request<Kind extends 'call' | 'send'>(kind: Kind) {
  return <Channel extends string, Names extends string[]>(channel: Channel, ...params: Names) => ({
    kind,
    channel,
    params,
    typed<Args extends OnePerName<Names> & unknown[], Result = void>(): TypedRequest<
      Kind,
      Channel,
      Args,
      Result
    > {
      return { kind, channel, params, from: (adapt) => ({ kind, channel, params, adapt }) };
    },
  });
}

/** A request with a reply: `call('clipboard:write', 'text').typed<[text: string], boolean>()`. */
export const call = request('call');

/** A one-way message to the main process. */
export const send = request('send');

export interface Subscription<Channel, Payload extends unknown[], Delivered extends unknown[] = Payload> {
  kind: 'subscription';
  channel: Channel;
  adapt?: Adapter;
  /** Never set: it only carries the types. */
  types?: { payload: Payload; delivered: Delivered };
}

interface TypedSubscription<Channel, Payload extends unknown[]> extends Subscription<Channel, Payload> {
  /** For the few members whose callback gets something other than the payload. */
  as<Delivered extends unknown[]>(
    adapt: (...payload: Payload) => Delivered,
  ): Subscription<Channel, Payload, Delivered>;
}

/** Pushes from the main process: `subscription('incognito:state').typed<[on: boolean]>()`. */
export function subscription<Channel extends string>(channel: Channel) {
  const member = { kind: 'subscription', channel } as const;
  return {
    ...member,
    typed<Payload extends unknown[]>(): TypedSubscription<Channel, Payload> {
      return { ...member, as: (adapt) => ({ ...member, adapt }) };
    },
  };
}

/** A push whose callback gets nothing, whatever the main process attaches. */
export function signal<Channel extends string>(
  channel: Channel,
): Subscription<Channel, [detail?: unknown], []> {
  return { kind: 'subscription', channel, adapt: () => [] };
}
