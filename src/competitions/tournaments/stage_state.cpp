/*
 * Applies a stage's status to its look and, if there is one, its animator.
 */
#include "stage_state.h"

namespace client {

void StageState::SetState(data::SeriesStageStatus status) {
  // The row hides parts it doesn't need, so a reused one must be shown again.
  SetActive(true);
  _look->ApplyItems(status);
  if (_animator) {
    _animator->Set("IsLost", status == data::SeriesStageStatus::Defeated);
    _animator->Set("IsPassed", status == data::SeriesStageStatus::Passed);
  }
}

}  // namespace client
