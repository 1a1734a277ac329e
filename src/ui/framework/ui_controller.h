#pragma once

#include "client.h"
#include "runtime/iui_controller.h"
#include "util/rate_limiter.h"

namespace client {

class PopupsQueue;
class SafeArea;
class ScreensController;

/// Opens screens and popups. They use the services of the scope that this controller belongs to.
class UIController : public Service, public IUIController {
 public:
  SafeArea& SharedSafeArea() const;

  void RemoveFromStack(ScreenBase& screen) override;
  void CreateGameTable() override;
  void DeleteGameTable() override;
  bool HasRecentInput() const override;
  void EnqueueResultPopup(const OperationResult& result) override;
  void OpenUrl(const std::string& url) override;

 protected:
  void* PushScreen(const ViewClass& view, const ScreenOptions& options) override;
  void* ShowExclusive(const ViewClass& view) override;
  bool PopScreen(const ViewClass& view) override;
  void* GetScreen(const ViewClass& view) override;
  void* EnqueuePopup(const ViewClass& view, const PopupOptions& options, const Initializer& initialize) override;
  void* GetActiveOrEnqueuedPopup(const ViewClass& view, PopupsQueueType queue) override;

 private:
  Task<> OpenOrCopyUrl(std::string url);

  Scope& _scope = Scope::Current();
  Inject<ScreensController> _screens;
  Inject<PopupsQueue> _popups;
  RateLimiter _linkLimiter{1};  // ignores the second click of a double click
};

}  // namespace client
