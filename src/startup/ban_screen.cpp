#include "ban_screen.h"

#include "data/player_profile_data.h"
#include "data/sign_in.h"
#include "services/configs/legal_pages.h"
#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

BanScreen::BanScreen() { Child<Button>("support")->Clicked.Add(this, &BanScreen::ContactSupport); }

void BanScreen::ContactSupport() {
  if (!OpenLegalPage(*_uiController, *_configsKeeper, &data::LegalDocumentsConfig::SupportLink)) {
    LogError("Support link is not found in legal documents");
  }
}

void BanScreen::Initialize(const data::PlayerBanResponse& ban) {
  std::int64_t playerId = ban.PlayerId.value_or(_playerProfileService->PlayerProfile().Id);
  if (playerId != 0) {
    _playerId->ShowPlayerId(playerId);
  }
  std::string reasons;
  std::size_t begin = 0;
  for (int number = 1; begin <= ban.ReasonKey.size(); ++number) {
    std::size_t end = std::min(ban.ReasonKey.find(';', begin), ban.ReasonKey.size());
    reasons += std::to_string(number) + ". " + EscapeMarkup(ban.ReasonKey.substr(begin, end - begin)) + "<br>";
    begin = end + 1;
  }
  _reason->SetTextRaw(reasons);
  _endDatePanel->SetActive(ban.EndDate.has_value());
  if (ban.EndDate) {
    _endDate->SetTextRaw(FormatLocalDate(
        std::chrono::floor<std::chrono::seconds>(ban.EndDate->time_since_epoch()).count(), "%Y-%m-%d %H:%M:%S"));
  } else {
    _endDate->SetText("ui.ban.title.permanent");
  }
}

}  // namespace client
