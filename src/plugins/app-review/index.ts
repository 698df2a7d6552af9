import { pluginOr } from "../shell";
import type { AppReviewPlugin } from "./definitions";

export type * from "./definitions";

export const appReview = pluginOr<AppReviewPlugin>("AppReviewPlugin", { requestReview: async () => {} });
