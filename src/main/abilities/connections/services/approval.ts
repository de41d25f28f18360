// Which actions of the services' tools only read. Whatever is not listed asks the user first.
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const READ_ACTIONS: ReadonlyMap<string, ReadonlySet<string>> = new Map(
  Object.entries({
    // A draft, a new meeting link and a message to the user's own chat write, but reach nobody else.
    'gmail.messages': 'list read attachment draft',
    'google.meet': 'records transcript create',
    'notion.pages': 'search read',
    'slack.messages': 'channels history search people',
    'google.docs': 'read',
    'google.sheets': 'read',
    'google.drive': 'list search',
    'telegram.me': 'send inbox',
    'discord.messages': 'channels read',
    'trello.cards': 'boards lists cards read',
    'asana.tasks': 'workspaces projects list read',
    'linear.issues': 'teams list read',
    'zoom.meetings': 'list recordings',
    'stripe.data': 'balance payments customers invoices payouts subscriptions',
    'shopify.store': 'shop orders products customers',
    'x.posts': 'mine',
    'linkedin.posts': '',
    'github.code': 'file runs run',
    'dropbox.files': 'list search read',
    'todoist.tasks': 'projects list',
    'clickup.tasks': 'workspaces lists list read',
    'airtable.records': 'bases tables list read',
    'hubspot.crm': 'contacts deals read',
    'jira.issues': 'projects search read',
    'figma.files': 'read comments',
    'obsidian.notes': 'list search read',
  }).map(([tool, actions]) => [tool, wordSet(actions)]),
);

/** These name their action in `what`. */
const ASKED_BY_WHAT = ['stripe.data', 'shopify.store'];

/** Whether a call of a service's tool needs the user's approval. */
export function serviceAsks(toolName: string, args: UnknownRecord): boolean {
  const action = asTrimmed(ASKED_BY_WHAT.includes(toolName) ? args.what : args.action).toLowerCase();
  return READ_ACTIONS.get(toolName)?.has(action) === false;
}

/** Whether it has no action that writes. */
export function onlyReads(toolName: string): boolean {
  return [...ASKED_BY_WHAT, 'github.code'].includes(toolName);
}
