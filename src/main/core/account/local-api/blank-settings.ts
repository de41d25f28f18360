// The `server.env` that a new user finds in the data folder, to fill in.
import { writeFileSync } from 'node:fs';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { usesLocalApi } from '../../net/addresses.ts';
import { dataPath } from '../../store/data-folder.ts';
import { SERVER_ENV_FILE } from './files.ts';

const BLANK = `# Dorvane's providers: any that speak OpenAI's API, hosted or on this computer.
# Fill in and save. No restart is needed. Leave a key empty when the provider needs none.

# The language model, for the agent and the clean-up. The address looks like http://127.0.0.1:11434/v1
DORVANE_LLM_URL=
DORVANE_LLM_MODEL=
DORVANE_LLM_KEY=

# Speech to text. Without it, dictation is transcribed on this computer, and meetings wait.
DORVANE_ASR_URL=
DORVANE_ASR_MODEL=
DORVANE_ASR_KEY=

# Services that the agent may use in your name. Leave empty what you do not want.
DORVANE_GOOGLE_CLIENT_ID=
DORVANE_GOOGLE_CLIENT_SECRET=
DORVANE_GITHUB_CLIENT_ID=
DORVANE_SLACK_KEY=
DORVANE_NOTION_KEY=
DORVANE_TELEGRAM_KEY=
`;

/** Only its owner may read it, since it will hold keys. One that is there already is left alone. */
export function writeBlankProviderSettings(): void {
  if (!usesLocalApi()) return;
  try {
    writeFileSync(dataPath(SERVER_ENV_FILE), BLANK, { flag: 'wx', mode: 0o600 });
  } catch (error) {
    if (errorCode(error) !== 'EEXIST') throw error;
  }
}
