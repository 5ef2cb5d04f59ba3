export type AuthRoutes = {
  SignIn: undefined
  RegisterWithMarlowen: undefined
  ForgotPassword: undefined
  ForgotPasswordEmailSent: undefined
  NoConnection: undefined
  CreatePin: undefined
  ClaimAccount: undefined
}
