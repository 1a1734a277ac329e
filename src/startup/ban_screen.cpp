/*
 * Fills the ban screen from the server's response: the player's ID, a numbered list of reasons,
 * and either the end date or a text for a permanent ban.
 */
#include "ban_screen.h"

#include "data/player_profile_data.h"
#include "data/sign_in.h"
#include "services/configs/legal_pages.h"
#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

namespace {

/// Converts a list of reasons, such as "cheating;spam", to one numbered line per reason.
std::string MakeNumberedList(const std::string& reasons) {
  std::string list;
  std::size_t begin = 0;
  // For "cheating;spam", begin goes from 0 to 9 to 14, which exceeds the size of 13 and ends the
  // loop. Because of <=, an empty string still gives one numbered line.
  for (int number = 1; begin <= reasons.size(); ++number) {
    std::size_t end = std::min(reasons.find(';', begin), reasons.size());
    // Only the reason is escaped, so that its characters can't act as markup while the line break
    // still does.
    list += std::to_string(number) + ". " + EscapeMarkup(reasons.substr(begin, end - begin)) + "<br>";
    begin = end + 1;
  }
  return list;
}

}  // namespace

BanScreen::BanScreen() { Child<Button>("support")->Clicked.Add(this, &BanScreen::ContactSupport); }

void BanScreen::ContactSupport() {
  if (!OpenLegalPage(*_uiController, *_configsKeeper, &data::LegalDocumentsConfig::SupportLink)) {
    LogError("Support link is not found in legal documents");
  }
}

void BanScreen::Initialize(const data::PlayerBanResponse& ban) {
  // The response may lack an ID, so the loaded profile is the fallback. If that is 0 too, no ID is
  // passed to the widget.
  std::int64_t playerId = ban.PlayerId.value_or(_playerProfileService->PlayerProfile().Id);
  if (playerId != 0) {
    _playerId->ShowPlayerId(playerId);
  }
  _reason->SetTextRaw(MakeNumberedList(ban.ReasonKey));
  _endDatePanel->SetActive(ban.EndDate.has_value());
  if (ban.EndDate) {
    auto endTime = std::chrono::floor<std::chrono::seconds>(ban.EndDate->time_since_epoch());
    _endDate->SetTextRaw(FormatLocalDate(endTime.count(), "%Y-%m-%d %H:%M:%S"));
  } else {
    _endDate->SetText("ui.ban.title.permanent");
  }
}

}  // namespace client
