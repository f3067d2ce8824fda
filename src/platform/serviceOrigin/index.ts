import { NativeModules } from 'react-native';
import type { ServiceOrigin } from './types';

// While developing, the service runs on the computer that the script came from.
const script: string = NativeModules.SourceCode?.getConstants?.().scriptURL ?? '';
const host = /^https?:\/\/([^/:]+)/.exec(script)?.[1] ?? 'localhost';

export const serviceOrigin: ServiceOrigin = { url: `http://${host}:8080` };
