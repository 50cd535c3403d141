export type SettingsPage =
  | 'guidelines'
  | 'childsafety'
  | 'admin'
  | 'support'
  | 'editProfile'
  /** Over the profile editor. */
  | 'rings'
  | 'security'
  | 'password'
  | 'sessions'
  | 'changeEmail'
  | 'timeManagement';
export type CreateFlow = 'create' | 'newpost' | 'story' | 'newvisual';
