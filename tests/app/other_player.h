#pragma once

#include "app/application.h"
#include "app/core_scope.h"

namespace client {

/// A second client that runs in the same loop as the first, but isn't drawn.
class OtherPlayer {
 public:
  OtherPlayer(Application& app, const std::filesystem::path& data)
      : _folders(device::Folders::CreateIn(data)), _scope(app.GetScope().CreateChild("other player", [&](Scope& scope) {
          RegisterDevice(scope, _folders);
          RegisterCore(scope, app.GetScope().Get<AppRuntimeConfig>(), _folders, app.GetScreen(), {});
        })) {
    _scope.Get<Stage>().Resize({1080, 1920});
    RunApplication(_scope);
  }
  ~OtherPlayer() { _scope.Dispose(); }

  Stage& GetStage() const { return _scope.Get<Stage>(); }

 private:
  device::Folders _folders;
  Scope& _scope;
};

}  // namespace client
