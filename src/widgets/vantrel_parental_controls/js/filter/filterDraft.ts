import { type CategoryList, off, type Preset, specialGroups, union } from "./presets";

type List = readonly number[];

/** A device's preset and blocked categories while they are edited. Each preset keeps the changes made under it. */
export class FilterDraft implements CategoryList {
  filterName: string;
  urlBlockedCategoryIDs: List;
  readonly saved: CategoryList;
  readonly #stored: CategoryList | undefined;
  readonly #blocklistByFilter = new Map<string, List>();

  /** `stored`: the last list that this phone has saved for the device */
  constructor(description: string, blocked: List, stored?: CategoryList) {
    // A rule that never had a preset is described as "default description".
    this.filterName = description === "" || description.includes("default") ? off : description;
    this.saved = { filterName: this.filterName, urlBlockedCategoryIDs: blocked };
    this.#stored = stored;
    this.urlBlockedCategoryIDs = withWholeSpecialGroups(blocked);
  }

  get hasEdits(): boolean {
    const { filterName, urlBlockedCategoryIDs: before } = this.saved;
    const isSameList =
      before.every((id) => this.blocks(id)) && this.urlBlockedCategoryIDs.every((id) => before.includes(id));
    return this.filterName !== filterName || !isSameList;
  }

  blocks(id: number): boolean {
    return this.urlBlockedCategoryIDs.includes(id);
  }

  setBlocked(ids: List, isBlocked: boolean): void {
    this.urlBlockedCategoryIDs = changed(this.urlBlockedCategoryIDs, ids, isBlocked);
  }

  /** Selecting the selected preset again drops the changes made since, unless it is the saved one. */
  select({ filterName, urlBlockedCategoryIDs }: Preset): void {
    const remembered = this.#blocklistByFilter;
    const stored = this.#stored;
    if (this.filterName === off && stored) remembered.set(stored.filterName, stored.urlBlockedCategoryIDs);
    const isSavedAgain = filterName === this.filterName && filterName === this.saved.filterName;
    if (filterName !== this.filterName || isSavedAgain)
      remembered.set(this.filterName, this.urlBlockedCategoryIDs);
    this.filterName = filterName;
    this.urlBlockedCategoryIDs = withWholeSpecialGroups(remembered.get(filterName) ?? urlBlockedCategoryIDs);
  }
}

const changed = (list: List, ids: List, isBlocked: boolean): List =>
  isBlocked ? union(list, ids) : list.filter((id) => !ids.includes(id));

const withWholeSpecialGroups = (list: List): List =>
  specialGroups.reduce(
    (whole, { blockedIDs }) => changed(whole, blockedIDs, whole.includes(blockedIDs[0])),
    list,
  );
