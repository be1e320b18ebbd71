import { ImageParams } from './ImageParams'

/** How a template brings a picture to life. */
export type AnimateVideoParams = Omit<ImageParams, 'prompt'>

export const AnimateVideoParams = {
  fromJson(json: unknown): AnimateVideoParams {
    const { prompt, ...params } = ImageParams.fromJson(json)
    return { ...params, model: params.model ?? '' }
  },

  toJson(params: AnimateVideoParams) {
    return ImageParams.toJson(params)
  },
}
