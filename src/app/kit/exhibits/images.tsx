/*
 * Lays out the image widgets side by side in their different states: loaded, failed, loading and
 * empty. Nearly all of them draw on two URLs, one of a picture that belongs to the app and one of
 * a picture that isn't there, so success and failure can be compared on one screen. Widgets that
 * accept several URLs get the missing one first, which makes them move on to the second before
 * anything appears.
 */
import { S } from '../../../l10n/S'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { BorderAvatar } from '../../../ui/widgets/images/BorderAvatar'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { CommonCachedNetworkImageWidget } from '../../../ui/widgets/images/CommonCachedNetworkImageWidget'
import { FailCheckCacheNetworkImage } from '../../../ui/widgets/images/FailCheckCacheNetworkImage'
import { FailedMediaIcon } from '../../../ui/widgets/images/FailedMediaIcon'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { placeholder } from '../../../ui/widgets/images/placeholder'
import { QrCode } from '../../../ui/widgets/images/QrCode'
import { RotatingLoadingImage } from '../../../ui/widgets/images/RotatingLoadingImage'
import { ShimmerCacheNetworkImage } from '../../../ui/widgets/images/ShimmerCacheNetworkImage'
import { UrlImage } from '../../../ui/widgets/images/UrlImage'
import { EmptyWidget } from '../../../ui/widgets/lists/EmptyWidget'
import { Example } from '../Exhibit'

/**
 * Turns a picture name into an absolute URL. A relative result of svgUrl is resolved against the
 * page, and one that is absolute already stays as it is. The parameter type is taken from svgUrl,
 * so a name that svgUrl doesn't accept fails to compile.
 */
const imageUrl = (name: Parameters<typeof svgUrl>[0]) => new URL(svgUrl(name), location.href).href
const workingUrl = imageUrl('bg_login')
/**
 * Lies on the page's own origin, so a failed load doesn't depend on another host.
 */
const missingUrl = new URL('/api/no-such-picture', location.href).href

export const exhibit = {
  title: 'Network images',
  render: () => (
    <>
      <Example name="QrCode">
        <span style={{ width: 96, padding: 8, background: '#fff' }}>
          <QrCode text={workingUrl} />
        </span>
      </Example>
      <Example name="UrlImage: loaded, missing, and loading">
        <UrlImage url={workingUrl} width={80} height={80} radius={12} />
        <UrlImage url={missingUrl} width={80} height={80} radius={12} errorWidget={<FailedMediaIcon />} />
        <BuildShimmerContainer width={80} height={80} radius={12} />
        <BuildShimmerContainer width={80} height={80} radius={12} tone="grey" />
      </Example>
      <Example name="ShimmerCacheNetworkImage: loaded and failed">
        <ShimmerCacheNetworkImage url={workingUrl} borderRadius={12} />
        <ShimmerCacheNetworkImage url={missingUrl} borderRadius={12} />
      </Example>
      <Example name="CommonCachedNetworkImageWidget: only the second URL works">
        <CommonCachedNetworkImageWidget
          urls={[missingUrl, workingUrl]}
          width={160}
          height={90}
          borderRadius={8}
          errorView={<FailedMediaIcon />}
        />
      </Example>
      <Example name="FailCheckCacheNetworkImage: only the second URL works, and none">
        {[[missingUrl, workingUrl], ['ftp://x']].map((urls) => (
          <div key={urls[0]} style={{ width: 120, height: 80 }}>
            <FailCheckCacheNetworkImage
              urls={urls}
              borderRadius={8}
              errorBuilder={() => <FailedMediaIcon />}
            />
          </div>
        ))}
      </Example>
      <Example name="RotatingLoadingImage, GroupMemberAvatar">
        <RotatingLoadingImage name="icon_load" size={50} />
        <RotatingLoadingImage name="ic_loadding" size={20} duration={2000} />
        <GroupMemberAvatar avatarUrl={workingUrl} width={40} height={40} radius={4} />
        <GroupMemberAvatar avatarUrl="" width={40} height={40} radius={4} />
        <GroupMemberAvatar avatarUrl={missingUrl} width={32} height={32} radius={180} isAssistant />
      </Example>
      <Example name="EmptyWidget">
        <EmptyWidget image="file_empty" imageWidth={130} text={S.current.noMoreFiles} topPadding={20} />
      </Example>
      <Example name="BorderAvatar, placeholder">
        <BorderAvatar borderType="MALE" isBorderShown>
          {placeholder('', 44, 44)}
        </BorderAvatar>
        <BorderAvatar borderType="FEMALE" isBorderShown>
          {placeholder('', 44, 44)}
        </BorderAvatar>
        <BorderAvatar borderType="MALE" isBorderShown={false}>
          {placeholder('', 48, 48, 'ic_group_zovri_avatar')}
        </BorderAvatar>
      </Example>
    </>
  ),
}
