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
/** It names all controls, whoever uses them. */
const controlsIndex = /\/vant\/es\/index\.mjs/
/** What each control uses. */
const controlsBase = /\/vant\/es\/(composables|utils)\//

/** Whether some files need a module at once. What they load later doesn't count. */
function isNeededBy(users: RegExp, id: string, graph: Graph, seen = new Set<string>()): boolean {
  if (seen.has(id)) return false
  seen.add(id)
  const importers = (graph.getModuleInfo(id)?.importers ?? []).filter((file) => !controlsIndex.test(file))
  return users.test(id) || importers.some((importer) => isNeededBy(users, importer, graph, seen))
}

const entry = /src\/main\.ts/
/** What is there before the first bills are looked at. */
const home = /src\/home\/|\/screenTags\.ts|\/PopupHost\.vue/

/**
 * What several families of bills share comes as one file: over a slow network, dozens of small ones take seconds. The
 * first screens don't wait for it.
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

/** The pages that browser tests and benchmarks use: the app and the components. */
const testPages: BuildEnvironmentOptions = {
  outDir: 'dist-test',
  rolldownOptions: {
    input: ['index.html', 'src/gallery/index.html'],
    checks: { pluginTimings: false },
    output,
  },
}

export default defineConfig(({ mode }) => ({
  // Relative addresses: the shell opens the built pages from its own folder.
  base: './',
  plugins: [vue(), practiceServer(), oldEngineFallbacks(), checkOldEngines()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // The pages may be open under another name of this machine than the one typed at sign-in.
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
    // The controls kit brings its style sheets as imports, which plain Node cannot read. The other looks once, as it
    // is loaded, how it can send.
    server: { deps: { inline: ['vant', 'axios'] } },
  },
}))
