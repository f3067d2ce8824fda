/** The groups of the identity service's user pool. */
export const userGroups = {
  EMPLOYEE: 'Employees',
  WHITELIST: 'AuthorizedUsers',
  GROUPA: 'GroupA',
  GROUPB: 'GroupB',
  GROUPC: 'GroupC',
} as const;

/** The analytics user property for each group. */
export const firebaseUserProperties = {
  EMPLOYEE: 'isEmployee',
  WHITELIST: 'isWhitelisted',
  GROUPA: 'isGroupA',
  GROUPB: 'isGroupB',
  GROUPC: 'isGroupC',
} as const satisfies Record<keyof typeof userGroups, string>;
