import { OxlError } from '../../errors/OxlError';

export const SerializerVersions = {
  /** The oldest readable version. */
  minSupported: 1,
  addedClassNames: 2,
  /** Added entity persistence and owner. */
  addedSynchronizedEntities: 3,
  current: 3,
} as const;

export function assertSupported({ version }: { version: number }): void {
  if (version < SerializerVersions.minSupported) throw new OxlError(`version ${version} no longer supported`);
}
