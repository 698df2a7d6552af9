import { create } from "../../../runtime/create";
import { shareModels } from "../registry";
import { VantrelModel } from "../vantrelModel";

interface News {
  locale: string;
  data: {
    subject: string;
    contents: { category: string; items: { title: string; body: string }[] }[];
  };
}

/** The maker's news */
class TallyoData extends VantrelModel<News> {
  override isCloud = true;
  override readonly getUrl = "/asset-service/rest/assets/tallyo";
  override cache = false as const;
  override defaults = (): News => ({ locale: "", data: { subject: "", contents: [] } });
}

export const tallyoData = create(TallyoData);

const group = { tallyoData };

declare module "../registry" {
  interface SharedModels {
    tallyoModel: typeof group;
  }
}

shareModels("tallyoModel", group);
