// Reads the background browser's list of pages and its page snapshots, which both come as text.

export interface BackgroundPage {
  serverId: number;
  title: string;
  url: string;
  selected: boolean;
}

const PAGE_LINE = /^(\d+):\s+(.+?)( \[selected\])?(?: isolatedContext=\S+)?$/;
/** The address is the last part in parentheses, and may hold a pair of its own. */
const TITLE_AND_ADDRESS = /^(.*) \(((?:[^()]|\([^()]*\))*)\)$/;
const ROLE_AND_NAME = /uid=\S+\s+\S+\s+"([^"]*)"/;

export function parsePages(text: string): BackgroundPage[] {
  return text.split('\n').flatMap((line) => {
    const [, id, rest, selected] = PAGE_LINE.exec(line.trim()) ?? [];
    if (rest === undefined) return [];
    const [, title = '', url = rest] = TITLE_AND_ADDRESS.exec(rest) ?? [];
    return { serverId: Number(id), title, url, selected: selected !== undefined };
  });
}

/** The address of the page that a snapshot shows. */
export function addressIn(snapshot: string): string {
  return /RootWebArea\b.*? url="([^"]*)"/.exec(snapshot)?.[1] ?? '';
}

/** The accessible name of an element of a snapshot. */
export function nameOfUid(snapshot: string, uid: string): string | null {
  const line = snapshot.split('\n').find((candidate) => candidate.includes(`uid=${uid} `));
  return ROLE_AND_NAME.exec(line ?? '')?.[1] ?? null;
}
