#include "series_progress_container.h"

namespace client {

/// Even indices are stages, odd ones the lines between them.
StageState& SeriesProgressContainer::GetOrAddStage(std::size_t index) {
  while (_stages.size() <= index) {
    const char* name = _stages.size() % 2 ? "StageArrow" : "StageState";
    _stages.push_back(MakeNode(*GetScope(), name, *_row).Find<StageState>());
  }
  return *_stages[index];
}

void SeriesProgressContainer::SetSeriesProgress(const data::SeriesProgress& progress, int stagesCount) {
  constexpr int MaxStages = 20;  // there is no room for more, whatever the server sends
  std::size_t index = 0;
  for (int stage = 1; stage <= std::min(stagesCount, MaxStages); ++stage) {
    data::SeriesStageStatus status = stage < progress.SeriesStage    ? data::SeriesStageStatus::Passed
                                     : stage == progress.SeriesStage ? progress.SeriesStageStatus
                                                                     : data::SeriesStageStatus::NotStarted;
    if (stage > 1) {
      GetOrAddStage(index++).SetState(status);
    }
    GetOrAddStage(index++).SetState(status);
  }
  for (; index < _stages.size(); ++index) {
    _stages[index]->SetActive(false);
  }
}

}  // namespace client
