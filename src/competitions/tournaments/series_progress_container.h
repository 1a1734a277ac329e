#pragma once

#include "stage_state.h"

namespace client {

/// Shows how far the player has come in a series. Displays its stages in a row, as won, current or not yet started.
class SeriesProgressContainer : public Component {
 public:
  void SetSeriesProgress(const data::SeriesProgress& progress, int stageCount);

 private:
  StageState& GetOrAddPart(std::size_t index);

  Child<Node> _row{"stages"};
  std::vector<StageState*> _parts;  // the stages and the lines between them; unused ones are hidden
};

}  // namespace client
