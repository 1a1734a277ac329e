#pragma once

#include "stage_state.h"

namespace client {

/// The stages of a series in a row: those that are won, the present one, and those to come.
class SeriesProgressContainer : public Component {
 public:
  void SetSeriesProgress(const data::SeriesProgress& progress, int stagesCount);

 private:
  StageState& Place(std::size_t index);

  Child<Node> _row{"stages"};
  std::vector<StageState*> _stages;  // with the ways between them; those that are not needed are hidden
};

}  // namespace client
