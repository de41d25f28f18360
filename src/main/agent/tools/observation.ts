// Small pieces from which tools build the text that they hand to the model.

export const MAX_OBSERVATION = 6000;

export function clip(text: string, max = MAX_OBSERVATION): string {
  if (text.length <= max) return text;
  return `${text.slice(0, max)}\n…(${text.length - max} more characters not shown)`;
}

/** The text under its title, or nothing when it is blank. */
export function label(title: string, text: string): string {
  const trimmed = text.trim();
  return trimmed ? `${title}:\n${trimmed}\n` : '';
}

/** "45s", "12 min", "1h 5m". */
export function formatDuration(seconds: number): string {
  if (seconds < 60) return `${Math.round(seconds)}s`;
  const minutes = Math.round(seconds / 60);
  return minutes < 60 ? `${minutes} min` : `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
}
