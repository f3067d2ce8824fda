import type { PrivacyType } from '../types';

/** A space whose privacy is PRIVATE is a draft. */
export const privacyTypes = {
  PERSONAL: 'PERSONAL',
  PRIVATE: 'PRIVATE',
  PUBLIC: 'PUBLIC',
} as const satisfies Record<PrivacyType, PrivacyType>;

type Privacy = string | null | undefined;
export const isPublic = (privacy: Privacy): boolean => privacy === privacyTypes.PUBLIC;
export const isPersonal = (privacy: Privacy): boolean => privacy === privacyTypes.PERSONAL;
export const isDraft = (privacy: Privacy): boolean => privacy === privacyTypes.PRIVATE;

export interface PrivacySetting {
  id: PrivacyType;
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

export const getSettingById = (id: Privacy): PrivacySetting =>
  privacySettings.find((setting) => setting.id === id) ?? PUBLIC;
