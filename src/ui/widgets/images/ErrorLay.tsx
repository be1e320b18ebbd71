import { svgUrl } from '../../pictures/svgUrl'

/** Placeholder for a small image that failed to load, such as a favicon. */
export const ErrorLay = () => <img src={svgUrl('ic_defult_icon')} alt="" />
