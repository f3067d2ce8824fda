/** The app resolves the URL against the service's origin, which the seed does not know. */
const GUIDELINES = '/legal/community-guidelines.html';

/** The sample announcement. Sign-up marks it as seen, so only the sample accounts get it. */
export const guidelinesAnnouncement = (date: string) => ({
  id: 'guidelines',
  date,
  title: 'Our community guidelines',
  content:
    'Capture places you may share, and be kind in the comments. Take a minute to read how we do things here.',
  url: GUIDELINES,
});

/** Appends an announcement to the flag "announcementModalList", which is a JSON string. */
export function withAnnouncement(flag: unknown, announcement: object): string {
  let list: unknown;
  try {
    list = JSON.parse(String(flag)).value;
  } catch {
    // An absent or malformed flag starts a new list.
  }
  return JSON.stringify({ value: [...(Array.isArray(list) ? list : []), announcement] });
}
