/*
 * Redraws the recent smiles and phrases whenever their queue reports a change, and sends the
 * reaction that the player picks. A pick must pass the player frame and a rate limiter before it
 * is recorded as recent and sent. Smiles and phrases have separate limiters, so sending one
 * doesn't hold up the other.
 */
#include "game_screen_footer.h"

#include <span>

#include "phrase_reaction_preview.h"
#include "room/base_game_actions.h"
#include "smile_reaction_preview.h"

namespace client {

namespace {

// Returns fewer items when the vector is shorter than the count: 2 items with a count of 5 give
// both. The span points into the vector, which must outlive it.
template <class T>
std::span<const T> TakeLast(const std::vector<T>& items, std::size_t count) {
  return std::span(items).last(std::min(count, items.size()));
}

}  // namespace

GameScreenFooter::GameScreenFooter() {
  _recentReactions->SmilesChanged.Add(this, &GameScreenFooter::ShowRecentSmiles);
  _recentReactions->PhrasesChanged.Add(this, &GameScreenFooter::ShowRecentPhrases);
  _smilesButton->Clicked.Add(this, [this] { _reactionsList->Open(data::CollectionItemType::Smile); });
  _phrasesButton->Clicked.Add(this, [this] { _reactionsList->Open(data::CollectionItemType::Phrase); });
  // The events report only later changes, so the reactions already in the queue are drawn here.
  ShowRecentSmiles();
  ShowRecentPhrases();
}

void GameScreenFooter::ShowRecentSmiles() {
  _smilesRoot->DestroyChildren();
  for (const auto& smile : TakeLast(_recentReactions->Smiles(), RecentCollectionsQueue::PreviewRecentSmilesCount)) {
    Make<SmileReactionPreview>(*_smilesRoot).Show(smile);
  }
}

void GameScreenFooter::ShowRecentPhrases() {
  _phrasesRoot->DestroyChildren();
  for (const auto& phrase : TakeLast(_recentReactions->Phrases(), RecentCollectionsQueue::PreviewRecentPhrasesCount)) {
    Make<PhraseReactionPreview>(*_phrasesRoot).Show(phrase);
  }
}

/// Sends an emoji, but only one at a time. Until it appears on the screen, the rate limiter blocks the next one.
void GameScreenFooter::Pick(const std::shared_ptr<SmileCollectionItem>& smile) {
  // A smile still on the screen ends the check first, so that pick doesn't use up the limiter's
  // slot.
  if (!_playerFrame->IsSmileActive() && _smilesSendRateLimiter.TryCapturePerformAction()) {
    HideReactions();
    _recentReactions->PushSmile(smile);
    Start(_gameActions->SendSmile(smile->Id));
  }
}

void GameScreenFooter::Pick(const std::shared_ptr<PhraseCollectionItem>& phrase) {
  if (!_playerFrame->IsPhraseBubbleActive() && _phrasesSendRateLimiter.TryCapturePerformAction()) {
    HideReactions();
    _recentReactions->PushPhrase(phrase);
    Start(_gameActions->SendPhrase(phrase->Id));
  }
}

}  // namespace client
