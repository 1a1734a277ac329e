/*
 * Shows the bet times the number of seats, so 500 at 4 seats gives 2000, and closes itself after
 * _screenDuration.
 */
#include "bank_screen.h"

#include "util/text_helper.h"

namespace client {

void BankScreen::SetData(std::int64_t bet, int seatCount) {
  constexpr std::size_t MaxLength = 5;
  _bankAmount->SetText(ToShortString(bet * seatCount, MaxLength));
  _seats->ApplyItems(std::to_string(seatCount) + " Players");
  _animator->Fire("Play");
  Start(CloseAfterDelay());
}

Task<> BankScreen::CloseAfterDelay() {
  co_await Delay(_screenDuration);
  Close();
}

}  // namespace client
