// The marks of outside services: Google's in full colour, the others in the current text colour. Each stands beside the
// service's name, which a screen reader would otherwise say twice.
import linkedin from '@iconify-icons/simple-icons/linkedin';
import outlook from '@iconify-icons/simple-icons/microsoftoutlook';
import teams from '@iconify-icons/simple-icons/microsoftteams';
import slack from '@iconify-icons/simple-icons/slack';
import * as icons from 'simple-icons';
import calendar from './service-marks/calendar.png?inline';
import docs from './service-marks/docs.png?inline';
import drive from './service-marks/drive.png?inline';
import gmail from './service-marks/gmail.png?inline';
import google from './service-marks/google.png?inline';
import meet from './service-marks/meet.png?inline';
import sheets from './service-marks/sheets.png?inline';

const minPngMarkSize = 20;

const serviceMarkImages = new Map([
  ['google', { title: 'Google', image: google }],
  ['calendar', { title: 'Google Calendar', image: calendar }],
  ['gmail', { title: 'Gmail', image: gmail }],
  ['meet', { title: 'Google Meet', image: meet }],
  ['docs', { title: 'Google Docs', image: docs }],
  ['sheets', { title: 'Google Sheets', image: sheets }],
  ['drive', { title: 'Google Drive', image: drive }],
]);

/** Marks that the current icon set has dropped come from an earlier edition, which holds them as markup. */
function fromMarkup(title: string, { body }: { body: string }) {
  return { title, path: / d="([^"]+)"/.exec(body)?.[1] ?? '' };
}

const VECTOR_MARKS = new Map(
  Object.entries({
    airtable: icons.siAirtable,
    apple: icons.siApple,
    asana: icons.siAsana,
    claude: icons.siClaude,
    clickup: icons.siClickup,
    deezer: icons.siDeezer,
    discord: icons.siDiscord,
    dropbox: icons.siDropbox,
    figma: icons.siFigma,
    github: icons.siGithub,
    hubspot: icons.siHubspot,
    jira: icons.siJira,
    linear: icons.siLinear,
    linkedin: fromMarkup('LinkedIn', linkedin),
    notion: icons.siNotion,
    obsidian: icons.siObsidian,
    outlook: fromMarkup('Outlook', outlook),
    shopify: icons.siShopify,
    slack: fromMarkup('Slack', slack),
    soundcloud: icons.siSoundcloud,
    spotify: icons.siSpotify,
    stripe: icons.siStripe,
    teams: fromMarkup('Microsoft Teams', teams),
    telegram: icons.siTelegram,
    todoist: icons.siTodoist,
    whatsapp: icons.siWhatsapp,
    x: icons.siX,
    youtube: icons.siYoutube,
    ytmusic: icons.siYoutubemusic,
  }),
);

export function hasPngServiceMark(id: string): boolean {
  return serviceMarkImages.has(id);
}

/** Undefined for a service without a mark: the caller draws a letter instead. */
export function serviceMarkInfo(id: string): { title: string; d: string } | undefined {
  const picture = serviceMarkImages.get(id);
  if (picture) return { title: picture.title, d: '' };
  const vector = VECTOR_MARKS.get(id);
  return vector && { title: vector.title, d: vector.path };
}

interface ServiceMarkProps {
  id: string;
  size?: number;
}

export function ServiceMark({ id, size = 22 }: ServiceMarkProps) {
  const picture = serviceMarkImages.get(id);
  if (picture) {
    const side = Math.max(minPngMarkSize, size);
    return (
      <img
        src={picture.image}
        alt=""
        width={side}
        height={side}
        draggable={false}
        // Google's marks may not be tinted, faded or squeezed, whatever the surrounding style says.
        style={{
          flex: 'none',
          objectFit: 'contain',
          filter: 'none',
          opacity: 1,
          minWidth: minPngMarkSize,
          minHeight: minPngMarkSize,
        }}
      />
    );
  }
  const mark = serviceMarkInfo(id);
  if (!mark) return null;
  return (
    <svg width={size} height={size} viewBox="0 0 24 24" fill="currentColor" aria-hidden>
      <path d={mark.d} />
    </svg>
  );
}

export function GoogleMark() {
  return <ServiceMark id="google" size={minPngMarkSize} />;
}
