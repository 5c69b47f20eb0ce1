/**
 * Gives the sample parameters of the page for socket messages.
 */
export const laboratory: Record<string, object> = {
  SocketMessagePage: { type: 5 },
};
