#include "register_table.h"

#include "table_player_seats_controller.h"

namespace client {

void RegisterTableRoom(Scope& scope) {
  scope.Get<Templates>()
      .Add<PlayerBubblesController, PlayerFrameComponent, PlayerFrameRevenueComponent, TablePlayerSeatsController,
           TimerComponent>();
  RegisterViews<PlayerBubbleComponent>(scope);
}

}  // namespace client
