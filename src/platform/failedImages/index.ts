import type { FailedImages } from './types';

export const failedImages: FailedImages = { keepLoading() {} };
