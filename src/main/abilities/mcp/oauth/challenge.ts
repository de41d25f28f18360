// What a server asks for when it refuses a request: the header "WWW-Authenticate".

export interface AuthChallenge {
  /** In lower case, such as "bearer". */
  scheme: string;
  /** By name in lower case. */
  params: Record<string, string>;
}

const PARAMETER = /([a-z_][\w-]*)\s*=\s*(?:"((?:[^"\\]|\\.)*)"|([^\s,]+))/gi;

export function parseWwwAuthenticate(header: string | null | undefined): AuthChallenge | null {
  const [scheme] = /^[a-z][\w-]*/i.exec(header?.trim() ?? '') ?? [];
  if (!scheme) return null;
  const params: Record<string, string> = {};
  for (const [, name = '', quoted, plain] of (header ?? '').trim().slice(scheme.length).matchAll(PARAMETER))
    params[name.toLowerCase()] = quoted?.replace(/\\(.)/g, '$1') ?? plain ?? '';
  return { scheme: scheme.toLowerCase(), params };
}
