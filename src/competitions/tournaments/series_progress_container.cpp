#include "series_progress_container.h"

namespace client {

namespace {

data::SeriesStageStatus GetStageStatus(const data::SeriesProgress& progress, int stage) {
  if (stage < progress.SeriesStage) {
    return data::SeriesStageStatus::Passed;
  }
  return stage == progress.SeriesStage ? progress.SeriesStageStatus : data::SeriesStageStatus::NotStarted;
}

}  // namespace

/// Even indices are stages, and odd indices are the lines between them.
StageState& SeriesProgressContainer::GetOrAddPart(std::size_t index) {
  while (_parts.size() <= index) {
    bool isLine = _parts.size() % 2 != 0;
    const char* templateName = isLine ? "StageArrow" : "StageState";
    _parts.push_back(MakeNode(*GetScope(), templateName, *_row).Find<StageState>());
  }
  return *_parts[index];
}

void SeriesProgressContainer::SetSeriesProgress(const data::SeriesProgress& progress, int stageCount) {
  constexpr int MaxStages = 20;  // more would not fit on the screen
  std::size_t partCount = 0;
  auto showNextPart = [&](data::SeriesStageStatus status) {
    GetOrAddPart(partCount).SetState(status);
    ++partCount;
  };
  for (int stage = 1; stage <= std::min(stageCount, MaxStages); ++stage) {
    data::SeriesStageStatus status = GetStageStatus(progress, stage);
    bool hasLineBefore = stage > 1;
    if (hasLineBefore) {
      showNextPart(status);  // a line has the colour of the stage that it leads to
    }
    showNextPart(status);
  }
  for (std::size_t i = partCount; i < _parts.size(); ++i) {
    _parts[i]->SetActive(false);
  }
}

}  // namespace client
