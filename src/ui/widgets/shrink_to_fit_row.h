#pragma once

#include "client.h"
#include "engine/scene/layout.h"

namespace client {

/// A row that shrinks its widest children to the same width if there is not enough room for all children.
class ShrinkToFitRow : public Row {
 public:
  void Arrange(Axis axis) override;
};

}  // namespace client
