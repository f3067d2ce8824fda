import { alerts } from '../alerts';

const TITLES: Record<string, string> = { mailto: 'Email', sms: 'Text message', tel: 'Phone call' };

/**
 * Shows the content of a "mailto:", "sms:" or "tel:" URL, with a button that passes it to the system. A browser cannot tell
 * whether an app handles the scheme, and without one the user would see nothing.
 */
export function showDraft(url: string): void {
  const [, scheme = '', address = '', query = ''] = /^(\w+):([^?&]*)[?&]?(.*)$/s.exec(url) ?? [];
  const fields = new URLSearchParams(query.replaceAll('+', '%2B'));
  const recipient = decodeURIComponent(address) || fields.get('addresses');
  const subject = fields.get('subject');
  const header = [recipient && recipient !== 'null' && `To: ${recipient}`, subject && `Subject: ${subject}`];
  const text = [header.filter(Boolean).join('\n'), fields.get('body')].filter(Boolean).join('\n\n');
  alerts.show(TITLES[scheme.toLowerCase()] ?? scheme, text, [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Open app', onPress: () => Object.assign(document.createElement('a'), { href: url }).click() },
  ]);
}
