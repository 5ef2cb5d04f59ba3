export { Image as PhotoImage } from 'react-native'
