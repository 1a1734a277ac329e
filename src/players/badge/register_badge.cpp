/*
 * Makes the badge components known to the scope's template registry, so that templates can create
 * them.
 */
#include "register_badge.h"

#include "grand_tournament_place_component.h"
#include "player_info_component_with_profile_button.h"
#include "status_indicator_component.h"
#include "trophy_container.h"
#include "trophy_group_preview.h"

namespace client {

void RegisterBadgeViews(Scope& scope) {
  // Base and derived components are listed separately, since each is a type of its own. Some of
  // them, such as TrophyEffect, are declared in headers that the includes above bring in
  // indirectly.
  scope.Get<Templates>()
      .RegisterComponents<AvatarComponent, DecorDisplayer, GrandTournamentPlaceComponent, LeagueAndPlaceComponent,
                          LeagueComponent, PlayerInfoComponent, PlayerInfoComponentWithProfileButton,
                          PlayerNameComponent, StatusIndicatorComponent, TrophyComponent, TrophyContainer, TrophyEffect,
                          TrophyGroupPreview>();
}

}  // namespace client
