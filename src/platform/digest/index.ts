import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import type { Digest } from './types';

export const digest: Digest = {
  sha256: (text) => digestStringAsync(CryptoDigestAlgorithm.SHA256, text),
};
