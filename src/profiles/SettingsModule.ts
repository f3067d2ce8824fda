export { DeleteAccountScreenComponent } from './settings/DeleteAccountScreenComponent';
export { SettingsScreenComponent } from './settings/SettingsScreenComponent';
