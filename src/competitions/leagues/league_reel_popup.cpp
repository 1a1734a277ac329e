/*
 * Animates a change of league score and place, and a promotion if there is one. AnimateReel awaits
 * the roll, then ShowBreakthrough if needed, then a pause. SetRolling keeps _isRolling and the
 * shared LeagueReelPopupModel in step, so that listeners learn when the reel starts and stops.
 */
#include "league_reel_popup.h"

#include "league_reel_popup_model.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_screen.h"
#include "util/text_helper.h"

namespace client {

void LeagueReelPopup::Initialize(const data::NewLeagueScoreMessage& message) {
  _message = message;
  _oldLeague->SetLeague(message.OldLeague);
  _newLeague->SetLeague(message.NewLeague);
}

std::string LeagueReelPopup::FormatPlace(std::int64_t place) const { return ToSeparatedString(place); }

Task<> LeagueReelPopup::AnimateReel() {
  // The old score is derived from the message: a new score of 500 with a delta of 200 starts the
  // count at 300, and a progress of 0.5 shows 400.
  std::int64_t oldScore = _message.NewScore - _message.ScoreDelta;
  _animator->Set("X2", _message.Multiplier.has_value());  // the only multiplier is 2
  _pointsAnimator->Set("IsShow", true);
  SetRolling(true);
  co_await Roll(_message.OldPlace, _message.NewPlace, [this, oldScore](float progress) {
    double points = static_cast<double>(oldScore) + static_cast<double>(_message.ScoreDelta) * progress;
    _points->SetText(ToSeparatedString(std::llround(points)));
  });
  _pointsAnimator->Set("IsShow", false);
  SetRolling(false);
  // An empty NewLeague means that the score brought no promotion.
  bool isBreakthrough = !_message.NewLeague.empty();
  if (isBreakthrough) {
    co_await ShowBreakthrough();
  }
  co_await DelayScaled(_staySeconds);
}

Task<> LeagueReelPopup::ShowBreakthrough() {
  _leagueContainer->SetActive(true);
  _animator->Fire("Breakthrough");
  if (IGameScreen* table = _roomActions->GameScreen()) {
    table->UpdateLeague(_message.NewLeague);
  }
  co_await DelayScaled(_rollSeconds);  // a breakthrough takes as long as the roll
}

void LeagueReelPopup::SetRolling(bool isRolling) {
  _isRolling = isRolling;
  _model->SetReelAnimationStarted(isRolling);
}

void LeagueReelPopup::OnDestroy() {
  // Without this, the model could go on reporting a rolling reel after the popup is gone.
  if (_isRolling) {  // the popup was closed before the reel stopped
    SetRolling(false);
  }
}

}  // namespace client
