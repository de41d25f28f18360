// The program answers a press in a whole English sentence. This finds what it was made from, so that it can be translated.
import { templateParts } from '../../../shared/language/interface-text.ts';
import { escapeRegExp } from '../../../shared/text/strings.ts';
import { phrase, type Translate } from '../../kit/language/phrase.ts';

const TEMPLATES = [
  phrase('Enter {code} on the GitHub page that just opened.'),
  phrase(
    "To disconnect {label}, remove {names} from server.env in Dorvane's data folder, or from the environment if it is set there.",
  ),
  phrase("{label} refused {names}. Set a new one in server.env in Dorvane's data folder."),
  phrase('Obsidian vault "{name}" is connected.'),
  phrase(
    '"{name}" is connected. It has no .obsidian folder, so it may not be a vault — it still works as a folder of notes.',
  ),
  phrase(
    'GitHub is disconnected and its token deleted from this computer. To end the grant at GitHub too, remove Dorvane at {address}.',
  ),
  phrase('{label} is disconnected here, but Google could not be told. Remove Dorvane at {address} too.'),
  phrase('{label} is disconnected.'),
  phrase("Telegram refuses the bot's token ({reason}). Check {name}."),
  phrase('{place} could not be reached ({reason}).'),
  phrase('Google refused to give a token: {reason}'),
];

function valuesIn(answer: string, template: string): Record<string, string> | null {
  const pattern = templateParts(template)
    .map((part) => ('slot' in part ? `(?<${part.slot}>.+)` : escapeRegExp(part.text)))
    .join('');
  return new RegExp(`^${pattern}$`).exec(answer)?.groups ?? null;
}

export function answerText(answer: string, t: Translate): string {
  for (const template of TEMPLATES) {
    const values = valuesIn(answer, template);
    if (values) return t(template, values);
  }
  return t(answer);
}
