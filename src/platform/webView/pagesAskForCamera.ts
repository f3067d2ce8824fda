import { device } from '../device';

/** Whether a page in a web view has to ask for the camera. Android gives it to any page once the app may use it. */
export const pagesAskForCamera = () => device.os !== 'android';
