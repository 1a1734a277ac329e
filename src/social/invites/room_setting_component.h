#pragma once

#include "table_invites_service.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class LocalizationService;

/// Shows the bet and the rules of a table.
class RoomSettingComponent : public Component {
 public:
  void Show(const TableInvite& invite);

 private:
  Inject<LocalizationService> _localization;
  Child<CurrencyContainer> _bet{"bet"};
  Child<Text> _rules{"rules"};
};

}  // namespace client
