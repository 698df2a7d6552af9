import {
  type LogOptions,
  type LogRecord,
  NetworkSecurityLogDetailModel,
} from "../../../extensions/models/networkSecurity";
import { messageOf } from "../../../runtime/failures";

export const threatsToDisplay = 50;

/** The pages of one log that have been read so far, one request at a time. */
export class SecurityLog {
  readonly pages: (readonly LogRecord[])[] = [];
  state: "idle" | "reading" | "failed" | "complete" = "idle";
  readonly #query: Pick<LogOptions, "networkId" | "type">;
  #returned = 0;

  constructor(query: Pick<LogOptions, "networkId" | "type">) {
    this.#query = query;
  }

  async readNextPage(): Promise<void> {
    if (this.state === "reading" || this.state === "complete") return;
    this.state = "reading";
    const page = { page: this.pages.length, size: threatsToDisplay, startTime: Date.now() };
    const model = NetworkSecurityLogDetailModel({ ...this.#query, ...page });
    try {
      await model.fetch();
    } catch (failure) {
      console.warn("The security log could not be read:", messageOf(failure));
      this.state = "failed";
      return;
    }
    const { securitylog, pagination } = model.attributes;
    // Malformed records are left out. Without any other, the log only looks empty.
    if (securitylog.length === 0 && pagination.returned > 0) {
      this.state = "failed";
      return;
    }
    if (securitylog.length > 0) this.pages.push(securitylog);
    this.#returned += pagination.returned;
    this.state = securitylog.length === 0 || this.#returned >= pagination.total ? "complete" : "idle";
  }
}
