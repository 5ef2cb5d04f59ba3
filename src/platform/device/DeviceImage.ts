/** Shows any image of the device, a photo of its library too. */
export { Image as DeviceImage } from 'expo-image'
