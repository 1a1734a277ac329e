/*
 * Fills the widgets from an invitation: its bet in chips, its rules as localized text.
 */
#include "room_setting_component.h"

#include "services/texts/localization_service.h"

namespace client {

void RoomSettingComponent::Show(const TableInvite& invite) {
  _bet->SetCurrency({data::Currency::Chips, invite.Bet});
  _rules->SetText(ToText(invite.Rules, *_localization));
}

}  // namespace client
