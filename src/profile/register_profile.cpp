/*
 * Adds the components that display a player's avatar, name, status, league and trophies to the
 * scope's template registry. A single call registers them all, and it needs a scope that can
 * already provide Templates.
 */
#include "register_profile.h"

#include "widgets/grand_tournament_place_component.h"
#include "widgets/player_info_component_with_profile_button.h"
#include "widgets/status_indicator_component.h"
#include "widgets/trophy_container.h"
#include "widgets/trophy_group_preview.h"

namespace client {

void RegisterProfile(Scope& scope) {
  scope.Get<Templates>()
      .Add<AvatarComponent, DecorDisplayer, GrandTournamentPlaceComponent, LeagueAndPlaceComponent, LeagueComponent,
           PlayerInfoComponent, PlayerInfoComponentWithProfileButton, PlayerNameComponent, StatusIndicatorComponent,
           TrophyComponent, TrophyContainer, TrophyEffect, TrophyGroupPreview>();
}

}  // namespace client
