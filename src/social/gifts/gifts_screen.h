#pragma once

#include "engine/ui/list.h"
#include "gifted_gift_component.h"
#include "ui/framework/dialog_base.h"

namespace client {

class GiftsService;

/// Shows all gifts that a player has received.
class GiftsScreen : public DialogBase {
 public:
  void Initialize(std::int64_t playerId);

 private:
  Task<> LoadGifts();
  void OnGiftShown(std::size_t index);
  Task<> LoadMoreUntilSuccess();
  void ShowGifts();

  Inject<GiftsService> _giftsService;
  Child<List> _list{"gifts"};
  Child<Node> _loader{"loader"};
  Child<Node> _noResults{"noResults"};
  std::vector<data::GiftedGiftFromPlayer> _gifts;
  std::int64_t _playerId = 0;
  std::size_t _giftCountAtLastLoad = 0;  // prevents loading the same page twice
};

}  // namespace client
