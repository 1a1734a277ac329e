#include "register_table.h"

#include "smile_animation_player.h"
#include "table_player_seats_controller.h"

namespace client {

void RegisterTableRoom(Scope& scope) {
  scope.Get<Templates>()
      .Add<PlayerBubblesController, PlayerFrameComponent, PlayerFrameRevenueComponent, TablePlayerSeatsController,
           TimerComponent>();
  RegisterViews<PlayerBubbleComponent, SmileAnimationPlayer>(scope);
}

}  // namespace client
