const handle = ErrorUtils.getGlobalHandler();

/**
 * Lets the app go on after an error in an event handler or a timer, as in a browser. React Native ends a release build
 * for any error that it is given as fatal.
 */
ErrorUtils.setGlobalHandler((error, isFatal) => handle(error, __DEV__ && isFatal));
