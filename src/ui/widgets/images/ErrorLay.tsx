import { svgUrl } from '../../pictures/svgUrl'

/** Stands where a small picture could not be had, such as the sign of a web site. */
export const ErrorLay = () => <img src={svgUrl('ic_defult_icon')} alt="" />
