import { picture } from '../../pictures/picture'

/** Stands where a small picture could not be had, such as the sign of a web site. */
export const ErrorLay = () => <img src={picture('ic_defult_icon')} alt="" />
