/*
 * Draws a phrase on a reaction button as localized text, while ReactionItem keeps the phrase and
 * handles clicks.
 */
#pragma once

#include "reaction_item.h"
#include "ui/widgets/localized_text.h"

namespace client {

class PhraseReactionItem : public ReactionItem<PhraseCollectionItem> {
 protected:
  void OnShow(const PhraseCollectionItem& phrase) override { _phrase->SetText(phrase.PhraseKey); }

 private:
  Child<LocalizedText> _phrase{"phrase"};
};

}  // namespace client
