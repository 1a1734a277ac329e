#include "bank_screen.h"

#include "util/text_helper.h"

namespace client {

void BankScreen::SetData(std::int64_t bet, int seatsCount) {
  _bankAmount->SetText(ToShortString(bet * seatsCount, 5));
  _seats->ApplyItems(std::to_string(seatsCount) + " Players");
  _animator->Pull("Play");
  Start(CloseAfterDelay());
}

Task<> BankScreen::CloseAfterDelay() {
  co_await Delay(_screenDuration);
  Close();
}

}  // namespace client
