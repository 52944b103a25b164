import '@/ui/kit/theme.css'
import { installPlugins } from '@/app/start'

installPlugins()
