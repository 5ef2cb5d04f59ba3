import type { WebPageProps } from './webPageTypes'

export function WebPage({ url, title, onLoadEnd }: WebPageProps) {
  return <iframe src={url} title={title} onLoad={onLoadEnd} style={{ flex: 1, width: '100%', border: 'none' }} />
}
