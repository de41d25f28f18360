// Where git sends the changes of a project.
import type { StepPhrase } from '../../../../../shared/agent/step-texts.ts';
import { placeOf } from '../../place-names.ts';
import type { Place, Word } from '../words.ts';
import { gitCall } from './reading.ts';
import { addressOfRemote, repositoryAround } from './repository.ts';

/** "https://site/a.git", "ssh://git@site/a.git" and "git@site:a.git". */
function siteOf(address: string): string | null {
  return URL.parse(address)?.hostname || (/^(?:[^@/]+@)?([\w.-]{2,}):/.exec(address)?.[1] ?? null);
}

/** What a push does, with the site that gets it. Null for another command, and where that cannot be told. */
export function pushOf(given: readonly Word[], place: Place): StepPhrase | null {
  const {
    place: { folder },
    words,
  } = gitCall(given, place);
  const [command, ...others] = words;
  if (command?.text !== 'push' || others.some(({ unknown, found }) => unknown || found)) return null;
  const root = repositoryAround(folder)?.root;
  const remote = others.find(({ text }) => !text.startsWith('-'))?.text ?? 'origin';
  const site = root && siteOf(/[:/]/.test(remote) ? remote : addressOfRemote(root, remote));
  return site
    ? {
        text: 'put your changes to the project "{path}" on {site}, where projects are kept online and perhaps everybody can see them',
        values: { path: placeOf(root), site },
      }
    : null;
}
