#include "game_screen_footer.h"

#include <span>

#include "phrase_reaction_preview.h"
#include "room/base_game_actions.h"
#include "smile_reaction_preview.h"

namespace client {

namespace {

template <class T>
std::span<const T> Last(const std::vector<T>& items, std::size_t count) {
  return std::span(items).last(std::min(count, items.size()));
}

}  // namespace

GameScreenFooter::GameScreenFooter() {
  _recent->SmilesChanged.Add(this, &GameScreenFooter::ShowRecentSmiles);
  _recent->PhrasesChanged.Add(this, &GameScreenFooter::ShowRecentPhrases);
  _smilesButton->Clicked.Add(this, [this] { _reactionsList->Open(data::CollectionItemType::Smile); });
  _phrasesButton->Clicked.Add(this, [this] { _reactionsList->Open(data::CollectionItemType::Phrase); });
  ShowRecentSmiles();
  ShowRecentPhrases();
}

void GameScreenFooter::ShowRecentSmiles() {
  _smilesRoot->DestroyChildren();
  for (const auto& smile : Last(_recent->Smiles(), RecentCollectionsQueue::PreviewRecentSmilesCount)) {
    Make<SmileReactionPreview>(*_smilesRoot).Show(smile);
  }
}

void GameScreenFooter::ShowRecentPhrases() {
  _phrasesRoot->DestroyChildren();
  for (const auto& phrase : Last(_recent->Phrases(), RecentCollectionsQueue::PreviewRecentPhrasesCount)) {
    Make<PhraseReactionPreview>(*_phrasesRoot).Show(phrase);
  }
}

/// One at a time. Until the server has taken it, and it is seen, the limiter holds back the next.
void GameScreenFooter::Pick(const std::shared_ptr<SmileCollectionItem>& smile) {
  if (!_playerFrame->IsSmileActive() && _smilesSendRateLimiter.TryCapturePerformAction()) {
    HideReactions();
    _recent->PushSmile(smile);
    Start(_gameActions->SendSmile(smile->Id));
  }
}

void GameScreenFooter::Pick(const std::shared_ptr<PhraseCollectionItem>& phrase) {
  if (!_playerFrame->IsPhraseBubbleActive() && _phrasesSendRateLimiter.TryCapturePerformAction()) {
    HideReactions();
    _recent->PushPhrase(phrase);
    Start(_gameActions->SendPhrase(phrase->Id));
  }
}

}  // namespace client
