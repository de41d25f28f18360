// Builds the script that carries out one request in Outlook. A mail counts as sent once it is found in Sent Items.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { decomposedPattern, searchFor } from '../../../../shared/language/search.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { indented, officeScript, psText } from '../script/frame.ts';
import { OPEN_BEFORE_PERSON } from '../script/open-document.ts';

export type OutlookRequest =
  | { action: 'list'; folder?: string; unread?: boolean; max?: number; search?: string }
  | { action: 'read'; id: string; /** The number of the first character. */ from?: number }
  /** Whom a reply would reach. */
  | { action: 'people'; id: string; all: boolean }
  | ({ action: 'reply'; id: string; text: string; all: boolean } & Sent)
  | ({ action: 'send'; to: string; cc?: string; subject: string; text: string } & Sent);

interface Sent {
  /** Whole paths. */
  attach: string[];
  /** The person knows that these lack what they have not saved. */
  older?: boolean;
  /** False keeps it as a draft. */
  send: boolean;
}

type RequestFor<Action> = Extract<OutlookRequest, { action: Action }>;

const OUTBOX = 4;
const SENT_ITEMS = 5;
const INBOX = 6;
const FOLDERS: ReadonlyMap<string, number> = new Map([
  ['inbox', INBOX],
  ['sent', SENT_ITEMS],
  ['drafts', 16],
]);
/** Folders also hold meeting requests, receipts and other items. */
const MAIL_ITEM = 43;
const PLAIN_TEXT = 1;
const MINIMISED = 1;

const LISTED = { usual: 25, most: 100 };
export const MAX_EXAMINED = 2000;
/** More than the list shows of a mail, so that one which goes on is known. */
export const PREVIEW_CHARS = 200;
const BODY_CHARS = 8000;

const ROUNDS = 20;
const ROUND_MS = 1000;
const NEWEST_SENT = 30;

/** Every account has folders of its own, unless it shares them with another. */
const ACCOUNT_FOLDERS = [
  'function AccountFolders($number) {',
  '  $stores = @{}',
  '  foreach ($account in $session.Accounts) {',
  '    $store = $account.DeliveryStore',
  '    if ($null -eq $store -or $stores[$store.StoreID]) { continue }',
  '    $stores[$store.StoreID] = $true',
  '    try { $store.GetDefaultFolder($number) } catch { }',
  '  }',
  '  if ($stores.Count -eq 0) { $session.GetDefaultFolder($number) }',
  '}',
];

const ADDRESSES = [
  // Within a company, Exchange gives a path of its own in place of the address.
  '$addresses = @{}',
  'function Smtp([string]$given, $type, $person) {',
  `  if ($type -ne 'EX') { return $given }`,
  '  if (-not $addresses[$given]) {',
  '    $addresses[$given] = $given',
  '    try { $addresses[$given] = [string]$person.GetExchangeUser().PrimarySmtpAddress } catch { }',
  '  }',
  '  $addresses[$given]',
  '}',
  'function Address($item) { Smtp $item.SenderEmailAddress $item.SenderEmailType $item.Sender }',
  'function Reached($person) {',
  '  $address = Smtp $person.Address $person.AddressEntry.Type $person.AddressEntry',
  // A distribution list has no other address.
  `  if ($address -like '*@*') { $address } else { $person.Name }`,
  '}',
];

const SUMMARY = [
  'function Part($text, $start, $length) {',
  '  $text = [string]$text',
  '  if ($start -ge $text.Length) { return $null }',
  '  $text.Substring($start, [System.Math]::Min($length, $text.Length - $start))',
  '}',
  'function Summary($item) {',
  '  @{',
  '    id = $item.EntryID',
  '    subject = [string]$item.Subject',
  '    from = [string]$item.SenderName',
  '    fromAddress = Address $item',
  '    to = [string]$item.To',
  `    received = $item.ReceivedTime.ToString('o')`,
  '    unread = $item.UnRead',
  '    attachments = $item.Attachments.Count',
  '  }',
  '}',
];

function listSteps({ folder = 'inbox', unread, max, search }: RequestFor<'list'>): string[] {
  const number = FOLDERS.get(folder);
  if (number === undefined) throw new Error('folder is inbox, sent or drafts');
  const most = clamp(Math.round(max ?? LISTED.usual), 1, LISTED.most);
  // The user stands on one side of every mail, so a search is for who is on the other.
  const others = number === INBOX ? '$item.SenderName, (Address $item)' : '$item.To, $item.CC';
  const matches = [
    `  $about = ($item.Subject, ${others} -join ' ').Normalize('FormKD')`,
    '  $missing = $words | Where-Object { $about -notmatch $_ }',
    '  if ($missing) { continue }',
  ];
  const listFolder = [
    '$items = $folder.Items',
    ...(unread ? [`$items = $items.Restrict('[UnRead] = True')`] : []),
    `$items.Sort('[ReceivedTime]', $true)`,
    '$found = 0',
    '$examined = 0',
    'foreach ($item in $items) {',
    `  if ($found -ge ${most}) { $more = $true; break }`,
    `  if ($examined -ge ${MAX_EXAMINED}) { $cut = $true; break }`,
    '  $examined++',
    `  if ($item.Class -ne ${MAIL_ITEM}) { continue }`,
    ...(search ? matches : []),
    '  $message = Summary $item',
    `  $message.preview = Part $item.Body 0 ${PREVIEW_CHARS}`,
    '  [void]$messages.Add($message)',
    '  $found++',
    '}',
  ];
  return [
    `$words = -split ${psText(
      searchFor(search ?? '')
        .words.map(decomposedPattern)
        .join(' '),
    )}`,
    '$messages = [System.Collections.ArrayList]::new()',
    '$more = $false',
    '$cut = $false',
    `foreach ($folder in AccountFolders ${number}) {`,
    ...indented(listFolder),
    '}',
    `Save @{ ok = $true; action = 'list'; messages = $messages; most = ${most}; more = $more; cut = $cut }`,
  ];
}

function readSteps({ id, from = 1 }: RequestFor<'read'>): string[] {
  const start = Math.max(0, Math.round(from) - 1);
  if (!id) throw new Error('give the message "id" from list');
  return [
    `$item = $session.GetItemFromID(${psText(id)})`,
    '$names = [System.Collections.ArrayList]::new()',
    'foreach ($attachment in $item.Attachments) { [void]$names.Add($attachment.FileName) }',
    '$message = Summary $item',
    '$message.cc = [string]$item.CC',
    '$body = [string]$item.Body',
    `$message.body = Part $body ${start} ${BODY_CHARS}`,
    `$message.start = ${start}`,
    '$message.length = $body.Length',
    '$message.attachmentNames = $names',
    `Save @{ ok = $true; action = 'read'; message = $message }`,
  ];
}

function attachStep(path: string): string {
  const missing = psText(`no such file to attach: ${path}`);
  return `if (Test-Path -LiteralPath ${psText(path)} -PathType Leaf) { [void]$mail.Attachments.Add(${psText(path)}) } else { throw ${missing} }`;
}

/** What the person has not saved is in Word or Excel alone. A mail would carry the file without it. */
const UNSAVED = [
  ...OPEN_BEFORE_PERSON,
  'function RefuseUnsaved($path) {',
  `  foreach ($kind in @('Excel.Application', 'Workbooks'), @('Word.Application', 'Documents')) {`,
  '    $program = Running $kind[0]',
  '    if ($null -eq $program) { continue }',
  '    $list = $kind[1]',
  '    foreach ($each in $program.$list) {',
  '      if ((LocalPath $each.FullName) -ne $path -or $each.Saved) { continue }',
  '      $name = [System.IO.Path]::GetFileName($path)',
  `      throw "$name is open with changes that are not saved, so the mail would carry it as it was before them. Nothing was sent. Ask the person whether they save it first, or want to send it as it was; for that, add ""older"": true"`,
  '    }',
  '  }',
  '}',
];

/** As Outlook itself writes a mail. */
function mailHtml(text: string): string {
  const direction = isRtl(text) ? ' dir=rtl style="text-align:right"' : '';
  // Outlook reads an older HTML, which has no name for the apostrophe.
  const lines = escapeXml(text).replaceAll('&apos;', '&#39;').split(/\r?\n/);
  return lines.map((line) => `<p class=MsoNormal${direction}>${line.trim() ? line : '&nbsp;'}</p>`).join('');
}

/** Above what the mail holds already: the person's signature, which only a window puts there, and the quoted mail. */
function textSteps(text: string): string[] {
  return [
    '$window = $mail.GetInspector',
    `if ($mail.BodyFormat -eq ${PLAIN_TEXT}) {`,
    `  $mail.Body = ${psText(`${text}\r\n\r\n`)} + $mail.Body`,
    '} else {',
    '  $html = [string]$mail.HTMLBody',
    `  $body = [regex]::Match($html, '(?i)<body[^>]*>')`,
    `  $mail.HTMLBody = $html.Insert($body.Index + $body.Length, ${psText(mailHtml(`${text}\n`))})`,
    '}',
    'Release $window',
  ];
}

/** Outlook answers whoever sent a mail. One that the user sent is followed up with those who got it. */
const FOLLOW_UP = [
  '$own = @(foreach ($account in $session.Accounts) { [string]$account.SmtpAddress })',
  'if ($own -contains (Address $item)) {',
  '  $got = @{ 1 = @(); 2 = @(); 3 = @() }',
  '  foreach ($each in $item.Recipients) {',
  '    $reached = Reached $each',
  '    if ($own -notcontains $reached) { $got[[int]$each.Type] += $reached }',
  '  }',
  `  if ($got[1]) { $mail.To = $got[1] -join '; ' }`,
  `  if ($mail.CC) { $mail.CC = $got[2] -join '; ' }`,
  '}',
];

function answerSteps({ id, all }: Pick<RequestFor<'reply'>, 'id' | 'all'>): string[] {
  if (!id) throw new Error('give the message "id" to reply to');
  return [
    `$item = $session.GetItemFromID(${psText(id)})`,
    `$mail = $item.${all ? 'ReplyAll' : 'Reply'}()`,
    ...FOLLOW_UP,
  ];
}

const KNOWN_PEOPLE = [
  'if (-not $mail.Recipients.ResolveAll()) {',
  '  $unknown = foreach ($each in $mail.Recipients) { if (-not $each.Resolved) { $each.Name } }',
  `  throw "Outlook does not know who $($unknown -join ', ') is. Give the address"`,
  '}',
];

/** The reply itself is made anew once it is sent: Outlook keeps none that was neither saved nor shown. */
function peopleSteps(request: RequestFor<'people'>): string[] {
  return [
    ...answerSteps(request),
    ...KNOWN_PEOPLE,
    '$people = @{ 1 = @(); 2 = @(); 3 = @() }',
    'foreach ($each in $mail.Recipients) { $people[[int]$each.Type] += Reached $each }',
    `Save @{ ok = $true; to = $people[1] -join ', '; cc = $people[2] -join ', '; subject = [string]$mail.Subject }`,
  ];
}

function composeSteps(request: RequestFor<'reply' | 'send'>): string[] {
  const { text, attach, older = false } = request;
  if (!text.trim()) throw new Error('give the message in "text"');
  const steps = [...textSteps(text), ...attach.map(attachStep)];
  const check = older ? [] : attach.map((path) => `RefuseUnsaved ${psText(path)}`);
  if (request.action === 'reply') return [...check, ...answerSteps(request), ...steps];
  const { to, cc, subject } = request;
  if (!to.trim()) throw new Error('give who it goes to in "to"');
  return [
    ...check,
    '$mail = $outlook.CreateItem(0)',
    `$mail.To = ${psText(to)}`,
    ...(cc ? [`$mail.CC = ${psText(cc)}`] : []),
    `$mail.Subject = ${psText(subject)}`,
    ...steps,
  ];
}

const NEWEST = [
  'function Newest($folder) {',
  '  $items = $folder.Items',
  `  $items.Sort('[SentOn]', $true)`,
  '  $examined = 0',
  '  foreach ($item in $items) {',
  `    if ($examined++ -ge ${NEWEST_SENT}) { break }`,
  `    if ($item.Class -eq ${MAIL_ITEM}) { $item }`,
  '  }',
  '}',
  'function People($item) { @(foreach ($each in $item.Recipients) { $each.Name } ) -join "`n" }',
];

/**
 * The mail is known again as one that was not in Sent Items before, with its subject and to its people. Nothing that
 * fails after `Send` may read as if the mail had not gone.
 */
const SEND_STEPS = [
  ...NEWEST,
  ...KNOWN_PEOPLE,
  '$people = People $mail',
  `$folders = @(AccountFolders ${SENT_ITEMS})`,
  '$before = @(foreach ($folder in $folders) { foreach ($item in Newest $folder) { $item.EntryID } })',
  `$outbox = $session.GetDefaultFolder(${OUTBOX})`,
  '$waiting = $outbox.Items.Count',
  `$answer = @{ ok = $true; action = 'sent'; sentSeen = $false; subject = $subject; to = $to }`,
  '$mail.Send()',
  // Without a window, Outlook keeps a mail until the person opens it the next time.
  'try {',
  '  if ($outlook.Explorers.Count -eq 0) {',
  `    $window = $outlook.Explorers.Add($session.GetDefaultFolder(${INBOX}), 0)`,
  '    $window.Display()',
  `    $window.WindowState = ${MINIMISED}`,
  '  }',
  '} catch { }',
  'try { $session.SendAndReceive($false) } catch { }',
  `for ($round = 0; $round -lt ${ROUNDS} -and -not $answer.sentSeen; $round++) {`,
  `  Start-Sleep -Milliseconds ${ROUND_MS}`,
  '  try {',
  '    foreach ($folder in $folders) {',
  '      foreach ($item in Newest $folder) {',
  '        if ($before -contains $item.EntryID -or [string]$item.Subject -ne $subject) { continue }',
  '        if ((People $item) -ne $people) { continue }',
  '        $answer.sentSeen = $true',
  '        $answer.id = $item.EntryID',
  '        $answer.to = [string]$item.To',
  `        $answer.sentOn = $item.SentOn.ToString('o')`,
  '      }',
  '    }',
  '  } catch { }',
  '}',
  'if (-not $answer.sentSeen) {',
  '  try {',
  '    $answer.waits = $outbox.Items.Count -gt $waiting',
  '    $answer.offline = [bool]$session.Offline',
  '  } catch { }',
  '}',
  'Save $answer',
];

const DRAFT_STEPS = [
  '[void]$mail.Recipients.ResolveAll()',
  '$mail.Save()',
  '$draft = $session.GetItemFromID($mail.EntryID)',
  'Save @{',
  '  ok = $true',
  `  action = 'draft'`,
  '  id = $draft.EntryID',
  '  subject = [string]$draft.Subject',
  '  to = [string]$draft.To',
  '  folder = $draft.Parent.Name',
  '}',
];

function stepsFor(request: OutlookRequest): string[] {
  if (request.action === 'list') return listSteps(request);
  if (request.action === 'read') return readSteps(request);
  if (request.action === 'people') return peopleSteps(request);
  return [
    ...composeSteps(request),
    '$subject = [string]$mail.Subject',
    '$to = [string]$mail.To',
    ...(request.send ? SEND_STEPS : DRAFT_STEPS),
  ];
}

/** Throws for a request that cannot be carried out. */
export function outlookScript(request: OutlookRequest, answerPath: string): string {
  const steps = stepsFor(request);
  return officeScript({
    answerPath,
    setUp: [
      '$session = $null',
      '$outlook = $null',
      ...ACCOUNT_FOLDERS,
      ...ADDRESSES,
      ...(request.action === 'list' || request.action === 'read' ? SUMMARY : []),
      ...('attach' in request && request.attach.length > 0 ? UNSAVED : []),
    ],
    work: [
      // There is only ever one: this gives the person's own when it runs.
      '$outlook = New-Object -ComObject Outlook.Application',
      `$session = $outlook.GetNamespace('MAPI')`,
      // With the usual profile, and no question which.
      `$session.Logon('', '', $false, $false)`,
      ...steps,
    ],
    // Outlook stays open, whoever started it.
    close: ['Release $session', 'Release $outlook'],
  });
}
