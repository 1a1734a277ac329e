#pragma once

#include "game/table/player_frame_component.h"
#include "players/collections/recent_collections_queue.h"
#include "reactions_list.h"
#include "util/rate_limiter.h"

namespace client {

class BaseGameActions;

/// The local player's area at the bottom of a table, with their balance and recent reactions. Sends the reactions
/// picked here or in the ReactionsList.
class GameScreenFooter : public Component, public IReactionPicker {
 public:
  GameScreenFooter();

  void Pick(const std::shared_ptr<SmileCollectionItem>& smile) override;
  void Pick(const std::shared_ptr<PhraseCollectionItem>& phrase) override;

  // The list of all reactions.
  bool AreReactionsOpen() const { return _reactionsList->IsOpen(); }
  void HideReactions() { Start(_reactionsList->Hide()); }

 private:
  void ShowRecentSmiles();
  void ShowRecentPhrases();

  Inject<BaseGameActions> _gameActions;
  Inject<RecentCollectionsQueue> _recentReactions;
  Child<Node> _smilesRoot{"smilesRoot"};
  Child<Node> _phrasesRoot{"phrasesRoot"};
  Child<Button> _smilesButton{"smiles"};
  Child<Button> _phrasesButton{"phrases"};
  Child<ReactionsList> _reactionsList{"reactionsList"};
  Setting<float> _sendReactionRateLimitSeconds{"sendReactionRateLimitSeconds", 1};
  PlayerFrameComponent* const _playerFrame = GetNode().FindInTree<PlayerFrameComponent>();
  RateLimiter _smilesSendRateLimiter{_sendReactionRateLimitSeconds};
  RateLimiter _phrasesSendRateLimiter{_sendReactionRateLimitSeconds};
};

}  // namespace client
