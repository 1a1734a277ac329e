#pragma once

#include "stage_state.h"

namespace client {

/// A row with the stages of a series: won, current and future ones.
class SeriesProgressContainer : public Component {
 public:
  void SetSeriesProgress(const data::SeriesProgress& progress, int stageCount);

 private:
  StageState& GetOrAddPart(std::size_t index);

  Child<Node> _row{"stages"};
  std::vector<StageState*> _parts;  // the stages and the lines between them; unused ones are hidden
};

}  // namespace client
