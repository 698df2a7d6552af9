/*
 * Holds content categories as a collection of groups, in which each group keeps its categories as
 * a nested collection of models. A group fills that collection from its plain `categories`
 * attribute when it is initialized.
 */
import { create } from "../../../runtime/create";
import { Collection } from "../../../runtime/mvc/collection";
import { Model } from "../../../runtime/mvc/model";
import { VantrelModel } from "../vantrelModel";

interface Category {
  isAllowed: boolean;
  [field: string]: unknown;
}

/** A kind of content that can be blocked */
export class BastionCategoryModel extends Model<Category> {
  override defaults = (): Category => ({ isAllowed: true });
}

class BastionCategoryCollection extends Collection<BastionCategoryModel> {
  override model = BastionCategoryModel;
}

interface CategoryGroup {
  categories?: Partial<Category>[];
  [field: string]: unknown;
}

/** A group of them, each a model of its own in `categories` */
class BastionFilterCategories extends VantrelModel<CategoryGroup> {
  /**
   * Must exist before `initialize` runs, which resets it.
   */
  readonly categories = create(BastionCategoryCollection);

  override initialize(attributes?: CategoryGroup): void {
    super.initialize(attributes);
    this.createCategories();
  }

  /**
   * Reads the attribute at the moment of the call, so a later change of `categories` needs another
   * call. Without the attribute the collection becomes empty.
   */
  createCategories(): void {
    this.categories.reset((this.attributes.categories ?? []) as Category[]);
  }
}

class BastionFilterGroups extends Collection<BastionFilterCategories> {
  override model = BastionFilterCategories;
}

export const bastionFilterCategories = create(BastionFilterGroups);
