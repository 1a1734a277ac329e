#include "player.h"

namespace table {

void Player::Take(const Face& card) {
  _cards.push_back(card);
  ShowCount();
}

Face Player::Give() {
  Face card = _cards.back();
  _cards.pop_back();
  ShowCount();
  return card;
}

void Player::ShowCount() {
  _count->SetText(std::to_string(_cards.size()));
  _animator->Pull("Bump");
}

Motion Player::Think(float seconds) {
  auto show = [this](float left) { _clock->SetAmount(left); };
  return Play(Count(1, 0, seconds, show, Ease::Linear));
}

Task<> Player::Say(std::string words) {
  _words->SetText(words);
  _animator->Set("Talking", 1);
  co_await Delay(1.6);
  _animator->Set("Talking", 0);
}

}  // namespace table
