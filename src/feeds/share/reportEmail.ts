import { settings } from '#/core/config/settings';
import { getSpaceWebPath, type SharedSpace } from './shareArgs';
import { encodeQuery } from './shareTargets';

/** "capture" reports the space, "user" its creator. */
export type ReportKind = 'capture' | 'user';

/** Returns the "mailto:" URL of a report to the moderators. */
export function getReportUrl(kind: ReportKind, space: SharedSpace): string {
  const name = space.name ?? '';
  const creator = `@${space.creator.username ?? ''}`;
  const fields =
    kind === 'capture'
      ? {
          subject: `Moderation for ${name}`,
          // The mailto scheme requires CRLF for a line break.
          body:
            `Hi, I’m reporting ${name} by ${creator}, ${settings.website}${getSpaceWebPath(space)}\r\n` +
            `          with ID: ${space.id} because it violates the Plenoro Community Guidelines.`,
        }
      : {
          subject: `Moderation for ${creator}`,
          body: `I'm reporting ${creator} for posting objectionable content or for harassment.`,
        };
  return `mailto:${settings.moderationEmail}?${encodeQuery(fields)}`;
}
