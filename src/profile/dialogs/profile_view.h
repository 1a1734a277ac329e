#pragma once

#include "data/player_profile.h"
#include "players/badge/avatar_component.h"
#include "players/badge/grand_tournament_place_component.h"
#include "players/badge/league_component.h"
#include "players/badge/player_name_component.h"
#include "players/badge/trophy_container.h"
#include "profile/photos/photos_block_component.h"
#include "profile_statistics_block.h"
#include "ui/widgets/text_container_with_copy.h"

namespace data {
struct PlayerProfileData;
}  // namespace data

namespace client {

/// The content that all profile dialogs share. Each dialog handles the buttons itself.
class ProfileView : public Component {
 public:
  ProfileView();

  Child<Button> OpenAvatarPhotoButton{"openAvatarPhoto"};
  Child<Button> HatButton{"hat"};
  Child<Button> MenuButton{"openMenu"};
  Child<Button> NameButton{"changeName"};
  Child<Button> LeagueButton{"league"};
  Child<Button> TrophyButton{"trophies"};
  Child<Button> ShowGiftsButton{"showGifts"};
  Child<PhotosBlockComponent> Photos{"photos"};

  /// Clears the view and shows a loading indicator.
  void ShowLoading();

  void Show(const data::PlayerPublic& player, const data::PlayerProfileSchema& profile);

  /// Refreshes the view after the local player's profile has changed.
  void Update(const data::PlayerProfileData& player);

  /// Shows the upload progress of a new avatar. Null hides it.
  void ShowAvatarLoading(net::UploadProgress uploadProgress) { _changeAvatarLoader->Show(std::move(uploadProgress)); }

 private:
  void SetPlayer(const data::PlayerPublic& player);
  void SetLeagueAndPlace(const std::string& leagueId, std::optional<int> place);
  void SetTrophy(const std::string& cityId, std::optional<int> trophyTier);
  void ShowGifts(const std::vector<data::GiftedGiftFromPlayer>& gifts);

  Inject<PresetsService> _presets;
  Child<States> _look{"look"};
  Child<Box> _leagueGlow{"leagueGlow"};
  Child<AvatarComponent> _avatar{"avatar"};
  Child<UploadRing> _changeAvatarLoader{"changeAvatarLoader"};
  Child<PlayerNameComponent> _name{"name"};
  Child<LeagueAndPlaceComponent> _leagueAndPlace{"leagueAndPlace"};
  Child<GrandTournamentPlaceComponent> _grandTournamentPlace{"grandTournamentPlace"};
  Child<TrophyContainer> _trophy{"trophy"};
  Child<ProfileStatisticsBlock> _statistics{"statistics"};
  Child<Node> _gifts{"gifts"};
  Child<Node> _noGifts{"noGifts"};
  Child<TextContainerWithCopy> _idText{"playerId"};
  Child<Node> _loader{"loader"};
};

}  // namespace client
