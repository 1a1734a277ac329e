/*
 * Fills the popup with the message's texts, and deals its rewards out over the rows that already
 * exist under _rewards.
 */
#include "custom_message_popup.h"

#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

void CustomMessagePopup::Show(const data::CustomMessagePayload& message, data::MailType) {
  _header->SetText(message.HeaderText);
  _subHeader->SetText(message.SubHeaderText);
  _body->SetText(message.BodyText);
  auto& buttonText = *_accept->GetNode().FindInTree<LocalizedText>();
  // The fallback is a localization key, while the message brings finished text, hence the two
  // different setters.
  if (message.ButtonText.empty()) {
    buttonText.SetText("ui.modal.button.ok");
  } else {
    buttonText.SetTextRaw(message.ButtonText);
  }
  ShowRewards(message.Rewards);
}

void CustomMessagePopup::ShowRewards(const std::vector<data::ResourceData>& rewards) {
  auto rewardsPerRow = static_cast<std::size_t>(_rewardsInRow);
  std::span<const data::ResourceData> remaining = rewards;
  for (Node* row : _rewards->Children()) {
    // With 3 per row, 5 rewards are split into 3, 2 and then 0, and a row with 0 is hidden. The
    // minimum is needed because first() must not exceed the span.
    auto rowRewards = remaining.first(std::min(remaining.size(), rewardsPerRow));
    row->SetActive(!rowRewards.empty());
    for (const data::ResourceData& reward : rowRewards) {
      Make<ResourceRewardComponent>(*row).ShowShortReward(reward);
    }
    remaining = remaining.subspan(rowRewards.size());
  }
  _rewards->SetActive(!rewards.empty());
}

}  // namespace client
