import { WebView } from 'react-native-webview'
import type { WebPageProps } from './webPageTypes'

export function WebPage({ url, onLoadEnd }: WebPageProps) {
  return <WebView source={{ uri: url }} domStorageEnabled onLoadEnd={onLoadEnd} />
}
