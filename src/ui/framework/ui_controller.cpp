#include "ui_controller.h"

#include "action_result_popup.h"
#include "engine/device/system.h"
#include "engine/scene/stage.h"
#include "popups_queue.h"
#include "screens_controller.h"

namespace client {

SafeArea& UIController::SharedSafeArea() const { return _screens->SharedSafeArea(); }

void UIController::RemoveFromStack(ScreenBase& screen) { _screens->RemoveFromStack(screen); }

/// Doesn't activate the table, because it is only the background of the game screen, which opens next.
void UIController::CreateGameTable() { IUIController::PushScreen<GameTable>({.activate = false}); }

void UIController::DeleteGameTable() { IUIController::PopScreen<GameTable>(); }

bool UIController::HasRecentInput() const {
  constexpr double RecentInputSeconds = 0.3;  // requests that follow a tap this soon are probably its effect
  return _scope.Get<Stage>().GetPointerInput().SecondsSinceLastRelease() < RecentInputSeconds;
}

/// Shows the result in a toast, unless the current toast already shows the same one. While there is no toast, also
/// ignores results without a key.
void UIController::EnqueueResultPopup(const OperationResult& result) {
  constexpr auto Queue = PopupsQueueType::ActionResults;
  auto* toast = IUIController::GetActiveOrEnqueuedPopup<ActionResultPopup>(Queue);
  std::string shownKey = toast ? toast->ErrorKey() : "";
  if (result.Key != shownKey) {
    IUIController::EnqueuePopup<ActionResultPopup>(result, {.queue = Queue});
  }
}

void UIController::OpenUrl(const std::string& url) {
  if (_linkLimiter.TryCapturePerformAction()) {
    Start(OpenOrCopyUrl(url));
  }
}

Task<> UIController::OpenOrCopyUrl(std::string url) {
  if (!co_await device::OpenUrl(url)) {
    device::SetClipboard(url);
    EnqueueResultPopup({.Key = "page_copied"});
  }
}

void* UIController::PushScreen(const ViewClass& view, const ScreenOptions& options) {
  return _screens->PushScreen(_scope, view, options);
}

void* UIController::ShowExclusive(const ViewClass& view) { return _screens->ShowExclusive(_scope, view); }

bool UIController::PopScreen(const ViewClass& view) { return _screens->PopScreen(_scope, view); }

void* UIController::GetScreen(const ViewClass& view) { return _screens->GetScreen(_scope, view); }

void* UIController::EnqueuePopup(const ViewClass& view, const PopupOptions& options, const Initializer& initialize) {
  return _popups->EnqueuePopup(_scope, view, options, initialize);
}

void* UIController::GetActiveOrEnqueuedPopup(const ViewClass& view, PopupsQueueType queue) {
  return _popups->GetActiveOrEnqueuedPopup(_scope, view, queue);
}

}  // namespace client
