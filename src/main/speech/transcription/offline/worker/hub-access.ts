// How the speech runtime reaches the model hub from a worker process: by our proxy, and not while on hold.
import { trustSystemCertificates } from '../../../../core/net/certificates.ts';
import { refuseWebPage } from '../../../../core/net/sign-in-page.ts';
import { applyProxySettings, type ProxySettings } from '../../../../core/net/proxy.ts';

export interface HubAccess {
  origin: string;
  proxy: ProxySettings | null;
}

type Fetch = (url: string | URL, init?: RequestInit) => Promise<Response>;

let hold: PromiseWithResolvers<void> | undefined;

export function setHeld(held: boolean): void {
  if (!held) hold?.resolve();
  hold = held ? (hold ?? Promise.withResolvers()) : undefined;
}

async function fetchUnlessHeld(url: string | URL, init?: RequestInit): Promise<Response> {
  await hold?.promise;
  const response = await fetch(url, init);
  // The runtime would keep it as the model's file for good.
  await refuseWebPage(response);
  const gate = new TransformStream<Uint8Array, Uint8Array>({
    async transform(chunk, output) {
      await hold?.promise;
      output.enqueue(chunk);
    },
  });
  return new Response(response.body?.pipeThrough(gate), response);
}

export async function hubFetch(hub: HubAccess | undefined): Promise<Fetch> {
  // The runtime also asks after optional files. For a model that is whole, there are none.
  if (!hub) return async () => new Response(null, { status: 404 });
  trustSystemCertificates();
  if (hub.proxy) await applyProxySettings(hub.proxy);
  return fetchUnlessHeld;
}
