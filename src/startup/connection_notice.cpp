#include "connection_notice.h"

#include "ui/framework/connection_popups.h"

namespace client {

constexpr auto Queue = PopupsQueueType::ConnectionLost;

void ConnectionNotice::Show() {
  if (!_uiController->GetActiveOrEnqueuedPopup<ConnectionLostPopup>(Queue)) {
    _uiController->EnqueuePopup<ConnectionLostPopup>({.queue = Queue});
  }
}

void ConnectionNotice::Close() {
  if (auto* popup = _uiController->GetActiveOrEnqueuedPopup<ConnectionLostPopup>(Queue)) {
    popup->Complete();
  }
}

}  // namespace client
