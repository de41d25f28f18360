// Finds the documents that a run made, changed, sent or read in what it says of them.
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';

/** From the weakest to the strongest. */
const VERBS = ['read', 'edited', 'sent', 'created'] as const;
type Verb = (typeof VERBS)[number];

export interface RunArtifact {
  service: string;
  verb: Verb;
  title: string;
  /** The link, or the path of a local file. */
  url: string;
  /** By which the service knows it. */
  extId: string;
}

const SENT = wholeWords('sent|posted|replied|emailed|messaged');
const EDITED = wholeWords('updated|changed|edited|appended|added to|modified|renamed');
const CREATED = wholeWords(
  'created|made|wrote|drafted|added|set up|scheduled|saved|built|generated|exported',
);

function verbOf(line: string): Verb {
  if (SENT.test(line)) return 'sent';
  if (EDITED.test(line)) return 'edited';
  return CREATED.test(line) ? 'created' : 'read';
}

const QUOTED = /["“]([^"”]{1,160})["”]/;

const REST = String.raw`[^\s)"'\]]*`;
const GOOGLE_ID = String.raw`(?<id>[\w-]+)`;

/** The id is what two links to the same thing have in common. */
const URL_RULES: readonly { service: string; link: RegExp; extId?: (id: string) => string }[] = [
  ...(
    [
      ['google.docs', String.raw`docs\.google\.com/document/d/`],
      ['google.sheets', String.raw`docs\.google\.com/spreadsheets/d/`],
      ['google.slides', String.raw`docs\.google\.com/presentation/d/`],
      ['google.drive', String.raw`drive\.google\.com/(?:file/d/|open\?id=)`],
      ['calendar', String.raw`(?:www\.)?google\.com/calendar/event\?eid=`],
    ] as const
  ).map(([service, address]) => ({
    service,
    link: new RegExp(`https://${address}${GOOGLE_ID}${REST}`, 'g'),
  })),
  {
    service: 'notion',
    link: new RegExp(String.raw`https://(?:www\.)?notion\.so/[^\s)"'\]]*?(?<id>[\da-f]{32})${REST}`, 'g'),
  },
  {
    service: 'slack',
    link: new RegExp(String.raw`https://[a-z\d-]+\.slack\.com/archives/[A-Z\d]+/p(?<id>\d+)${REST}`, 'g'),
  },
  {
    service: 'github',
    // Every repository has an issue 1.
    link: new RegExp(String.raw`https://github\.com/(?<id>[^/\s]+/[^/\s]+/(?:issues|pull)/\d+)${REST}`, 'g'),
    extId: (id) => id.toLowerCase().replace(/\/(?:issues|pull)\//, '#'),
  },
];

function linksIn(line: string): RunArtifact[] {
  const verb = verbOf(line);
  const title = QUOTED.exec(line)?.[1]?.trim() ?? '';
  return URL_RULES.flatMap(({ service, link, extId = (id) => id }) =>
    Array.from(line.matchAll(link), ({ 0: url, groups }) => ({
      service,
      verb,
      title,
      url: trimEndOf(url, /[.,;:!?]/),
      extId: extId(groups?.id ?? ''),
    })),
  );
}

const LOCAL_FILE = new RegExp(
  String.raw`(?:[A-Za-z]:\\|/Users/|/home/)[^\s"'<>|*?]*\.(?:docx?|xlsx?|pptx?|pdf|md|txt|csv|png|jpe?g|mp[34]|wav|zip|html?|json|psd|ai|blend|dwg)\b`,
  'g',
);

export function fileNameOf(path: string): string {
  return path.split(/[\\/]/).findLast(Boolean) ?? '';
}

function localFilesIn(line: string): RunArtifact[] {
  const verb = verbOf(line);
  return (line.match(LOCAL_FILE) ?? []).map((path) => ({
    service: 'file',
    verb: verb === 'read' ? 'created' : verb,
    title: fileNameOf(path),
    url: path,
    extId: path.toLowerCase(),
  }));
}

/** What is named twice is one thing, with the strongest of what was done to it. */
function dedupe(artifacts: readonly RunArtifact[]): RunArtifact[] {
  const byId = new Map<string, RunArtifact>();
  for (const artifact of artifacts) {
    const id = `${artifact.service}|${artifact.extId}`;
    const first = byId.get(id) ?? artifact;
    const isStronger = VERBS.indexOf(artifact.verb) > VERBS.indexOf(first.verb);
    byId.set(id, {
      ...first,
      verb: isStronger ? artifact.verb : first.verb,
      title: first.title || artifact.title,
    });
  }
  return [...byId.values()];
}

export function artifactsFromAnswer(answer: string): RunArtifact[] {
  const found = answer.split(/\r?\n/).flatMap((line) => {
    const made = CREATED.test(line) || EDITED.test(line);
    return [...linksIn(line), ...(made ? localFilesIn(line) : [])];
  });
  return dedupe(found);
}
