export { localLocks as locks } from './localLocks';
