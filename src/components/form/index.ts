/** What forms are built from, as those for signing in. */
export { GhostButton, LinkButton, PrimaryButton } from './buttons';
export { CodeField, Field, FieldAction, PasswordField, type FieldProps } from './fields';
export { AuthNav, AuthScreen, Progress, Spacer } from './page';
export { Rise } from './Rise';
export { ErrorText, Foot, FootText, Heading, Note, Sub } from './texts';
