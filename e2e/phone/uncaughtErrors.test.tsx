import { expect, jest, test } from '@jest/globals';

test('an error in an event handler or a timer does not end a release build', () => {
  const native = { reportException: jest.fn() };
  jest.doMock('react-native/Libraries/Core/NativeExceptionsManager', () => ({ default: native }));
  jest.spyOn(console, 'error').mockReturnValue();
  Object.assign(globalThis, { __DEV__: false });
  require('@react-native/js-polyfills/error-guard');
  jest.requireActual('react-native/Libraries/Core/setUpErrorHandling');
  require('#/platform/uncaughtErrors');

  // The native side ends the app if the error is fatal.
  (ErrorUtils as unknown as { reportFatalError(error: Error): void }).reportFatalError(new Error('A test'));
  expect(native.reportException).toHaveBeenCalledWith(expect.objectContaining({ isFatal: false }));
});
