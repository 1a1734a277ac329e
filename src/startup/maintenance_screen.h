#pragma once

#include "ui/framework/screen_base.h"
#include "ui/widgets/text_container_with_copy.h"

namespace client {

class PlayerProfileService;
class TechnicalWorksWatcher;

/// The screen that is shown during server maintenance.
class MaintenanceScreen : public ScreenBase {
 public:
  void OnActivate() override;
  void OnUpdate() override;

 private:
  Task<> CloseWhenDone();

  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<PlayerProfileService> _playerProfileService;
  Child<Node> _datePanel{"withDate"};
  Child<Node> _noDatePanel{"withoutDate"};
  Child<Text> _date{"date"};
  Child<TextContainerWithCopy> _playerId{"playerId"};
  std::optional<std::int64_t> _shownEndDate = 0;  // never a real date, so the first update shows the real one
};

}  // namespace client
