/*
 * Serves the content that is the same for all users: the news, and single properties looked up by
 * name. Both are read through `contentOf(cloud)` at each request, so a change to that state shows
 * in the next answer.
 */
import { featureState } from "../featureState";
import type { CloudService } from "./service";

export interface News {
  subject: string;
  contents: { category: string; items: { title: string; body: string }[] }[];
}

const news: News = {
  subject: "What is new at home",
  contents: [
    {
      category: "Your Wi-Fi",
      items: [
        { title: "Guests come and go", body: "Switch the guest network <b>off</b> when nobody needs it." },
        {
          title: "A good place for a node",
          body: '<ul><li>Out in the open</li><li>Halfway to the weak spot</li></ul><a href="https://www.vantrel.example/placement">More tips</a>',
        },
      ],
    },
  ],
};

/** What the maker publishes for all users */
export const contentOf = featureState("content", (_cloud: object) => ({
  news,
  properties: { showFeedbackPopup: false } as Record<string, unknown>,
}));

export const contentService: CloudService = {
  "GET /asset-service/rest/assets/tallyo": ({ cloud }) => ({ locale: "en-US", data: contentOf(cloud).news }),
  "GET /storage-service/rest/maps/global-property/entries": ({ cloud, query }) => {
    // A request without a name looks up the empty string.
    const name = query.get("propertyName") ?? "";
    const value = contentOf(cloud).properties[name];
    const fields = [{ field: { name: "propertyName", value: name } }, { field: { name: "content", value } }];
    // An unknown property gives an empty list. The comparison is with undefined, so a value of
    // false, such as `showFeedbackPopup`, is still delivered.
    return { storedObjects: value === undefined ? [] : [{ storedObject: { fields } }] };
  },
};
