import DOMPurify from "dompurify";

const tags =
  "a b blockquote br dd div dl dt em h1 h2 h3 h4 h5 h6 hr i li ol p pre strong sub sup table tbody td th thead tr u ul";

/** Markup from the cloud, reduced to text, its formatting and links. It can be inserted once. */
export const sanitize = (markup: string): DocumentFragment =>
  DOMPurify.sanitize(markup, {
    ALLOWED_TAGS: tags.split(" "),
    ALLOWED_ATTR: ["href"],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    ALLOWED_URI_REGEXP: /^(https?:\/\/|tel:|mailto:)/i,
    RETURN_DOM_FRAGMENT: true,
  }) ?? new DocumentFragment();
