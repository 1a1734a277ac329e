/*
 * Fills three mail popups with the data of their messages, and decides how mail about bans is
 * shown. Each Show() only sets up widgets, and MailPopupBase does the accepting.
 * PlayerBanMailHandler sends warnings to their popup, but processes other bans at once.
 */
#include "mail_popups.h"

#include "player_mailbox.h"
#include "runtime/iapplication_services.h"
#include "runtime/time_service.h"
#include "ui/widgets/currency_widgets.h"
#include "util/text_helper.h"

namespace client {

void WarningPopup::Show(const data::PlayerBanResponse& warning, data::MailType) {
  std::string reasons;
  int number = 0;
  // Numbers the reasons from 1, each on its own line: a key of "a;b" gives entry 1 for "a" and
  // entry 2 for "b".
  for (auto reason : std::views::split(std::string_view(warning.ReasonKey), ';')) {
    reasons += std::to_string(++number) + ". " + Literal({reason.begin(), reason.end()}) + "<br>";
  }
  _reason->SetText(reasons);
}

void CustomMessagePopup::Show(const data::CustomMessagePayload& message, data::MailType) {
  _header->SetText(message.HeaderText);
  _subHeader->SetText(message.SubHeaderText);
  _body->SetText(message.BodyText);
  _accept->SetText(message.ButtonText);
  ShowRewards(message.Rewards);
}

void CustomMessagePopup::ShowRewards(const std::vector<data::ResourceData>& rewards) {
  constexpr std::size_t MaxLength = 4;
  auto next = rewards.begin();
  for (Node* row : _rewards->Children()) {
    // The iterator carries on from row to row. With 3 per row, 4 rewards fill the first row and
    // put one in the second, and later rows are hidden.
    row->SetActive(next != rewards.end());
    for (int i = 0; i < _rewardsInRow && next != rewards.end(); ++i) {
      Make<ResourceRewardComponent>(*row).ShowShortReward(*next++, MaxLength, false);
    }
  }
  _rewards->SetActive(!rewards.empty());
}

void LeaveGamePunishmentPopup::Show(const data::GameLeavePunishmentMailPayload& loss, data::MailType) {
  constexpr int ShowCloseButtonSecondsDelay = 5;
  _rewardLost->SetActive(!loss.LostResources.empty());
  if (!loss.LostResources.empty()) {
    const data::ResourceData& lost = loss.LostResources.front();
    _rewardLost->SetText("- " + ToCurrencyString(lost.Amount, lost.Currency, " "));
  }
  _accept->SetActive(false);
  _closeButtonTimer->RunForSeconds(ShowCloseButtonSecondsDelay, [this] {
    _closeButtonTimer->SetActive(false);
    _accept->SetActive(true);
  });
}

Task<bool> PlayerBanMailHandler::Handle(data::Mail mail, CancellationToken token) {
  json::Result<data::PlayerBanResponse> ban = mail.GetPayload<data::PlayerBanResponse>();
  if (!ban) {
    throw std::runtime_error(ban.error);
  }
  // A warning is not processed here, but when the player accepts the popup.
  if (ban->BanType == data::BanType::Warning) {
    co_return co_await MailPopupHandler::Handle(mail, token);
  }
  // Must finish before ShowBanScreen(), which ends the gameplay scope.
  co_await _mailbox->ProcessMailAsync(mail.Id);
  // A ban without an end date never counts as over.
  bool isOver = ban->EndDate && *ban->EndDate < json::Date(std::chrono::milliseconds(_time->ServerTimestampMs()));
  if (ban->BanType == data::BanType::Ban && !isOver) {
    _applicationServices->ShowBanScreen(*ban);
  }
  co_return true;
}

}  // namespace client
