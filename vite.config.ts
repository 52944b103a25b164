import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defaultAllowedOrigins, type BuildEnvironmentOptions, type Rolldown } from 'vite'
import { defineConfig } from 'vitest/config'
import { checkOldEngines } from './scripts/old-engines/check.ts'
import { oldEngineFallbacks } from './scripts/old-engines/fallbacks.ts'
import { buildTarget } from './scripts/old-engines/range.ts'
import { oldEngineStyles } from './scripts/old-engines/styles.ts'
import { timeZone } from './practice-server/clock.ts'
import { practiceServer } from './practice-server/plugin.ts'

type Graph = Pick<Rolldown.PluginContext, 'getModuleInfo'>

const controls = /\/vant\/es\//
/** This module imports all controls, so it doesn't tell which ones a screen needs. */
const controlsIndex = /\/vant\/es\/index\.mjs/
/** Code that every control uses. */
const controlsBase = /\/vant\/es\/(composables|utils)\//

/** Whether a module is loaded together with certain files; imports that they load later don't count. */
function isNeededBy(users: RegExp, id: string, graph: Graph, seen = new Set<string>()): boolean {
  if (seen.has(id)) return false
  seen.add(id)
  const importers = (graph.getModuleInfo(id)?.importers ?? []).filter((file) => !controlsIndex.test(file))
  return users.test(id) || importers.some((importer) => isNeededBy(users, importer, graph, seen))
}

const entry = /src\/main\.ts/
/** Modules that load before the user opens a list of bills. */
const home = /src\/home\/|\/screenTags\.ts|\/PopupHost\.vue/

/**
 * Bundles the code that several bill families share into one file, which the first screens don't wait for.
 * Dozens of small files would take seconds over a slow network.
 */
const output: Rolldown.OutputOptions = {
  codeSplitting: {
    minShareCount: 3,
    groups: [
      { name: (id, graph) => (controlsBase.test(id) || isNeededBy(entry, id, graph) ? 'start' : null) },
      {
        name: (id, graph) =>
          controls.test(id) || isNeededBy(entry, id, graph) || isNeededBy(home, id, graph) ? null : 'bills',
        includeDependenciesRecursively: false,
      },
    ],
  },
}

/** The pages for browser tests and benchmarks: the app and the component gallery. */
const testPages: BuildEnvironmentOptions = {
  outDir: 'dist-test',
  rolldownOptions: {
    input: ['index.html', 'src/gallery/index.html'],
    checks: { pluginTimings: false },
    output,
  },
}

export default defineConfig(({ mode }) => ({
  // Relative, because the shell opens the built pages from its own folder.
  base: './',
  plugins: [
    vue({ features: { optionsAPI: false } }),
    practiceServer(),
    oldEngineFallbacks(),
    checkOldEngines(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // The address typed at sign-in may name this machine differently from the page's own address.
  server: { host: true, cors: { origin: defaultAllowedOrigins, credentials: true } },
  css: { postcss: { plugins: [oldEngineStyles()] } },
  build: {
    target: buildTarget,
    rolldownOptions: { checks: { pluginTimings: false }, output },
    ...(['e2e', 'bench'].includes(mode) && testPages),
  },
  test: {
    environment: 'happy-dom',
    isolate: false,
    setupFiles: 'vitest.setup.ts',
    include: ['src/**/*.test.ts', '{practice-server,scripts}/**/*.test.ts'],
    env: { TZ: timeZone },
    restoreMocks: true,
    // Vant imports style sheets, which plain Node can't load. Axios detects how to send requests when it is
    // loaded, so it must load within the test environment.
    server: { deps: { inline: ['vant', 'axios'] } },
  },
}))
