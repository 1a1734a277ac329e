#pragma once

#include "ui/framework/screen_base.h"
#include "ui/widgets/localized_text.h"
#include "ui/widgets/text_container_with_copy.h"

namespace data {
struct PlayerBanResponse;
}  // namespace data

namespace client {

class ConfigsKeeper;
class PlayerProfileService;

/// Tells a banned player the reasons for the ban and when it ends.
class BanScreen : public ScreenBase {
 public:
  BanScreen();

  void Initialize(const data::PlayerBanResponse& ban);

 private:
  void ContactSupport();

  Inject<ConfigsKeeper> _configsKeeper;
  Inject<PlayerProfileService> _playerProfileService;
  Child<LocalizedText> _reason{"reason"};
  Child<Node> _endDatePanel{"until"};
  Child<LocalizedText> _endDate{"endDate"};
  Child<TextContainerWithCopy> _playerId{"playerId"};
};

}  // namespace client
