export interface WebPageProps {
  url: string
  /** What a screen reader calls it. */
  title: string
  /** Also when it could not be loaded. */
  onLoadEnd: () => void
}
