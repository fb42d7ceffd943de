/**
 * Which models exist, in which file, and how large they are. assets/models/ writes one list per
 * group; the models themselves are fetched when a race needs them.
 */
interface GroupIndex {
  /** "kit" or "props": the form of the file */
  form: string;
  /** half the extent in x and z, the full height in y (m) */
  maat: Record<string, number[]>;
}

export interface ModelEntry {
  /** public/models/<group>.json */
  group: string;
  form: string;
  maat: number[];
}

const GROUPS = import.meta.glob<GroupIndex>('./models/*.json', { eager: true, import: 'default' });

export const MODEL_INDEX: ReadonlyMap<string, ModelEntry> = new Map(
  Object.entries(GROUPS).flatMap(([path, { form, maat }]) => {
    const group = path.replace(/.*\/|\.json$/g, '');
    return Object.entries(maat).map(([key, m]): [string, ModelEntry] => [
      key,
      { group, form, maat: m },
    ]);
  }),
);
