/*
 * Sets the text of a headline and fires its animation, keeping the motion so that Cancel can kill
 * it, but only while it is playing.
 */
#include "domino_text_event_announcer.h"

namespace client {

void DominoTextEventAnnouncer::ShowRoundNumber(int roundNumber) {
  _text->SetText("ui.game_table.bubble.round", {{"num", roundNumber}});
  _showMotion = _animator->Fire("Show");
}

void DominoTextEventAnnouncer::Show(const std::string& key) {
  _text->SetText(key);
  _showMotion = _animator->Fire("Show");
}

void DominoTextEventAnnouncer::Cancel() {
  if (IsShowing()) {
    _showMotion.Kill();
    _animator->Fire("Cancel");
  }
}

}  // namespace client
