declare module "icon:*" {
  const drawing: import("lit-html").SVGTemplateResult;
  export default drawing;
}

/** Each translated language's texts by their English ones, loaded on their own. English needs none. */
declare module "virtual:languages" {
  const tables: Partial<Record<string, () => Promise<{ default: Record<string, string> }>>>;
  export default tables;
}
