/*
 * Reads the atlas ahead of time on a worker and hands it over through a one-time future, so the
 * service keeps no reference to it after Take.
 */
#include "cards_atlas.h"

#include "runtime/app_runtime_config.h"
#include "ui/framework/screens_controller.h"
#include "ui/framework/waiting_screen.h"
#include "util/asset.h"

namespace client {

namespace {

Sprite LoadAtlas(const std::filesystem::path& path) {
  Sprite atlas = draw::Picture::Load(path);
  if (!atlas) {
    FailAsset(path, "it is no picture");
  }
  return atlas;
}

}  // namespace

void CardsAtlas::OnStart() {
  if (_config->Environment().Game != Game::Quarn) {
    return;
  }
  _screens->ScreenOpened.Add(this, [this](ScreenBase*) {
    if (!_isTaken && !_loading.valid() && _uiController->IsScreenOpen<WaitingScreen>()) {
      _loading = std::async(std::launch::async, [path = _path] { return LoadAtlas(path); });
    }
  });
}

Sprite CardsAtlas::Take() {
  // Stops later waiting screens from reading the atlas again. As `get` empties the future, another
  // Take reads the file on the calling thread.
  _isTaken = true;
  return _loading.valid() ? _loading.get() : LoadAtlas(_path);
}

}  // namespace client
