/*
 * Reads the news from the cloud, checks it against a schema and shares the model through the
 * registry.
 */
import * as v from "valibot";
import { create } from "../../../runtime/create";
import { type Infer, lenientArray } from "../../../runtime/schema";
import { shareModels } from "../registry";
import { VantrelModel } from "../vantrelModel";

const Item = v.object({ title: v.string(), body: v.string() });
const News = v.object({
  locale: v.optional(v.string()),
  data: v.object({
    subject: v.optional(v.string()),
    contents: lenientArray(v.object({ category: v.string(), items: lenientArray(Item) })),
  }),
});
type News = Infer<typeof News>;

/** The maker's news */
class TallyoData extends VantrelModel<News> {
  override isCloud = true;
  override readonly getUrl = "/asset-service/rest/assets/tallyo";
  override schema = News;
  /**
   * Without "as const" the type would widen from the literal false to boolean.
   */
  override cache = false as const;
  override defaults = (): News => ({ locale: "", data: { subject: "", contents: [] } });
}

export const tallyoData = create(TallyoData);

const group = { tallyoData };

/**
 * This declares the key for the type checker only; the shareModels call below has to use the same
 * one at run time.
 */
declare module "../registry" {
  interface SharedModels {
    tallyoModel: typeof group;
  }
}

shareModels("tallyoModel", group);
