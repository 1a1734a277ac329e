#pragma once

#include "options_view.h"

namespace client {

/// A row for each option.
class OptionRows : public OptionsView {
 private:
  void Show(const std::vector<TableOption>& options) override;
};

}  // namespace client
