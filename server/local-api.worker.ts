// The local product API as a process of its own, so that relaying never waits for the main process.
import type { LocalApiNotice, LocalApiWorker } from '../src/main/core/account/local-api/protocol.ts';
import { trustSystemCertificates } from '../src/main/core/net/certificates.ts';
import { heedNetworkDate, onDateAgreed } from '../src/main/core/net/network-date.ts';
import { installApiPool } from '../src/main/core/net/pool.ts';
import { applyProxySettings } from '../src/main/core/net/proxy.ts';
import { unsaved, fileSetAside } from '../src/main/core/store/file-troubles.ts';
import { applyRoutesFromEnvironment } from '../src/main/core/routes/route-table.ts';
import { serveWorker } from '../src/main/core/workers/serve.ts';
import { listenLocalApi } from './local-api.ts';
import { loadPrompts } from './models/prompt-library.ts';
import { loadSkills } from './skills/skill-library.ts';

const notify = serveWorker<LocalApiWorker, LocalApiNotice>({
  async start({ promptsFolder, skillsFolder, needsSignIn, ...options }) {
    applyRoutesFromEnvironment();
    const { origin, lendSignIn } = await listenLocalApi({
      ...options,
      prompts: loadPrompts(promptsFolder),
      skills: loadSkills(skillsFolder),
      onArrival: () => notify('arrival'),
      onKeysEnded: () => notify('keys ended'),
    });
    // Both are slow, and the program's start-up waits for this answer.
    setImmediate(() => {
      trustSystemCertificates();
      void installApiPool();
    });
    return { origin, lent: needsSignIn ? lendSignIn() : null };
  },
  useProxy: applyProxySettings,
});

unsaved.on((why) => notify({ unsaved: why }));
heedNetworkDate();
onDateAgreed(() => notify('date agreed'));
fileSetAside.on((setAside) => notify({ setAside }));
