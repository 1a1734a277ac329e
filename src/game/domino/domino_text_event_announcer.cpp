#include "domino_text_event_announcer.h"

namespace client {

void DominoTextEventAnnouncer::ShowRoundNumber(int roundNumber) {
  _text->SetText("ui.game_table.bubble.round", {{"num", roundNumber}});
  _showing = _animator->Pull("Show");
}

void DominoTextEventAnnouncer::Show(const std::string& key) {
  _text->SetText(key);
  _showing = _animator->Pull("Show");
}

void DominoTextEventAnnouncer::Cancel() {
  if (IsShowing()) {
    _showing.Kill();
    _animator->Pull("Cancel");
  }
}

}  // namespace client
