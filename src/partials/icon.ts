import { html, nothing, type SVGTemplateResult } from "lit-html";

/** An icon beside its text, or, with a label, alone. `directed` icons are mirrored in right-to-left languages. */
export const icon = (drawing: SVGTemplateResult, { label = "", directed = false } = {}) => html`
  <svg
    class="icon ${directed ? "directed" : ""}"
    viewBox="0 -960 960 960"
    role=${label ? "img" : nothing}
    aria-label=${label || nothing}
    aria-hidden=${label ? nothing : "true"}
  >
    ${drawing}
  </svg>
`;
