export { Icon, type IconName } from './Icon'
export { Logo, RotatingLogo } from './Logo'
