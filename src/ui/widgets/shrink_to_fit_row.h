#pragma once

#include "client.h"
#include "engine/scene/layout.h"

namespace client {

/// A row that shortens its longest children to the same width if there is not enough room for all.
class ShrinkToFitRow : public Row {
 public:
  void Arrange(Axis axis) override;
};

}  // namespace client
