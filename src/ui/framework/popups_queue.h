#pragma once

#include <deque>

#include "popup_base.h"

namespace client {

class ScreensController;

/// Shows popups: those in the same queue one after the other, those in different queues at the same time.
class PopupsQueue : public Service {
 public:
  // IUIController calls these. A new popup gets the services of `scope`.
  void* EnqueuePopup(Scope& scope, const ViewClass& view, const PopupOptions& options,
                     const std::function<void(void* popup)>& initialize);
  void* GetActiveOrEnqueuedPopup(Scope& scope, const ViewClass& view, PopupsQueueType type);

  /// Closes all dialogs and popups over the lobby or a table, including those still in the queue, but not those that
  /// the player cannot close.
  void CloseAll();

 private:
  struct Queue {
    std::deque<WeakRef<PopupBase>> pending;
    WeakRef<PopupBase> active;
    bool isRunning = false;
  };

  /// Shows the pending popups one after the other. Only the first one is put into `parent`, the others into their
  /// layers.
  Task<> ShowPendingPopups(PopupsQueueType type, WeakRef<Node> parent);
  void Activate(PopupBase& popup, PopupsQueueType type, Node& parent);
  void BringNotificationsToFront();
  static void Remove(PopupBase& popup);

  Inject<ScreensController> _screens;
  std::map<PopupsQueueType, Queue> _queues;
};

}  // namespace client
