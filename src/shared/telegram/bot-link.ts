// The link that connects a chat with the user's bot.

const BOT_LINK = /^https:\/\/t\.me\/(\w{3,64})(?:\?start=([\w-]{1,128}))?$/;

/** The same link for the Telegram app on this computer; null for anything else. */
export function telegramAppLink(link: string): string | null {
  const [, bot, code] = BOT_LINK.exec(link.trim()) ?? [];
  if (!bot) return null;
  return `tg://resolve?domain=${bot}${code ? `&start=${code}` : ''}`;
}
