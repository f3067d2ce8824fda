import { hide } from 'expo-splash-screen';
import type { Splash } from './types';

export const splash: Splash = { hide };
