// Builds the script that carries out one request in Outlook. A mail counts as sent once it is found in Sent Items.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { indented, officeScript, psText } from '../script/frame.ts';

export type OutlookRequest =
  | { action: 'list'; folder?: string; unread?: boolean; max?: number; search?: string }
  | { action: 'read'; id: string }
  | { action: 'reply'; id: string; text: string; all: boolean; send: boolean }
  | {
      action: 'send';
      to: string;
      cc?: string;
      subject: string;
      text: string;
      /** Whole paths. */
      attach: string[];
      /** False keeps it as a draft. */
      send: boolean;
    };

type RequestFor<Action> = Extract<OutlookRequest, { action: Action }>;

const SENT_ITEMS = 5;
const FOLDERS: ReadonlyMap<string, number> = new Map([
  ['inbox', 6],
  ['sent', SENT_ITEMS],
  ['drafts', 16],
]);
/** Folders also hold meeting requests, receipts and other items. */
const MAIL_ITEM = 43;

const LISTED = { usual: 25, most: 100 };
const MAX_EXAMINED = 2000;
const PREVIEW_CHARS = 200;
const BODY_CHARS = 8000;

const PROBE_CHARS = 40;
const ROUNDS = 20;
const ROUND_MS = 1000;
const NEWEST_SENT = 30;

const SUMMARY = [
  'function FirstPart($text, $length) {',
  '  $text = [string]$text',
  '  $text.Substring(0, [System.Math]::Min($length, $text.Length))',
  '}',
  'function Summary($item) {',
  '  @{',
  '    id = $item.EntryID',
  '    subject = [string]$item.Subject',
  '    from = [string]$item.SenderName',
  '    fromAddress = [string]$item.SenderEmailAddress',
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
  // The person's own "*" and "?" stand for anything.
  const matches = search && [
    `  $about = $item.Subject, $item.SenderName, $item.SenderEmailAddress -join ' '`,
    `  if ($about -notlike ${psText(`*${search}*`)}) { continue }`,
  ];
  return [
    `$items = $session.GetDefaultFolder(${number}).Items`,
    ...(unread ? [`$items = $items.Restrict('[UnRead] = True')`] : []),
    `$items.Sort('[ReceivedTime]', $true)`,
    '$messages = [System.Collections.ArrayList]::new()',
    '$examined = 0',
    'foreach ($item in $items) {',
    `  if ($messages.Count -ge ${most} -or $examined -ge ${MAX_EXAMINED}) { break }`,
    '  $examined++',
    `  if ($item.Class -ne ${MAIL_ITEM}) { continue }`,
    ...(matches || []),
    '  $message = Summary $item',
    `  $message.preview = FirstPart $item.Body ${PREVIEW_CHARS}`,
    '  [void]$messages.Add($message)',
    '}',
    `Save @{ ok = $true; action = 'list'; messages = $messages }`,
  ];
}

function readSteps({ id }: RequestFor<'read'>): string[] {
  if (!id) throw new Error('give the message "id" from list');
  return [
    `$item = $session.GetItemFromID(${psText(id)})`,
    '$names = [System.Collections.ArrayList]::new()',
    'foreach ($attachment in $item.Attachments) { [void]$names.Add($attachment.FileName) }',
    '$message = Summary $item',
    '$message.to = [string]$item.To',
    '$message.cc = [string]$item.CC',
    `$message.body = FirstPart $item.Body ${BODY_CHARS}`,
    '$message.attachmentNames = $names',
    `Save @{ ok = $true; action = 'read'; message = $message }`,
  ];
}

function attachStep(path: string): string {
  const missing = psText(`no such file to attach: ${path}`);
  return `if (Test-Path -LiteralPath ${psText(path)} -PathType Leaf) { [void]$mail.Attachments.Add(${psText(path)}) } else { throw ${missing} }`;
}

function composeSteps(request: RequestFor<'reply' | 'send'>): string[] {
  const { text } = request;
  if (!text.trim()) throw new Error('give the message in "text"');
  if (request.action === 'reply') {
    if (!request.id) throw new Error('give the message "id" to reply to');
    return [
      `$mail = $session.GetItemFromID(${psText(request.id)}).${request.all ? 'ReplyAll' : 'Reply'}()`,
      // Outlook has quoted the message already.
      `$mail.Body = ${psText(`${text}\r\n\r\n`)} + $mail.Body`,
    ];
  }
  const { to, cc, subject, attach } = request;
  if (!to.trim()) throw new Error('give who it goes to in "to"');
  return [
    '$mail = $outlook.CreateItem(0)',
    `$mail.To = ${psText(to)}`,
    ...(cc ? [`$mail.CC = ${psText(cc)}`] : []),
    `$mail.Subject = ${psText(subject)}`,
    `$mail.Body = ${psText(text)}`,
    ...attach.map(attachStep),
  ];
}

/** How a mail that was just sent is known again: by its first words, whatever became of the spaces. */
function firstWords(text: string): string {
  return cutText(collapseSpaces(text.replaceAll('\0', '')), PROBE_CHARS).trim();
}

/** Nothing that fails after `Send` may read as if the mail had not gone. */
function sendSteps(text: string): string[] {
  const isSent = [
    '[string]$item.Subject -eq $subject',
    '$item.SentOn -ge $since',
    `([string]$item.Body -replace '\\s+', ' ').IndexOf($words, [System.StringComparison]::OrdinalIgnoreCase) -ge 0`,
  ];
  const look = [
    `$items = $session.GetDefaultFolder(${SENT_ITEMS}).Items`,
    `$items.Sort('[SentOn]', $true)`,
    '$examined = 0',
    'foreach ($item in $items) {',
    `  if ($examined -ge ${NEWEST_SENT}) { break }`,
    '  $examined++',
    `  if ($item.Class -ne ${MAIL_ITEM}) { continue }`,
    `  if (${isSent.join(' -and ')}) {`,
    '    $answer = @{',
    '      ok = $true',
    `      action = 'sent'`,
    '      sentSeen = $true',
    '      id = $item.EntryID',
    '      subject = [string]$item.Subject',
    '      to = [string]$item.To',
    `      sentOn = $item.SentOn.ToString('o')`,
    '    }',
    '    break',
    '  }',
    '}',
  ];
  return [
    `$words = ${psText(firstWords(text))}`,
    `$answer = @{ ok = $true; action = 'sent'; sentSeen = $false; subject = $subject; to = $to }`,
    '$mail.Send()',
    `for ($round = 0; $round -lt ${ROUNDS} -and -not $answer.sentSeen; $round++) {`,
    `  Start-Sleep -Milliseconds ${ROUND_MS}`,
    '  try {',
    ...indented(indented(look)),
    '  } catch { }',
    '}',
    'Save $answer',
  ];
}

const DRAFT_STEPS = [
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
  return [
    ...composeSteps(request),
    '[void]$mail.Recipients.ResolveAll()',
    '$subject = [string]$mail.Subject',
    '$to = [string]$mail.To',
    '$since = (Get-Date).AddMinutes(-1)',
    ...(request.send ? sendSteps(request.text) : DRAFT_STEPS),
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
      ...(request.action === 'list' || request.action === 'read' ? SUMMARY : []),
    ],
    work: [
      `$outlook = Running 'Outlook.Application'`,
      'if ($null -eq $outlook) { $outlook = New-Object -ComObject Outlook.Application }',
      `$session = $outlook.GetNamespace('MAPI')`,
      ...steps,
    ],
    // Outlook stays open, whoever started it.
    close: ['Release $session', 'Release $outlook'],
  });
}
