/*
 * Reads the card faces in the background and keeps them in a shared future, which serves repeated
 * calls of Faces. Whichever screen opens, the handler asks the UI controller whether a waiting
 * screen is open, and begins only if no read was started before.
 */
#include "card_faces_reader.h"

#include "runtime/app_runtime_config.h"
#include "ui/framework/screens_controller.h"
#include "ui/framework/waiting_screen.h"
#include "util/asset.h"

namespace client {

namespace {

CardFaces ReadFaces(const std::filesystem::path& folder, const std::filesystem::path& path) {
  Sprite picture = draw::Picture::Load(path);
  if (!picture) {
    FailAsset(path, "it is no picture");
  }
  return {ReadAssetText(folder / "CardConfig.json"), ReadAssetText(folder / "CardTexture.json"), *picture};
}

}  // namespace

void CardFacesReader::OnStart() {
  if (_config->Environment().Game != Game::Quarn) {
    return;
  }
  _screens->ScreenOpened.Add(this, [this](ScreenBase*) {
    if (!_faces.valid() && _uiController->IsScreenOpen<WaitingScreen>()) {
      Begin();
    }
  });
}

const CardFaces& CardFacesReader::Faces() {
  if (!_faces.valid()) {
    Begin();
  }
  return _faces.get();
}

// std::async copies both paths, so the worker doesn't touch the members of this service.
void CardFacesReader::Begin() { _faces = std::async(std::launch::async, ReadFaces, _folder, _picture); }

}  // namespace client
