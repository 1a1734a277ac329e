#pragma once

#include <filesystem>
#include <future>

#include "card_faces.h"
#include "client.h"
#include "engine/core/scope.h"

namespace client {

class AppRuntimeConfig;
class IUIController;
class ScreensController;

/// Reads the faces of the cards. A worker does it while the player waits for the first table, so that they need no
/// memory in the lobby, and no time when the table opens.
class CardFacesReader : public Service {
 public:
  /// The documents lie in `folder`.
  CardFacesReader(std::filesystem::path folder, std::filesystem::path picture)
      : _folder(std::move(folder)), _picture(std::move(picture)) {}

  void OnStart() override;

  /// Waits until they are there. Throws std::runtime_error if they can't be read.
  const CardFaces& Faces();

 private:
  void Begin();

  Inject<AppRuntimeConfig> _config;
  Inject<IUIController> _uiController;
  Inject<ScreensController> _screens;
  std::filesystem::path _folder;
  std::filesystem::path _picture;
  std::shared_future<CardFaces> _faces;
};

}  // namespace client
