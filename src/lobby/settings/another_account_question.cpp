#include "another_account_question.h"

#include "found_another_account_popup.h"

namespace client {

Task<bool> AnotherAccountQuestion::Ask(data::PlayerPublic anotherProfile) {
  auto* popup = _uiController->EnqueuePopup<FoundAnotherAccountPopup>(anotherProfile);
  if (!popup) {
    co_return false;
  }
  auto memory = popup->Home();
  co_await popup->Completion();
  co_return popup->IsAccepted();
}

}  // namespace client
