// The user's providers as they are set at this moment, for the program itself. The local API reads them on its own.
import { isLoopbackHost } from '../../../../shared/mcp/loopback.ts';
import { platform } from '../../../../platform/current.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { usesLocalApi } from '../../net/addresses.ts';
import { type Providers, readProviders, serverVariables } from './providers.ts';

/** The user has set a provider. */
export const providersSaved = new Emitter();

/** Null for a hosted service, which brings its own, and while `server.env` cannot be read. */
export function providersNow(): Providers | null {
  if (!usesLocalApi()) return null;
  return orElse(() => readProviders(platform().app.paths.userData, serverVariables(process.env)), null);
}

/** The user's language model runs on this computer. */
export function modelIsOnDevice(): boolean {
  return isLoopbackHost(URL.parse(providersNow()?.language?.url ?? '')?.hostname ?? '');
}
