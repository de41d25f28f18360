// The request that opens an issue on GitHub.
import type { GithubRequest } from './github-fetch.ts';

const SITE = /^https:\/\/(?:www\.)?github\.com\//i;
const REPOSITORY = /^[a-z0-9-]{1,39}\/(?!\.{1,2}$)[\w.-]{1,100}$/i;
const MAX_TITLE = 256;
const MAX_BODY = 65_000;

/** "owner/name", also from the repository's web address; null for anything else. */
function repositoryIn(text: string): string | null {
  const name = text
    .trim()
    .replace(SITE, '')
    .replace(/\/+$/, '')
    .replace(/\.git$/, '');
  return REPOSITORY.test(name) ? name : null;
}

/** A refusal is a sentence for the user. */
export function newIssue(
  repository: string,
  title: string,
  body: string,
): { request: GithubRequest; refused?: never } | { refused: string } {
  const name = repositoryIn(repository);
  if (!name) return { refused: '"repo" must be owner/name, like "octocat/hello-world"' };
  if (!title.trim()) return { refused: '"title" is required' };
  if (title.length > MAX_TITLE) return { refused: `"title" is longer than ${MAX_TITLE} characters` };
  if (body.length > MAX_BODY) return { refused: `"body" is longer than ${MAX_BODY} characters` };
  return {
    request: { method: 'POST', path: `/repos/${name}/issues`, body: { title, ...(body && { body }) } },
  };
}
