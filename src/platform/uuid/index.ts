import { randomUUID } from 'expo-crypto';
import type { Uuid } from './types';

export const uuid: Uuid = { random: () => randomUUID().toLowerCase() };
