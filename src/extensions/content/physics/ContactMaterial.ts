import { registryInstance } from '#/runtime';
import { readOptionalNumbers, writeOptionalNumbers } from './engineTypes';

export const DEFAULT_CONTACT_OPTIONS = {
  friction: 0.3,
  restitution: 0.3,
  contactEquationStiffness: 1e7,
  contactEquationRelaxation: 3,
  frictionEquationStiffness: 1e7,
  frictionEquationRelaxation: 3,
};

type OptionName = keyof typeof DEFAULT_CONTACT_OPTIONS;
export type ContactOptions = Partial<Record<OptionName, number | null>>;
export const CONTACT_OPTION_NAMES = Object.keys(DEFAULT_CONTACT_OPTIONS) as OptionName[];

/** Describes the contact between two named materials. */
export class ContactMaterial {
  static readonly className = 'ContactMaterial';

  constructor(
    readonly m1: string,
    readonly m2: string,
    readonly options: ContactOptions = {},
  ) {}
}

registryInstance.register(
  ContactMaterial,
  (serializer, { m1, m2, options }) => {
    serializer.serializeString('m1', m1);
    serializer.serializeString('m2', m2);
    writeOptionalNumbers(serializer, CONTACT_OPTION_NAMES, options);
  },
  (deserializer) =>
    new ContactMaterial(
      deserializer.deserializeString('m1'),
      deserializer.deserializeString('m2'),
      readOptionalNumbers(deserializer, CONTACT_OPTION_NAMES),
    ),
);
