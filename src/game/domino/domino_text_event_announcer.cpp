#include "domino_text_event_announcer.h"

namespace client {

void DominoTextEventAnnouncer::ShowRoundNumber(int roundNumber) {
  _text->SetText("ui.game_table.bubble.round", {{"num", roundNumber}});
  _showing = _animator->Pull("Show");
}

void DominoTextEventAnnouncer::Cancel() {
  if (_showing.IsPlaying()) {
    _showing.Kill();
    _animator->Pull("Cancel");
  }
}

}  // namespace client
