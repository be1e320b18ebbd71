import './ui/look/look.css'
import { start } from './app/start'

void start()
