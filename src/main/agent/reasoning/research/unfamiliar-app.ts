// Finds the program or site that a request names, when it is not one that the agent is known to handle.
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const MIN_NAME_CHARS = 3;

const SUFFIX = '(?:com|ai|io|app|im|co|so|net|org|dev|xyz|me)';
const DOMAIN = String.raw`(?:[a-z0-9-]+\.)+${SUFFIX}\b`;
const CAPITALISED_NAME = String.raw`[A-Z][\w-]+(?:\s+[A-Z][\w-]+)?`;
/** What one works on in a program, so that a capitalised word beside it is likely to be one. */
const PROGRAM_THINGS =
  'app|site|website|account|chats?|conversation|history|board|workspace|dashboard|inbox|page|project|profile|feed|' +
  'thread|card|tasks?|settings|editor|agent|bot|portal|platform';
const IN_A_PROGRAM = wholeWords(PROGRAM_THINGS);
/** Letter case tells a name from other words, so it counts here. After "in", "on" or "at" it may also be a place. */
const MENTION = new RegExp(
  String.raw`\b(?:[Oo]pen|[Ll]aunch|[Gg]o\s+to|[Uu]sing|(?<place>(?<beside>(?:${PROGRAM_THINGS})\s+)?(?:[Ii]n|[Oo]n|[Ii]nside|[Aa]t)))` +
    String.raw`\s+(?:the |my )?(?:(?<domain>${DOMAIN})|(?<name>${CAPITALISED_NAME}))(?<ahead>\s+(?:${PROGRAM_THINGS})\b)?`,
  'g',
);

const listed = (...names: string[]) => new Set(names.join(',').split(','));

const FAMILIAR_APPS = listed(
  'chrome,google,gmail,google doc,google docs,google sheet,google sheets,google drive,google calendar,google meet',
  'google slides,google maps,youtube,whatsapp,telegram,slack,notion,instagram,insta,facebook,messenger,linkedin',
  'x,twitter,tiktok,spotify,outlook,word,excel,powerpoint,teams,zoom,figma,canva,photoshop,illustrator,premiere',
  'after effects,acrobat,blender,autocad,vs code,vscode,visual studio code,cursor,github,chatgpt,claude,gemini',
  'copilot,dorvane,windows,explorer,file explorer,settings,desktop,downloads,documents,miro,shopify,wordpress',
  'medium,substack,capcut,obs,discord,amazon,netflix,reddit,wikipedia,trello,asana,jira,clickup,linear,hubspot',
  'salesforce,pipedrive,calendly,docusign,zendesk,freshdesk,intercom,gorgias,buffer,hootsuite,lightroom,indesign',
  'davinci,resolve,audition,dropbox,airtable,stripe,paypal',
);
const NO_APP = listed(
  'i,the,my,this,that,it,and,then,please,dorvane,english,arabic',
  'monday,tuesday,wednesday,thursday,friday,saturday,sunday',
  'january,february,march,april,may,june,july,august,september,october,november,december',
);

function bareName(name: string): string {
  return name.replace(new RegExp(String.raw`\.${SUFFIX}$`, 'i'), '').replace(/\s+(?:ai|app)$/i, '');
}

/** As it is written in the text, or null. */
export function unfamiliarApp(text: string): string | null {
  const isAboutPrograms = IN_A_PROGRAM.test(text);
  for (const { groups } of text.matchAll(MENTION)) {
    const name = groups?.domain ?? groups?.name ?? '';
    const [full, bare] = [name, bareName(name)].map((form) => collapseSpaces(form).toLowerCase());
    const isKnown = [full, bare].some((form) => FAMILIAR_APPS.has(form ?? ''));
    if (!bare || bare.length < MIN_NAME_CHARS || isKnown || NO_APP.has(bare)) continue;
    const isWorkedIn = groups?.place ? (groups.beside ?? groups.ahead) !== undefined : isAboutPrograms;
    if (groups?.domain || isWorkedIn || /\s(?:AI|App)$/.test(name)) return name;
  }
  return null;
}
