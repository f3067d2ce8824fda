/** Formats a build number for display. */
export const formatBuildNumber = (buildNumber?: string | null): string => buildNumber ?? '';
