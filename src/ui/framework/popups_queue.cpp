#include "popups_queue.h"

#include "popup_shield.h"
#include "screens_controller.h"

namespace client {

void* PopupsQueue::EnqueuePopup(Scope& scope, const ViewClass& view, const PopupOptions& options,
                                const std::function<void(void* popup)>& initialize) {
  LogInfo("Push popup: {0}", view.name);
  auto* popup = MakeView<PopupBase>(scope, view, _screens->GetScreenLayer(ScreenLayer::Popup));
  if (!popup) {
    return nullptr;
  }
  void* result = view.find(scope)->find(*popup);
  popup->GetNode().SetParent(_screens->GetScreenLayer(popup->Layer()));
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
  if (initialize && popup->IsCompleted()) {
    Remove(*popup);
    return result;
  }
  Queue& queue = _queues[options.queue];
  queue.waiting.emplace_back(popup);
  if (!queue.isRunning) {
    Start(Run(options.queue, options.parent));
  }
  return result;
}

Task<> PopupsQueue::Run(PopupsQueueType type, Ref<Node> parent) {
  Queue& queue = _queues[type];
  queue.isRunning = true;
  while (!queue.waiting.empty()) {
    Ref<PopupBase> popup = queue.waiting.front();
    queue.waiting.pop_front();
    if (popup && !popup->IsCompleted()) {
      queue.active = popup;
      try {
        popup->GetNode().SetParent(parent ? *parent : _screens->GetScreenLayer(popup->Layer()));
        if (type == PopupsQueueType::General || type == PopupsQueueType::Rewards) {
          KeepNewsInFront();
        }
        popup->OnActivate();
        Make<PopupShield>(*popup->Home(), popup->GetNode());
        co_await popup->Completion();
      } catch (const std::exception&) {
        LogFailure(std::current_exception());
      }
    }
    if (popup) {
      Remove(*popup);
    }
    queue.active = {};
    while (popup) {
      co_await NextFrame();  // until it is out of the way of the next one
    }
    parent = {};
  }
  queue.isRunning = false;
}

/// A toast would be over before the player could answer it. Of what he has just got, coins that fly are the uppermost.
void PopupsQueue::KeepNewsInFront() {
  using enum PopupsQueueType;
  for (PopupsQueueType type : {Rewards, SocialNotification, CurrencyParticles}) {
    if (const Ref<PopupBase>& news = _queues[type].active) {
      news->GetNode().SetParent(*news->GetNode().Parent());
    }
  }
}

void PopupsQueue::Remove(PopupBase& popup) {
  LogInfo("Remove popup: {0}", popup.ClassName());
  popup.OnRemove();
}

void PopupsQueue::CloseAll() {
  _screens->CloseDialogs();
  for (PopupsQueueType type : {PopupsQueueType::General, PopupsQueueType::KickReason}) {
    const Queue& queue = _queues[type];
    for (const Ref<PopupBase>& popup : std::deque(queue.waiting)) {
      if (popup && popup->CanClose()) {
        popup->CloseSilent();
      }
    }
    if (const Ref<PopupBase>& popup = queue.active; popup && popup->CanClose()) {
      popup->Close();
    }
  }
}

void* PopupsQueue::GetActiveOrEnqueuedPopup(Scope& scope, const ViewClass& view, PopupsQueueType type) {
  const ViewTemplate* source = view.find(scope);
  const Queue& queue = _queues[type];
  void* found = source && queue.active ? source->find(*queue.active) : nullptr;
  for (const Ref<PopupBase>& popup : queue.waiting) {
    if (source && !found && popup && !popup->IsCompleted()) {
      found = source->find(*popup);
    }
  }
  return found;
}

}  // namespace client
