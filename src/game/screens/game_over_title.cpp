#include "game_over_title.h"

namespace client {

void GameOverTitle::Show(GameOverState state) {
  auto show = [state](const Child<Animator>& title, GameOverState its) {
    title->SetActive(state == its);
    title->Set("IsShow", state == its);
  };
  show(_victory, GameOverState::Victory);
  show(_defeat, GameOverState::Defeat);
  show(_draw, GameOverState::Draw);
  show(_results, GameOverState::Results);
}

void GameOverTitle::SetVictoryTitle(int stage, int stagesCount) {
  if (stage != stagesCount) {
    _victory->GetNode().FindBelow<LocalizedText>()->SetTextOfKeys("{0} {1}/{2}",
                                                                  {"ui.game_table.title.victory", stage, stagesCount});
  }
}

}  // namespace client
