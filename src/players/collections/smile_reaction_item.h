/*
 * Draws an emoji on a reaction button by its id, while ReactionItem keeps the emoji and handles
 * clicks.
 */
#pragma once

#include "collection_pictures.h"
#include "reaction_item.h"

namespace client {

class SmileReactionItem : public ReactionItem<SmileCollectionItem> {
 protected:
  void OnShow(const SmileCollectionItem& smile) override { _smile->SetSmile(smile.Id); }

 private:
  Child<SmileDisplayer> _smile{"smile"};
};

}  // namespace client
