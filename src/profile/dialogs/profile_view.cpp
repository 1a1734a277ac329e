/*
 * Displays a profile from one of two sources. Show takes a profile loaded from the server and
 * fills in everything but the photos, which the dialogs set in OnProfileLoaded. Update takes the
 * local player's data and refreshes only the player, league and trophy, through the same private
 * setters. ShowLoading puts a loader over the view, and Show removes it.
 */
#include "profile_view.h"

#include "data/player_profile_data.h"
#include "runtime/app_runtime_config.h"
#include "services/configs/presets_service.h"
#include "social/gifts/gifted_gift_component.h"

namespace client {

ProfileView::ProfileView() {
  OpenAvatarPhotoButton->Clicked.Add(this, [this] { Photos->OpenAvatarPhoto(); });
  // Domino has no cities, and therefore no trophies.
  TrophyButton->SetActive(GetScope()->Get<AppRuntimeConfig>().Environment().Game != Game::Domino);
}

void ProfileView::ShowLoading() {
  _loader->SetActive(true);  // covers the whole view, including what isn't cleared here
  _idText->ClearText();
  _avatar->ClearAvatar();
  _statistics->ClearStatistics();
  Photos->ClearPhotos();
}

void ProfileView::Show(const data::PlayerPublic& player, const data::PlayerProfileSchema& profile) {
  SetPlayer(player);
  // League, tournament place and statistics are optional in a profile. Defaults replace missing
  // ones, so that the values of a player shown earlier are overwritten.
  data::PlayerLeagueAndPlace league = profile.LeagueData.value_or(data::PlayerLeagueAndPlace());
  SetLeagueAndPlace(league.LeagueId, league.PlaceIfRanked());
  data::GrandTournamentPlace place = profile.GrandTournamentPlace.value_or(data::GrandTournamentPlace());
  _grandTournamentPlace->SetData(place.Place, place.GroupId);
  SetTrophy(profile.CityId, profile.TrophyTier);
  _statistics->SetValue(profile.Stats.value_or(data::PlayerStats()));
  ShowGifts(profile.Gifts);
  // The loader goes last, when the content beneath it is up to date.
  _loader->SetActive(false);
}

void ProfileView::ShowGifts(const std::vector<data::GiftedGiftFromPlayer>& gifts) {
  constexpr float GiftWidth = 250;
  // Show runs again on each reload, so without this the gifts would pile up.
  _gifts->DestroyChildren();
  for (const data::GiftedGiftFromPlayer& gift : gifts) {
    auto& view = Make<GiftedGiftComponent>(*_gifts);
    view.GetNode().SetSize(Width, GiftWidth);
    view.Show(gift);
  }
  // Exactly one of the two is visible: the note for an empty list, or the button that opens the
  // gifts.
  _noGifts->SetActive(gifts.empty());
  ShowGiftsButton->SetActive(!gifts.empty());
}

// Statistics, gifts, tournament place and loader stay as they are.
void ProfileView::Update(const data::PlayerProfileData& player) {
  SetPlayer({.Id = player.Id,
             .Name = player.Name,
             .AvatarUrl = player.Avatar,
             .HatId = player.HatId,
             .ProfileStatusId = player.ProfileStatusId});
  SetLeagueAndPlace(player.LeagueData.LeagueId, player.LeagueData.Place);
  SetTrophy(player.SelectedTrophy.CityId, player.SelectedTrophy.TrophyTier);
}

void ProfileView::SetPlayer(const data::PlayerPublic& player) {
  _idText->ShowPlayerId(player.Id);
  _name->SetData(player);
  _look->ApplyItems(player.ProfileStatusId);  // selects the colour of the ring around the avatar
  _avatar->SetAvatar(player.AvatarUrl, player.HatId);
  _avatar->SetOwner(player.Id);
}

void ProfileView::SetLeagueAndPlace(const std::string& leagueId, std::optional<int> place) {
  Colour colour = _presets->LeaguePresets.GetLeaguePreset(leagueId).Color;
  // Both ends of the gradient have the league's colour, so the glow fades out without changing its
  // hue.
  _leagueGlow->SetFill(draw::Fill::Radial(colour.Faded(0.4f), colour.Faded(0)));
  _leagueAndPlace->SetLeagueAndPlace(leagueId, place);
}

void ProfileView::SetTrophy(const std::string& cityId, std::optional<int> trophyTier) {
  // The tier decides whether there is a trophy. A city id without a tier clears it.
  if (trophyTier) {
    _trophy->SetData({.CityId = cityId, .TrophyTier = trophyTier});
  } else {
    _trophy->Clear();
  }
}

}  // namespace client
