#pragma once

#include "ui/framework/screen_base.h"
#include "ui/widgets/text_container_with_copy.h"

namespace client {

class PlayerProfileService;
class TechnicalWorksWatcher;

/// Stays as long as the service is being worked on.
class MaintenanceScreen : public ScreenBase {
 public:
  void OnActivate() override;
  void OnUpdate() override;

 private:
  Task<> CloseWhenDone();

  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<PlayerProfileService> _playerProfileService;
  Child<Node> _withDate{"withDate"};
  Child<Node> _withoutDate{"withoutDate"};
  Child<Text> _date{"date"};
  Child<TextContainerWithCopy> _playerId{"playerId"};
  std::optional<std::int64_t> _shownEnd = 0;  // of the works; so far nothing is shown
};

}  // namespace client
