#pragma once

#include "app/application.h"
#include "app/core_scope.h"

namespace client {

/// Somebody else who plays on the same machine, in the loop of the application. Nobody looks at his screen.
class OtherPlayer {
 public:
  OtherPlayer(Application& app, const std::filesystem::path& data)
      : _folders(device::Folders::In(data)), _scope(app.GetScope().Child("other player", [&](Scope& scope) {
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
