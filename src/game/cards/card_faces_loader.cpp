/*
 * Starts one background load of the card faces, either when a waiting screen opens or when Faces
 * is called, whichever happens first. Both paths check whether `_faces` is valid, which it is as
 * soon as loading starts, so a second load never begins.
 */
#include "card_faces_loader.h"

#include "runtime/app_runtime_config.h"
#include "ui/framework/screens_controller.h"
#include "ui/framework/waiting_screen.h"
#include "util/asset.h"

namespace client {

namespace {

CardFaces ReadFaces(const std::filesystem::path& folder, const std::filesystem::path& picturePath) {
  Sprite picture = draw::Picture::Load(picturePath);
  if (!picture) {
    ThrowAssetError(picturePath, "not a picture");
  }
  return {ReadAssetText(folder / "CardConfig.json"), ReadAssetText(folder / "CardTexture.json"), *picture};
}

}  // namespace

void CardFacesLoader::OnStart() {
  if (_config->Environment().Game != Game::Quarn) {  // this service is registered in both games
    return;
  }
  _screens->ScreenOpened.Add(this, [this](ScreenBase* screen) {
    if (!_faces.valid() && dynamic_cast<WaitingScreen*>(screen)) {
      StartLoading();
    }
  });
}

const CardFaces& CardFacesLoader::Faces() {
  if (!_faces.valid()) {
    StartLoading();
  }
  // Rethrows an exception from the worker, on later calls too, because the shared future keeps its
  // result.
  return _faces.get();
}

void CardFacesLoader::StartLoading() { _faces = std::async(std::launch::async, ReadFaces, _folder, _picturePath); }

}  // namespace client
