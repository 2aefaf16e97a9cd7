/** Ends an action without a message to the user, for example because the view of this action has closed. */
export class ActionEnded extends Error {}
