import type { HttpRequest } from "../../plugins/http-client";

/** "base64:", the part's name, "//" and the part's content in Base64. */
export type UploadItem = `base64:${string}//${string}`;

export type ContentType = "application/x-www-form-urlencoded" | "multipart/form-data";

type Content = Pick<HttpRequest, "headers" | "body">;

/** A record travels as JSON, a text unchanged, a list of upload items as a form of several parts. */
export function contentOf(data: unknown, contentType?: ContentType): Content {
  if (data === undefined) return { headers: {} };
  if (contentType === "multipart/form-data") return form(data as UploadItem[]);
  return {
    headers: { "Content-Type": contentType ?? "application/json" },
    body: typeof data === "string" ? data : JSON.stringify(data),
  };
}

/** Base64 contains no dashes, so the boundary cannot occur in the content. */
const boundary = "--upload-item";

function form(items: readonly UploadItem[]): Content {
  const parts = items.map((item) => {
    const [, name, content] = /^base64:([^/]*)\/\/(.*)$/s.exec(item) ?? [];
    return [
      `--${boundary}`,
      `Content-Disposition: form-data; name="${name}"`,
      "Content-Transfer-Encoding: base64",
      "",
      content,
    ].join("\r\n");
  });
  return {
    headers: { "Content-Type": `multipart/form-data; boundary=${boundary}` },
    body: `${parts.join("\r\n")}\r\n--${boundary}--\r\n`,
  };
}
