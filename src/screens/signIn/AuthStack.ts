import { createStack, withoutSwipeBack } from '../../kit/createStack'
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
  ForgotPasswordEmailSent: withoutSwipeBack(ForgotPasswordEmailSentScreen),
  NoConnection: NoConnectionScreen,
  CreatePin: CreatePinScreen,
  ClaimAccount: ClaimAccountScreen,
})
