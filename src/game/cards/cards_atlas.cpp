#include "cards_atlas.h"

#include "engine/core/loop.h"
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
    if (!_isTaken && !_loading && _uiController->IsScreenOpen<WaitingScreen>()) {
      _loading = OnWorker([path = _path] { return LoadAtlas(path); });
    }
  });
}

Sprite CardsAtlas::Take() {
  _isTaken = true;
  std::optional<Task<Sprite>> loading = std::exchange(_loading, std::nullopt);
  return loading && loading->IsDone() ? loading->Result() : LoadAtlas(_path);
}

}  // namespace client
