export interface Platform {
  /** The operating system's version, such as "12.1.4". */
  iOS?: string
  iPhone?: boolean
  Android?: string
}

export function platformIs(): Platform {
  const agent = navigator.userAgent
  const platform: Platform = {}
  if (agent.includes('like Mac OS X')) {
    const version = /CPU (?:iPhone )?OS ([\d._]+) like Mac OS X/.exec(agent)?.[1]
    if (version) platform.iOS = version.replace(/_/g, '.')
    platform.iPhone = agent.includes('iPhone')
  }
  const android = /Android ([\d.]+)[);]/.exec(agent)?.[1]
  if (android) platform.Android = android
  return platform
}

/** True on iPhones only, not on iPads. */
export function isIOS(): boolean {
  return platformIs().iPhone === true
}
