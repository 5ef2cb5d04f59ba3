/** One part of a form: a text, or the bytes of a file under the name that the server is told. */
export type FormPart =
  | { readonly name: string; readonly value: string }
  | { readonly name: string; readonly filePath: string; readonly fileName: string }

export interface HttpRequest {
  readonly method: 'GET' | 'POST'
  readonly url: string
  /** A form's type is not among them: it is set here, for only here its boundary is known. */
  readonly headers?: Readonly<Record<string, string>>
  /** A text is sent as it is, a list as a multipart form whose parts keep their order. */
  readonly body?: string | readonly FormPart[]
  /**
   * Where the body of the reply goes, straight from the network. Without it the body is held in memory, as is that of a
   * refusal: a full storage must not hide one. After a failure there is no such file.
   */
  readonly toFile?: string
  /**
   * Called at most ten times in each direction with the part that is done, from 0 to 1. What goes up counts once, when
   * it is all there: the platforms tell no more.
   */
  readonly onProgress?: (kind: 'upload' | 'download', fraction: number) => void
}

export interface HttpResponse {
  readonly status: number
  /** True for the statuses 200 to 299. */
  readonly ok: boolean
  /** The body, also of one that went to a file. */
  text(): Promise<string>
}

/**
 * Resolves whatever the status. Without a whole reply it fails with "Network request failed", or with "The request timed
 * out" when nothing came for 3 minutes. The first byte may take 15 when a file goes up, or the reply into one.
 */
export type SendRequest = (request: HttpRequest) => Promise<HttpResponse>
