/*
 * Declares the component that ties the tile controller, the prompt, the headline and the score
 * views to the room's state. Its two handler interfaces deliver the events of a round, while
 * OnPresentedRoomDataUpdated refreshes the counters. Events that take time share the action queue.
 */
#pragma once

#include "domino_text_event_announcer.h"
#include "domino_user_action_prompt.h"
#include "game/table/game_table.h"
#include "round_results_table.h"
#include "score_table.h"
#include "tile_controller.h"

namespace client {

// An enum class has the underlying type int unless it names another, so this declaration is enough
// to pass the type by value here.
enum class SoundType;

/// The Domino table with its counters, the score table and the results of each round.
class GameTable_Domino : public GameTableOf<data::DominoGame>,
                         public IRoomStateActionsHandler<data::DominoGame>,
                         public IDominoRoomStateActionsHandler {
 public:
  using Update = RoomUpdate<data::DominoGame>;

  void OnCreate() override;

  void OnTableCreatedOrReset(const Update& update) override;

  void OnRoundStarted(const Update&) override { ShowSidePanel(); }
  void OnRoundEnded(const Update& update) override;
  void OnPostRoundEnded(const Update& update) override;
  void OnTeamScored(int score, int teamNumber, bool roundEnded, std::optional<int> serverTotal) override;
  // Only passes on the data; the table is shown separately, in OnScoreResultsShown.
  void OnScoreResultsUpdated(const Update& update) override { _roundResultsTable->UpdateData(*update); }
  void OnScoreResultsShown() override;

 protected:
  void OnPresentedRoomDataUpdated() override;

 private:
  void ConnectTileController();
  void ConnectInputController();
  void MovePanelPastTiles();
  void ShowSidePanel();
  void Announce(const std::string& key, SoundType sound, float seconds);
  // Does nothing if no results are shown, so it may be called more than once.
  void HideScoreResults();

  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<DominoPresetsService> _dominoPresets;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<ScreensController> _screens;
  Inject<SoundsAndVibrations> _sounds;
  Child<Animator> _sidePanel{"sidePanel"};
  Child<ScoreTable> _scoreTable{"scoreTable"};
  Child<RoundResultsTable> _roundResultsTable{"roundResultsTable"};
  // In seconds. Sets both the delay of the queue and the timer that hides the results, so that the
  // two match.
  Setting<float> _roundResultsTime{"roundResultsTime", 2};
  std::optional<CancellationSource> _scoreResultsCancellation;  // set while the results are shown
  // Killed when the results are hidden early.
  Motion _scoreResultsTimer;
  Child<TileController> _tileController{"tiles"};
  Child<DominoUserActionPrompt> _prompt{"prompt"};
  Child<DominoTextEventAnnouncer> _announcer{"announcer"};
  Child<Node> _endsSumPanel{"endCounter"};
  Child<Text> _endsSum{"endCount"};
  Child<Node> _boneyard{"boneyard"};
  Child<Text> _boneyardCount{"boneyardCount"};
};

}  // namespace client
