#include "mail_popup.h"

#include <list>

#include "economy/wallet/currency_particles_popup.h"
#include "player_mailbox.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/flying_coins.h"
#include "util/result_keys.h"

namespace client {

AnyMailPopup::AnyMailPopup(std::string_view failure, ScreenLayer layer) : PopupBase(layer), _failure(failure) {
  _accept->Clicked.Add(this, [this] { Start(Accept()); });
}

void AnyMailPopup::SetMail(int id, std::vector<data::ResourceData> rewards) {
  _mailId = id;
  _rewards = std::move(rewards);
}

/// One whose answer is not taken again and again goes, too. It comes back with the next start.
Task<> AnyMailPopup::Accept() {
  constexpr int MostFailures = 3;
  Busy busy({&*_accept});
  std::list<FlyingCoins::Flight> flights;  // as the balance may be told before the answer comes
  for (const data::ResourceData& reward : _rewards) {
    flights.emplace_back(*_flyingCoins, reward);
  }
  OperationResult result = co_await _mailbox->ProcessMailAsync(_mailId);
  if (!result.Success) {
    LogError("{0}: {1}", _failure, result.ToText());
    _uiController->EnqueueResultPopup({.Key = result.Key.empty() ? ResultKeys::UnexpectedError : result.Key});
    if (++_failures == MostFailures) {
      Close();
    }
    co_return;
  }
  Close();
  for (const data::ResourceData& reward : _rewards) {
    _uiController->EnqueuePopup<CurrencyParticlesPopup>(reward, {.queue = PopupsQueueType::CurrencyParticles});
  }
}

}  // namespace client
