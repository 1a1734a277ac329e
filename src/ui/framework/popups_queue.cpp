#include "popups_queue.h"

#include "popup_shield.h"
#include "screens_controller.h"

namespace client {

/// Keeps toasts in front of new dialogs. Rewards would cover what the player has just opened.
void PopupsQueue::OnStart() {
  _screens->ScreenOpened.Add(this, [this](ScreenBase*) { BringToFront(PopupsQueueType::SocialNotification); });
}

void* PopupsQueue::EnqueuePopup(Scope& scope, const ViewClass& view, const PopupOptions& options,
                                const std::function<void(void* popup)>& initialize) {
  LogInfo("Push popup: {0}", view.name);
  auto* popup = MakeView<PopupBase>(scope, view, _screens->GetScreenLayer(ScreenLayer::Popup));
  if (!popup) {
    return nullptr;
  }
  void* result = view.findTemplate(scope)->findView(*popup);
  popup->GetNode().SetParent(_screens->GetScreenLayer(popup->Layer()));  // the layer is only known from the template
  if (initialize) {
    try {
      initialize(result);
    } catch (...) {
      popup->Destroy();
      throw;
    }
  }
  popup->SetPopupCancellation(options.cancellation);
  popup->SetActive(false);
  bool hasClosedItself = initialize && popup->IsCompleted();  // Initialize may find that there is nothing to show
  if (hasClosedItself) {
    Remove(*popup);
    return result;  // stays valid until the end of the frame
  }
  Queue& queue = _queues[options.queue];
  queue.pending.emplace_back(popup);
  if (!queue.isRunning) {
    Start(ShowPendingPopups(options.queue, options.parent));
  }
  return result;
}

/// Shows the pending popups one after the other. `parent` is only for the first one. The others go into their own
/// layers.
Task<> PopupsQueue::ShowPendingPopups(PopupsQueueType type, WeakRef<Node> parent) {
  Queue& queue = _queues[type];
  queue.isRunning = true;
  while (!queue.pending.empty()) {
    WeakRef<PopupBase> popup = queue.pending.front();
    queue.pending.pop_front();
    if (popup && !popup->IsCompleted()) {
      queue.active = popup;
      try {
        Activate(*popup, type, parent ? *parent : _screens->GetScreenLayer(popup->Layer()));
        co_await popup->Completion();
      } catch (const std::exception&) {
        LogException(std::current_exception());
      }
    }
    if (popup) {
      Remove(*popup);
    }
    queue.active = {};
    while (popup) {  // until its closing animation is over
      co_await NextFrame();
    }
    parent = {};
  }
  queue.isRunning = false;
}

void PopupsQueue::Activate(PopupBase& popup, PopupsQueueType type, Node& parent) {
  popup.GetNode().SetParent(parent);
  if (type == PopupsQueueType::General || type == PopupsQueueType::Rewards) {
    BringNotificationsToFront();
  }
  popup.OnActivate();
  Make<PopupShield>(*popup.GetScope(), popup.GetNode());
}

/// Moves rewards, toasts and flying coins in front of a new popup. A toast behind a popup or dialog could disappear
/// before the player has a chance to respond to it.
void PopupsQueue::BringNotificationsToFront() {
  using enum PopupsQueueType;
  for (PopupsQueueType type : {Rewards, SocialNotification, CurrencyParticles}) {
    BringToFront(type);
  }
}

void PopupsQueue::BringToFront(PopupsQueueType type) {
  if (const WeakRef<PopupBase>& popup = _queues[type].active) {
    Node& node = popup->GetNode();
    node.SetParent(*node.Parent());  // makes it the last child, which is drawn over the others
  }
}

void PopupsQueue::Remove(PopupBase& popup) {
  LogInfo("Remove popup: {0}", popup.ClassName());
  popup.OnRemove();
}

void PopupsQueue::CloseDialogsAndPopups() {
  _screens->CloseDialogs();
  // Popups in the other queues, such as rewards, also matter in the lobby or at the next table.
  for (PopupsQueueType type : {PopupsQueueType::General, PopupsQueueType::KickReason}) {
    const Queue& queue = _queues[type];
    for (const WeakRef<PopupBase>& popup : std::deque(queue.pending)) {
      if (popup && popup->CanClose()) {
        popup->CloseSilent();
      }
    }
    if (const WeakRef<PopupBase>& popup = queue.active; popup && popup->CanClose()) {
      popup->Close();
    }
  }
}

void* PopupsQueue::GetActiveOrEnqueuedPopup(Scope& scope, const ViewClass& view, PopupsQueueType type) {
  const ViewTemplate* viewTemplate = view.findTemplate(scope);
  if (!viewTemplate) {
    return nullptr;
  }
  const Queue& queue = _queues[type];
  void* activePopup = queue.active ? viewTemplate->findView(*queue.active) : nullptr;
  if (activePopup) {
    return activePopup;
  }
  for (const WeakRef<PopupBase>& popup : queue.pending) {
    bool isWaiting = popup && !popup->IsCompleted();
    void* enqueuedPopup = isWaiting ? viewTemplate->findView(*popup) : nullptr;
    if (enqueuedPopup) {
      return enqueuedPopup;
    }
  }
  return nullptr;
}

}  // namespace client
