/*
 * Connects the photo feature to a scope. One function hands the component types to the scope's
 * template registry and the view types to RegisterViews, and the other registers the services as
 * singletons.
 */
#include "register_photos.h"

#include "avatar_service.h"
#include "image_cropper.h"
#include "images_interactor.h"
#include "photo_like_player_tile.h"
#include "photo_view_item.h"
#include "photos_block_component.h"
#include "tap_effect.h"

namespace client {

void RegisterPhotosViews(Scope& scope) {
  scope.Get<Templates>()
      .RegisterComponents<LikeButtonComponent, PhotoLikesDialog, PhotoLikesPreviewComponent, PhotoPointerController,
                          PhotoViewFloatingMenu, PhotosBlockComponent, UploadRing>();
  RegisterViews<ImageCropper, PhotoLikePlayerTile, PhotoTileComponent, PhotoViewItem, PhotoViewScreen, TapEffect>(
      scope);
}

void RegisterPhotosServices(Scope& scope) {
  // Registered under the interface, so that dependents needn't name the concrete class.
  scope.Singleton<ImagesInteractor>().As<IImagesInteractor>();
  scope.Singleton<PhotosService>();
  scope.Singleton<AvatarService>();
}

}  // namespace client
