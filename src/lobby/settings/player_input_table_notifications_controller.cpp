/*
 * Binds a toggle to a setting that is stored inverted: the toggle is on while
 * TableNotificationsDisabled is false, so both reading and writing negate the value.
 */
#include "player_input_table_notifications_controller.h"

namespace client {

PlayerInputTableNotificationsController::PlayerInputTableNotificationsController() {
  _tableNotifications->SetWithoutNotifying(!_playerStorage->PlayerSave().TableNotificationsDisabled);
  _tableNotifications->Changed.Add(this, [this](bool isOn) {
    _playerStorage->Set(&data::PlayerSave::TableNotificationsDisabled, !isOn);
    SettingsChanged.Raise();
  });
}

}  // namespace client
