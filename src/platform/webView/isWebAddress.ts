/** Links bring addresses in from outside: a script or a file among them is never opened. */
export const isWebAddress = (uri: string): boolean => /^https?:\/\//i.test(uri);
