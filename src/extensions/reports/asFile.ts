import type { UploadItem } from "../../vrex-js/cloud-rest/content";

/** A text as a named file, in the form that the cloud client and the e-mail composer take. */
export function asFile(name: string, content: string): UploadItem {
  const bytes = Array.from(new TextEncoder().encode(content), (byte) => String.fromCharCode(byte));
  return `base64:${name}//${btoa(bytes.join(""))}`;
}
