import type { Privacy } from '../schema';

/** A space whose privacy is PRIVATE is a draft. */
export const privacyTypes = {
  PERSONAL: 'PERSONAL',
  PRIVATE: 'PRIVATE',
  PUBLIC: 'PUBLIC',
} as const satisfies Record<Privacy, Privacy>;

type MaybePrivacy = string | null | undefined;
export const isPublic = (privacy: MaybePrivacy): boolean => privacy === privacyTypes.PUBLIC;
export const isPersonal = (privacy: MaybePrivacy): boolean => privacy === privacyTypes.PERSONAL;
export const isDraft = (privacy: MaybePrivacy): boolean => privacy === privacyTypes.PRIVATE;

export interface PrivacySetting {
  id: Privacy;
  title: string;
  description: string;
  icon: string;
}

const PUBLIC: PrivacySetting = {
  id: privacyTypes.PUBLIC,
  title: 'Public',
  description: 'Visible to everyone.',
  icon: 'public',
};

/** The options a user can choose from. */
export const privacySettings: readonly PrivacySetting[] = [
  PUBLIC,
  {
    id: privacyTypes.PERSONAL,
    title: 'Personal',
    description: 'Hidden on feed & profile. Only people with the link or @mentioned can view.',
    icon: 'personal',
  },
];

export const getSettingById = (id: MaybePrivacy): PrivacySetting =>
  privacySettings.find((setting) => setting.id === id) ?? PUBLIC;
