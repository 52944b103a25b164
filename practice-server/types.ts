export type Verb = 'GET' | 'POST' | 'PUT' | 'DELETE'
/** The two kinds of server: on-premises (`j4`) and cloud (`cld`). */
export type Server = 'j4' | 'cld'
export type Fields = Record<string, unknown>

export interface Line extends Fields {
  id: string
}

export interface Bill extends Fields {
  id: string
  details: Line[]
}
