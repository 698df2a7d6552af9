import { baseUrl, type TransactionMember, transactionPath } from "./actions";

export const pathOf = (member: TransactionMember): string => member.action.replace(baseUrl, "");

/** The actions that a request carries out: one, or a transaction's. */
export const pathsOf = (action: string, request: unknown): string[] =>
  action === transactionPath ? (request as TransactionMember[]).map(pathOf) : [action];

/** Whether a request changes nothing on the router, so that concurrent callers can share it. */
export const isRead = (action: string, request: unknown): boolean =>
  pathsOf(action, request).every((path) => /\/(Get|BTGet|Is)[A-Z]\w*$/.test(path));

/** Whether a request counts as a password attempt, or changes the password that authorizes it. */
export const holdsPassword = (action: string, request: unknown): boolean =>
  pathsOf(action, request).some((path) =>
    /\/(CheckAdminPassword|VerifyRouterResetCode|SetAdminPassword)$/.test(path),
  );

/** Whether a request is idempotent, and so safe to retry. A `BTRequest` starts what the parent's radio then does once. */
export const isRepeatable = (action: string, request: unknown): boolean =>
  pathsOf(action, request).every((path) => /\/(Get|BTGet|BTRequest|Is|Set)[A-Z]\w*$/.test(path)) &&
  !holdsPassword(action, request);
