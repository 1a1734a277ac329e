#include "custom_message_popup.h"

#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

void CustomMessagePopup::Show(const data::CustomMessagePayload& message, data::MailType) {
  _header->SetText(message.HeaderText);
  _subHeader->SetText(message.SubHeaderText);
  _body->SetText(message.BodyText);
  if (message.ButtonText.empty()) {
    _accept->GetNode().FindDescendant<LocalizedText>()->SetText("ui.modal.button.ok");
  } else {
    _accept->SetText(message.ButtonText);
  }
  ShowRewards(message.Rewards);
}

void CustomMessagePopup::ShowRewards(const std::vector<data::ResourceData>& rewards) {
  auto next = rewards.begin();
  for (Node* row : _rewards->Children()) {
    row->SetActive(next != rewards.end());
    for (int i = 0; i < _rewardsInRow && next != rewards.end(); ++i) {
      Make<ResourceRewardComponent>(*row).ShowShortReward(*next++);
    }
  }
  _rewards->SetActive(!rewards.empty());
}

}  // namespace client
