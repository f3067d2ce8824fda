// One chunk for both, since each leads to the other.
export { AuthNavigator } from '#/accounts/AuthNavigator';
export { SignUpNavigator } from '#/accounts/SignUpNavigator';
