// Whether mail goes through Outlook or Gmail.

export type MailRoute = 'outlook' | 'gmail' | 'none';

interface MailRouteRequest {
  /** What the person asked for. */
  asked?: 'outlook' | 'gmail';
  outlookInstalled: boolean;
  /** It is the person's mail program. */
  outlookDefault: boolean;
  gmailConnected: boolean;
}

export function chooseMailRoute(request: MailRouteRequest): MailRoute {
  const { asked, outlookInstalled, outlookDefault, gmailConnected } = request;
  if (asked === 'outlook') return outlookInstalled ? 'outlook' : 'none';
  if (asked === 'gmail') return gmailConnected ? 'gmail' : 'none';
  if (outlookInstalled && outlookDefault) return 'outlook';
  if (gmailConnected) return 'gmail';
  return outlookInstalled ? 'outlook' : 'none';
}
