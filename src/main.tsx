import './platform/fillGaps'
import './ui/look/look.css'
import './ui/look/roboto.css'
import { start } from './app/start'

void start()
