#pragma once

#include "option_row.h"

namespace client {

class LocalizationService;
class TableSettings;

/// Shows what the player has chosen for a table, and lets the player choose anew. There are several designs.
class OptionsView : public Component {
 public:
  void OnCreate() override;

 protected:
  virtual void Show(const std::vector<TableOption>& options) = 0;

  /// A row whose values can be chosen.
  OptionRow& MakeRow(Node& parent, std::size_t option);

  /// The options in these cells. Those that are left over are hidden.
  static void ShowChosen(const std::vector<OptionCell*>& cells, const std::vector<TableOption>& options);

  Inject<TableSettings> _settings;
  Inject<LocalizationService> _localization;

 private:
  void Refresh();
};

}  // namespace client
