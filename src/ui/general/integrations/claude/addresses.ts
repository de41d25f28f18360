// What an assistant is given to reach Dorvane. With a key, each holds the key itself.

export function claudeCodeCommand(link: string, key?: string): string {
  const command = `claude mcp add --transport http dorvane ${link}`;
  return key ? `${command} --header "Authorization: Bearer ${key}"` : command;
}

export function addressWithKey(link: string, key: string): string {
  return `${link}/u/${key}`;
}
