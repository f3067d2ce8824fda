import { installExtensions } from '#/extensions/installExtensions';

// Before any scene is read: one unknown component class makes a whole stored scene unreadable.
installExtensions();

export { ARPlayScreenComponent } from '#/players/ar/ARPlayScreenComponent';
