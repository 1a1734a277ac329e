/*
 * Registers the table's components with the templates taken from the scope in a single call. The
 * three views go through RegisterViews instead, which receives the scope itself and not the
 * templates.
 */
#include "register_table.h"

#include "anonymized_player.h"
#include "in_game_notification_component.h"
#include "in_game_notifications_controller.h"
#include "smile_animation_player.h"
#include "table_player_seats_controller.h"

namespace client {

void RegisterTableInRoom(Scope& scope) {
  scope.Get<Templates>()
      .RegisterComponents<AnonymizedPlayer, InGameNotificationsController, PlayerBubblesController,
                          PlayerFrameComponent, PlayerFrameRevenueComponent, TablePlayerSeatsController,
                          TimerComponent>();
  RegisterViews<InGameNotificationComponent, PlayerBubbleComponent, SmileAnimationPlayer>(scope);
}

}  // namespace client
