export { EditProfileScreenComponent } from './edit/EditProfileScreenComponent';
export { FollowerScreenComponent } from './followers/FollowerScreenComponent';
export { ProfileScreenComponent } from './profile/ProfileScreenComponent';
export { PROFILE_TAB_ITEM, PROFILE_TAB_TYPE, PROFILE_TABS } from './profile/profileTabs';
