#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "net/rest/connection_notice.h"

namespace client {

class IUIController;

/// Shows a popup while the server can't be reached.
class ConnectionNotice : public Service, public IConnectionNotice {
 public:
  void Show() override;
  void Close() override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
