/*
 * Shows an emoji as a still picture, and as a looping animation while its card is selected.
 */
#include "smile_shop_item.h"

namespace client {

void SmileShopItem::Show(const std::shared_ptr<SmileCollectionItem>& smile) {
  _id = smile->Id;  // first, because SetItem() may call OnSelected()
  SetItem(smile);
  _frame->Title->SetText(smile->NameKey);
  _smile->SetSmile(_id);
}

void SmileShopItem::OnSelected(bool isSelected) {
  if (isSelected) {
    Start(ShowAnimation());
  } else {
    _animation->Clear();
    _smile->SetSmile(_id);
  }
}

Task<> SmileShopItem::ShowAnimation() {
  if (co_await _animation->SetAnimation(_id)) {
    _animation->AnimationPlayer().SetLoop(true);
    _animation->AnimationPlayer().PlayAnimation();
    // The picture goes only after SetAnimation() has succeeded, so otherwise the card still shows
    // the emoji.
    _smile->SetSmile("");
  }
}

}  // namespace client
