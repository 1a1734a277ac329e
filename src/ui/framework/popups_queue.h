#pragma once

#include <deque>

#include "popup_base.h"

namespace client {

class ScreensController;

/// Shows popups. Those in the same queue appear one after the other, and those in different queues at the same time.
class PopupsQueue : public Service {
 public:
  void OnStart() override;

  // Called by IUIController. A new popup uses the services in `scope`.
  void* EnqueuePopup(Scope& scope, const ViewClass& view, const PopupOptions& options,
                     const std::function<void(void* popup)>& initialize);
  void* GetActiveOrEnqueuedPopup(Scope& scope, const ViewClass& view, PopupsQueueType type);

  /// Closes all dialogs and popups in front of the lobby or a table, including popups that are still queued. Those that
  /// the player cannot close stay open.
  void CloseDialogsAndPopups();

 private:
  struct Queue {
    std::deque<WeakRef<PopupBase>> pending;
    WeakRef<PopupBase> active;
    bool isRunning = false;
  };

  Task<> ShowPendingPopups(PopupsQueueType type, WeakRef<Node> parent);
  void Activate(PopupBase& popup, PopupsQueueType type, Node& parent);
  void BringNotificationsToFront();
  void BringToFront(PopupsQueueType type);
  static void Remove(PopupBase& popup);

  Inject<ScreensController> _screens;
  std::map<PopupsQueueType, Queue> _queues;
};

}  // namespace client
