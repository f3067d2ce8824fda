// Public exports of the data layer. Individual files may also be imported directly.

export { createGraphQLClient } from './client/createGraphQLClient';
export { getSanitizedMessageFromError } from './client/errors';
export { CommentsForSpaceContainer } from './comments/CommentsForSpaceContainer';
export {
  CommentCreateBaseContainer,
  CommentCreateContainer,
  CommentDeleteBaseContainer,
  OptimisticCommentCreateContainer,
  OptimisticCommentDeleteContainer,
} from './comments/commentMutations';
export * as feedQueries from './documents/feed';
export * as spaceFragments from './documents/fragments';
export * as Query from './documents/Query';
export * as registrationCodeQueries from './documents/registrationCodes';
export * as spaceQueries from './documents/spaces';
export * as dummyCreators from './dummyCreators';
export {
  OPTIMISTIC_SUBSCRIBE_ID,
  SubscriptionCreateContainer,
  SubscriptionDeleteContainer,
} from './follows/followContainers';
export { LikeCreateContainer, LikeDeleteContainer } from './likes/likeContainers';
export { updateLikeSiteWithLike, updateSiteWithUnlike } from './likes/likeEdits';
export { OPTIMISTIC_LIKE_ID, OPTIMISTIC_UNLIKE_ID } from './likes/optimisticLikeIDs';
export { CuratedFeedQuery } from './lists/CuratedFeedQuery';
export { FeedQuery } from './lists/FeedQuery';
export { FollowersOrFollowingPaginatedQueryContainer } from './lists/FollowersOrFollowingPaginatedQueryContainer';
export { PlaceContainer, PlacesContainer } from './lists/places';
export { SpaceFeedQuery } from './lists/SpaceFeedQuery';
export {
  FollowSuggestionsQuery,
  HashTagSearchQuery,
  HashTagSpacesSearchQuery,
  HashTagSuggestionsQuery,
  UserSearchQuery,
} from './lists/searches';
export {
  NotificationCountContainer,
  NotificationsContainer,
  NotificationsSetReadContainer,
  UnreadNotificationCountQueryAndVars,
} from './notifications/notificationContainers';
export {
  DEFAULT_REG_CODE_QUERY_VARS,
  RegistrationCodeClaimContainer,
  RegistrationCodeShareContainer,
  RegistrationCodesContainer,
  RegistrationCodesRequestMoreContainer,
} from './registrationCodes/registrationCodeContainers';
export { getRoomName } from './spaces/getRoomName';
export { ReprocessSpaceTrailerContainer } from './spaces/ReprocessSpaceTrailerContainer';
export { SpaceExploreContainer } from './spaces/SpaceExploreContainer';
export { SpaceUpdateContainer } from './spaces/SpaceUpdateContainer';
export { SpaceCreateContainer, SpaceDeleteContainer, SpaceRemixContainer } from './spaces/spaceMutations';
export {
  SpaceByIDContainer,
  SpaceByIDQuery,
  SpacesContainer,
  SpacesTotalCountContainer,
} from './spaces/spaceQueries';
export { updateSpaces, updateSpacesCache } from './spaces/updateSpaces';
export { createEmptyUserProfileInfo } from './users/createEmptyUserProfileInfo';
export {
  MeContainer,
  ReferralCodeContainer,
  UsersContainer,
  UserUpdateContainer,
} from './users/userContainers';
