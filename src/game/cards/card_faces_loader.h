#pragma once

#include <filesystem>
#include <future>

#include "card_faces.h"
#include "client.h"
#include "engine/core/scope.h"

namespace client {

class AppRuntimeConfig;
class ScreensController;

/// Loads the card faces on a worker thread while the player waits for the first table, so that they use no memory in
/// the lobby and don't delay the table.
class CardFacesLoader : public Service {
 public:
  /// `folder` contains CardConfig.json and CardTexture.json. `picturePath` is the path of the texture atlas.
  CardFacesLoader(std::filesystem::path folder, std::filesystem::path picturePath)
      : _folder(std::move(folder)), _picturePath(std::move(picturePath)) {}

  void OnStart() override;

  /// Returns the pictures of the card faces. Blocks until they are loaded. Throws std::runtime_error if they can't be
  /// read.
  const CardFaces& Faces();

 private:
  void StartLoading();

  Inject<AppRuntimeConfig> _config;
  Inject<ScreensController> _screens;
  std::filesystem::path _folder;
  std::filesystem::path _picturePath;
  std::shared_future<CardFaces> _faces;
};

}  // namespace client
