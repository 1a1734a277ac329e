#pragma once

#include <deque>

#include "popup_base.h"

namespace client {

class ScreensController;

/// Shows popups: those of one queue one after the other, those of several side by side.
class PopupsQueue : public Service {
 public:
  // See IUIController, which calls these. `scope` is the one whose services a new popup gets.
  void* EnqueuePopup(Scope& scope, const ViewClass& view, const PopupOptions& options,
                     const std::function<void(void* popup)>& initialize);
  void* GetActiveOrEnqueuedPopup(Scope& scope, const ViewClass& view, PopupsQueueType type);

  /// Closes what lies over the lobby or a table, or waits for that, if the player could close it, too.
  void CloseAll();

 private:
  struct Queue {
    std::deque<Ref<PopupBase>> waiting;
    Ref<PopupBase> active;
    bool isRunning = false;
  };

  /// Shows what waits, one after the other. The first one may go to another parent than its layer.
  Task<> Run(PopupsQueueType type, Ref<Node> parent);
  void KeepNewsInFront();
  static void Remove(PopupBase& popup);

  Inject<ScreensController> _screens;
  std::map<PopupsQueueType, Queue> _queues;
};

}  // namespace client
