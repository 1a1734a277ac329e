#include "league_reward_popup.h"

#include "data/configs.h"
#include "leagues_service.h"
#include "matchmaking/table_settings.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

void LeagueRewardPopup::Show(const data::LeagueSeasonReward& reward, data::MailType type) {
  struct Presentation {
    std::string_view trigger;
    std::string_view look;
    std::string_view subtitle;
    SoundType sound;
  };
  static const std::map<data::LeagueAction, Presentation> Presentations = {
      {data::LeagueAction::Rise,
       {"Rise", "MoveUp", "ui.league_reward.subtitle.rise", SoundType::LeagueRewardPopupRise}},
      {data::LeagueAction::Stay, {"Stay", "Stay", "ui.league_reward.subtitle.stay", SoundType::LeagueRewardPopupStay}},
      {data::LeagueAction::Fall,
       {"Fall", "MoveDown", "ui.league_reward.subtitle.fall", SoundType::LeagueRewardPopupFall}},
  };
  auto presentation = Presentations.find(reward.Action);
  if (presentation == Presentations.end()) {
    throw std::runtime_error(Format("Unexpected league action: {0}", {static_cast<int>(reward.Action)}));
  }
  _trigger = type == data::MailType::LeagueBreakthroughReward ? "Breakthrough" : presentation->second.trigger;
  _sound = presentation->second.sound;
  _look->ApplyItems(presentation->second.look);
  _subtitle->SetText(presentation->second.subtitle);
  _oldLeague->SetLeague(reward.OldLeague);
  _newLeague->SetLeague(reward.NewLeague);
  for (const data::ResourceData& resource : reward.Rewards) {
    Make<ResourceRewardComponent>(*_rewards).ShowShortReward(resource);
  }
  if (reward.Rewards.empty()) {
    _accept->GetNode().FindDescendant<LocalizedText>()->SetText("ui.modal.button.ok");
  }
}

void LeagueRewardPopup::OnActivate() {
  MailPopup::OnActivate();
  _timeline->Fire(_trigger);
}

void LeagueRewardPopup::OnRemove() {
  Start(_leagues->RefreshWidgetData());
  MailPopup::OnRemove();
}

Task<bool> LeagueMailHandler::Handle(data::Mail mail, CancellationToken token) {
  bool isHandled = co_await MailPopupHandler::Handle(mail, token);
  if (isHandled && mail.GetPayload<data::LeagueSeasonReward>()->MaximizeSelectedBet) {
    MaximizeSelectedBet();
  }
  co_return isHandled;
}

void LeagueMailHandler::MaximizeSelectedBet() {
  const data::LobbyConfig* config = _tableSettings->Config();
  std::int64_t chips = _profile->PlayerProfile().Wallet.Chips;
  std::optional<int> highest;
  for (const data::BetConfig& bet : config ? config->Bets : std::vector<data::BetConfig>()) {
    highest = bet.Bet <= chips ? bet.Bet : highest;
  }
  if (highest) {
    _tableSettings->SetBet(*highest);
  }
}

}  // namespace client
