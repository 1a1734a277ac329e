/*
 * Shows one group of the leaderboard with its size, range of places, status, rewards and VIP days.
 * Show can be called again with new data for the same tile, and a click raises the id that it
 * stored last.
 */
#include "grand_tournament_group_tile.h"

#include "services/texts/localization_service.h"

namespace client {

namespace {

/// Returns the percentage of all players who are in this group. If that is unknown, returns their number.
std::string FormatGroupSize(const data::GrandTournamentLeaderboardGroupResponse& group) {
  // A percentage of 5 becomes "5%" and takes precedence over the size. With neither of them the
  // text is empty.
  if (group.PlayerPercent) {
    return std::to_string(*group.PlayerPercent) + "%";
  }
  return group.GroupSize ? std::to_string(*group.GroupSize) : "";
}

}  // namespace

GrandTournamentGroupTile::GrandTournamentGroupTile() {
  _tile->Clicked.Add(this, [this] { TileClicked.Raise(_groupId); });
}

void GrandTournamentGroupTile::Show(const data::GrandTournamentLeaderboardGroupResponse& group, bool isSelected) {
  _groupId = group.GroupId;
  _look->ApplyItems(_groupId);
  _selectedBorder->SetActive(isSelected);
  _groupSize->SetText(FormatGroupSize(group));
  // A range needs both ends: 11 and 20 give "11 - 20" and the localized word for places.
  if (group.FirstPlace && group.LastPlace) {
    _playersPlaces->SetTextWithLocalizedValues(
        "{0} - {1} {2}", {*group.FirstPlace, *group.LastPlace, "ui.tournament_rating.text.places"});
  } else {
    _playersPlaces->SetText("ui.tournament_rating.text.null_places");
  }
  _status->SetStatus(group.ProfileStatusIdReward);
  ShowRewards(group.Rewards);
  _vip->SetActive(group.VipStatusRewardDurationDays.has_value());
  if (std::optional<int> days = group.VipStatusRewardDurationDays) {
    _vipText->SetTextRaw(_localization->FormatDays(*days));
  }
}

void GrandTournamentGroupTile::ShowRewards(const std::vector<data::ResourceData>& rewards) {
  // The leaderboard reuses its tiles on each load, so without this the old rewards would stay
  // beside the new ones.
  _rewards->DestroyChildren();
  for (const data::ResourceData& reward : rewards) {
    MakeNode(*GetScope(), "GrandTournamentGroupReward", *_rewards).Find<CurrencyContainer>()->SetCurrency(reward);
  }
}

}  // namespace client
