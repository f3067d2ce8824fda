/** The text under which users see the number of a build. */
export const formatBuildNumber = (buildNumber?: string | null): string => buildNumber ?? '';
