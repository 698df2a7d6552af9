/**
 * Types every `icon:` import as an SVG template of lit.
 */
declare module "icon:*" {
  const drawing: import("lit-html").SVGTemplateResult;
  export default drawing;
}
