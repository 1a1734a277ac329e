/*
 * Presents a league reward mail and, if the mail asks for it, selects a bet afterwards. Show sets
 * up the look, texts, leagues and rewards, and stores the animation trigger and the sound for
 * later. OnActivate fires that trigger, so Show must have run by then. LeagueMailHandler lets its
 * base class handle the mail first, and changes the bet only if that returns true.
 */
#include "league_reward_popup.h"

#include "data/configs.h"
#include "leagues_service.h"
#include "matchmaking/table_settings.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

namespace {

// Holds what differs between the actions. The string views refer to literals, so _animationTrigger
// stays valid after this struct is gone.
struct LeagueRewardPresentation {
  std::string_view animationTrigger;
  std::string_view look;
  std::string_view subtitle;
  SoundType sound;
};

LeagueRewardPresentation GetPresentation(data::LeagueAction action) {
  switch (action) {
    case data::LeagueAction::Rise:
      return {.animationTrigger = "Rise",
              .look = "MoveUp",
              .subtitle = "ui.league_reward.subtitle.rise",
              .sound = SoundType::LeagueRewardPopupRise};
    case data::LeagueAction::Stay:
      return {.animationTrigger = "Stay",
              .look = "Stay",
              .subtitle = "ui.league_reward.subtitle.stay",
              .sound = SoundType::LeagueRewardPopupStay};
    case data::LeagueAction::Fall:
      return {.animationTrigger = "Fall",
              .look = "MoveDown",
              .subtitle = "ui.league_reward.subtitle.fall",
              .sound = SoundType::LeagueRewardPopupFall};
  }
  // Reached only by a value outside the cases above.
  throw std::runtime_error(Format("Unexpected league action: {0}", {static_cast<int>(action)}));
}

}  // namespace

void LeagueRewardPopup::Show(const data::LeagueSeasonReward& reward, data::MailType type) {
  bool isBreakthrough = type == data::MailType::LeagueBreakthroughReward;
  LeagueRewardPresentation presentation = GetPresentation(reward.Action);
  // A breakthrough replaces only the trigger. The look, subtitle and sound still follow
  // reward.Action.
  _animationTrigger = isBreakthrough ? "Breakthrough" : presentation.animationTrigger;
  _sound = presentation.sound;
  _look->ApplyItems(presentation.look);
  _subtitle->SetText(presentation.subtitle);
  _oldLeague->SetLeague(reward.OldLeague);
  _newLeague->SetLeague(reward.NewLeague);
  for (const data::ResourceData& resource : reward.Rewards) {
    Make<ResourceRewardComponent>(*_rewards).ShowShortReward(resource);
  }
  // With no rewards to list, the accept button gets a plain OK caption.
  if (reward.Rewards.empty()) {
    _accept->GetNode().FindInTree<LocalizedText>()->SetText("ui.modal.button.ok");
  }
}

void LeagueRewardPopup::OnActivate() {
  MailPopup::OnActivate();
  _timeline->Fire(_animationTrigger);
}

void LeagueRewardPopup::OnRemove() {
  Start(_leagues->RefreshWidgetData());  // so that the lobby shows the new league
  MailPopup::OnRemove();
}

Task<bool> LeagueMailHandler::Handle(data::Mail mail, CancellationToken token) {
  // The mail is not moved, because its payload is read again below.
  bool isHandled = co_await MailPopupHandler::Handle(mail, token);
  if (isHandled && mail.GetPayload<data::LeagueSeasonReward>()->MaximizeSelectedBet) {
    MaximizeSelectedBet();
  }
  co_return isHandled;
}

void LeagueMailHandler::MaximizeSelectedBet() {
  const data::LobbyConfig* config = _tableSettings->Config();
  if (!config) {
    return;
  }
  std::int64_t chips = _profile->PlayerProfile().Wallet.Chips;
  // Relies on the ascending order, because the last bet that fits wins: with bets of 100, 500 and
  // 1000 and 700 chips, the result is 500. Stays empty if even the lowest bet is too high, and the
  // selected bet is then left as it is.
  std::optional<int> highestAffordableBet;
  for (const data::BetConfig& bet : config->Bets) {  // in ascending order
    if (bet.Bet <= chips) {
      highestAffordableBet = bet.Bet;
    }
  }
  if (highestAffordableBet) {
    _tableSettings->SetBet(*highestAffordableBet);
  }
}

}  // namespace client
