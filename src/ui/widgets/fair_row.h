#pragma once

#include "client.h"
#include "engine/scene/layout.h"

namespace client {

/// A row whose parts go on behind each other as far as there is room: if it is not enough for all, the longest are
/// shortened, all to the same size.
class FairRow : public Row {
 public:
  void Arrange(Axis axis) override;
};

}  // namespace client
