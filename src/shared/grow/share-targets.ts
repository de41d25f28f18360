// The networks that a progress picture can be shared to. "{u}" stands for the link and "{t}" for the text.

export const shareTargets = [
  { id: 'x', label: 'X', template: 'https://x.com/intent/post?text={t}&url={u}' },
  { id: 'linkedin', label: 'LinkedIn', template: 'https://www.linkedin.com/sharing/share-offsite/?url={u}' },
  { id: 'whatsapp', label: 'WhatsApp', template: 'https://wa.me/?text={t}%20{u}' },
  { id: 'facebook', label: 'Facebook', template: 'https://www.facebook.com/sharer/sharer.php?u={u}' },
  { id: 'telegram', label: 'Telegram', template: 'https://t.me/share/url?url={u}&text={t}' },
] as const;

export function shareIntentUrl(template: string, link: string, text: string): string {
  return template.replace('{u}', encodeURIComponent(link)).replace('{t}', encodeURIComponent(text));
}
