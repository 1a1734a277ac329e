/*
 * Activates the title that matches the state and deactivates the other three.
 */
#include "game_over_title.h"

namespace client {

void GameOverTitle::Show(GameOverState state) {
  _victory->SetActive(state == GameOverState::Victory);
  _defeat->SetActive(state == GameOverState::Defeat);
  _draw->SetActive(state == GameOverState::Draw);
  _results->SetActive(state == GameOverState::Results);
}

void GameOverTitle::SetVictoryTitle(int stage, int stageCount) {
  if (stage != stageCount) {
    // Stage 2 of 3 gives the victory text followed by 2/3, while stage 3 of 3 leaves the title as
    // it is.
    _victory->FindInTree<LocalizedText>()->SetTextWithLocalizedValues(
        "{0} {1}/{2}", {"ui.game_table.title.victory", stage, stageCount});
  }
}

}  // namespace client
