#pragma once

#include <filesystem>
#include <future>

#include "client.h"
#include "engine/core/scope.h"
#include "engine/scene/graphics.h"

namespace client {

class AppRuntimeConfig;
class IUIController;
class ScreensController;

/// The picture from which the faces of the cards are cut. A worker reads it while the player waits for the first table,
/// so that it needs no memory in the lobby, and no time when the table opens.
class CardsAtlas : public Service {
 public:
  explicit CardsAtlas(std::filesystem::path path) : _path(std::move(path)) {}

  void OnStart() override;

  /// Gives the picture away, once it is there. If nobody has waited for a table, it is read now.
  Sprite Take();

 private:
  Inject<AppRuntimeConfig> _config;
  Inject<IUIController> _uiController;
  Inject<ScreensController> _screens;
  std::filesystem::path _path;
  std::future<Sprite> _loading;
  bool _isTaken = false;
};

}  // namespace client
