export type SettingsPage =
  | 'guidelines'
  | 'childsafety'
  | 'admin'
  | 'support'
  | 'editProfile'
  | 'password'
  | 'sessions'
  | 'changeEmail'
  | 'timeManagement';
export type CreateFlow = 'create' | 'newpost' | 'story' | 'newvisual';
