#include "mail_popup.h"

#include <list>

#include "economy/wallet/currency_particles_popup.h"
#include "player_mailbox.h"
#include "ui/widgets/busy_guard.h"
#include "ui/widgets/flying_coins.h"
#include "util/result_keys.h"

namespace client {

MailPopupBase::MailPopupBase(std::string_view failureMessage, ScreenLayer layer)
    : PopupBase(layer), _failureMessage(failureMessage) {
  _accept->Clicked.Add(this, [this] { Start(Accept()); });
}

void MailPopupBase::SetMail(int id, std::vector<data::ResourceData> rewards) {
  _mailId = id;
  _rewards = std::move(rewards);
}

Task<> MailPopupBase::Accept() {
  BusyGuard busy({&*_accept});
  std::list<FlyingCoins::Flight> rewardsHiddenFromBalance;  // until each CurrencyParticlesPopup does this
  for (const data::ResourceData& reward : _rewards) {
    rewardsHiddenFromBalance.emplace_back(*_flyingCoins, reward);
  }
  OperationResult result = co_await _mailbox->ProcessMailAsync(_mailId);
  if (!result.Success) {
    OnFailure(result);
    co_return;
  }
  Close();
  for (const data::ResourceData& reward : _rewards) {
    _uiController->EnqueuePopup<CurrencyParticlesPopup>(reward, {.queue = PopupsQueueType::CurrencyParticles});
  }
}

/// Logs the error. After several failures, closes the popup, so that the player is not stuck. The mail is shown again
/// after a restart.
void MailPopupBase::OnFailure(const OperationResult& result) {
  constexpr int MaxFailures = 3;
  LogError("{0}: {1}", _failureMessage, result.ToText());
  _uiController->EnqueueResultPopup({.Key = result.Key.empty() ? ResultKeys::UnexpectedError : result.Key});
  ++_failureCount;
  if (_failureCount == MaxFailures) {
    Close();
  }
}

}  // namespace client
