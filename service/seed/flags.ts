/** The flags that a seeded service starts with. They switch on the features that the app's defaults hide. */
export const seedFlags = {
  enableAnnouncementModals: true,
  enableAR: true,
  enableFTUENotifPrompt: true,
  enableHashTags: true,
  enableInAppRatingPrompt: true,
  enableMobileMeshDownload: true,
  enableOfflineMode: true,
  enableReferralInvitations: true,
  enableRemix: true,
  enableSpaceCreateWithoutPOI: true,
  enableSpaceExtensions: true,
  useAppWhileUploading: true,
  useRichTextInput: true,
};
