/** Placeholder for `myLikeID` while a like is pending. */
export const OPTIMISTIC_LIKE_ID = '-1';

/** Placeholder for `myLikeID` while an unlike is pending. */
export const OPTIMISTIC_UNLIKE_ID = '-2';

export const isLikePending = (myLikeID: string | null): boolean =>
  myLikeID === OPTIMISTIC_LIKE_ID || myLikeID === OPTIMISTIC_UNLIKE_ID;

/** Whether the record is liked, including optimistic state. */
export const isLiked = ({ myLikeID }: { myLikeID: string | null }): boolean =>
  Boolean(myLikeID) && myLikeID !== OPTIMISTIC_UNLIKE_ID;
