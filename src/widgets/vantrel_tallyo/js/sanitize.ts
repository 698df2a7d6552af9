import DOMPurify from "dompurify";

/** Markup from the cloud, reduced to text formatting, lists and `https` links. It can be inserted once. */
export const sanitize = (markup: string): DocumentFragment =>
  DOMPurify.sanitize(markup, {
    ALLOWED_TAGS: ["a", "b", "br", "em", "i", "li", "ol", "p", "strong", "sub", "sup", "u", "ul"],
    ALLOWED_ATTR: ["href"],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    ALLOWED_URI_REGEXP: /^https:\/\//i,
    RETURN_DOM_FRAGMENT: true,
  }) ?? new DocumentFragment();
