import { closedByButtons, createStack } from '../../kit/createStack'
import type { AuthRoutes } from '../../routes/signIn'
import { ClaimAccountScreen } from './ClaimAccountScreen'
import { CreatePinScreen } from './CreatePinScreen'
import { ForgotPasswordEmailSentScreen } from './ForgotPasswordEmailSentScreen'
import { ForgotPasswordScreen } from './ForgotPasswordScreen'
import { NoConnectionScreen } from './NoConnectionScreen'
import { RegisterWithMarlowenScreen } from './RegisterWithMarlowenScreen'
import { SignInScreen } from './SignInScreen'

export const AuthStack = createStack<AuthRoutes>('SignIn', {
  SignIn: SignInScreen,
  RegisterWithMarlowen: RegisterWithMarlowenScreen,
  ForgotPassword: ForgotPasswordScreen,
  ForgotPasswordEmailSent: closedByButtons(ForgotPasswordEmailSentScreen),
  NoConnection: NoConnectionScreen,
  CreatePin: CreatePinScreen,
  ClaimAccount: ClaimAccountScreen,
})
