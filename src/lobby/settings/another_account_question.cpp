/*
 * Queues the popup about the other account and hands it the callback that carries out the change.
 */
#include "another_account_question.h"

#include "found_another_account_popup.h"

namespace client {

void AnotherAccountQuestion::Ask(const data::PlayerPublic& anotherProfile,
                                 std::function<Task<OperationResult>()> change) {
  // Without a popup, the callback is dropped and never called.
  if (auto* popup = _uiController->EnqueuePopup<FoundAnotherAccountPopup>(anotherProfile)) {
    popup->SetChange(std::move(change));
  }
}

}  // namespace client
