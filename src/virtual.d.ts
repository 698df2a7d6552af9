declare module "icon:*" {
  const drawing: import("lit-html").SVGTemplateResult;
  export default drawing;
}

/** Each translated language's texts, loaded on their own, in the form that `searchedTable` reads. English needs none. */
declare module "virtual:languages" {
  const tables: Partial<Record<string, () => Promise<{ default: string }>>>;
  export default tables;
}
