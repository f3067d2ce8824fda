/** Stands in `myLikeID` while a like is on its way. */
export const OPTIMISTIC_LIKE_ID = '-1';

/** Stands in `myLikeID` while the like is being taken back. */
export const OPTIMISTIC_UNLIKE_ID = '-2';

export const isLikePending = (myLikeID: string | null): boolean =>
  myLikeID === OPTIMISTIC_LIKE_ID || myLikeID === OPTIMISTIC_UNLIKE_ID;

/** Whether the heart of a record is full: at once after a tap, before the service has answered. */
export const isLiked = ({ myLikeID }: { myLikeID: string | null }): boolean =>
  Boolean(myLikeID) && myLikeID !== OPTIMISTIC_UNLIKE_ID;
