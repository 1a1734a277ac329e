#include "series_progress_container.h"

namespace client {

/// Stages and the ways between them take turns.
StageState& SeriesProgressContainer::Place(std::size_t index) {
  while (_stages.size() <= index) {
    const char* name = _stages.size() % 2 ? "StageArrow" : "StageState";
    _stages.push_back(MakeNode(*Home(), name, *_row).Find<StageState>());
  }
  return *_stages[index];
}

void SeriesProgressContainer::SetSeriesProgress(const data::SeriesProgress& progress, int stagesCount) {
  constexpr int MostStages = 20;  // whatever a server says: there is no room for more
  std::size_t used = 0;
  for (int stage = 1; stage <= std::min(stagesCount, MostStages); ++stage) {
    data::SeriesStageStatus status = stage < progress.SeriesStage    ? data::SeriesStageStatus::Passed
                                     : stage == progress.SeriesStage ? progress.SeriesStageStatus
                                                                     : data::SeriesStageStatus::NotStarted;
    if (stage > 1) {
      Place(used++).SetState(status);
    }
    Place(used++).SetState(status);
  }
  for (; used < _stages.size(); ++used) {
    _stages[used]->SetActive(false);
  }
}

}  // namespace client
