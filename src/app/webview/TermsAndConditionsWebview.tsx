import { settings } from '#/core/config/settings';
import { GenericWebView } from './GenericWebView';

export function TermsAndConditionsWebview() {
  return <GenericWebView uri={settings.signUpTermsUrl} testID="terms_webview" />;
}
