import { Store } from '../service/store/Store';

/** Deletes the stored scene of a sample space, so that a test finds only what it places itself. */
export function clearScene(dataFolder: string, spaceID: string): void {
  const store = new Store(dataFolder);
  store.run('DELETE FROM blobs WHERE name = :name', { name: `space_${spaceID}_composer` });
  store.close();
}
