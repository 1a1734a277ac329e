#pragma once

#include "collection_pictures.h"
#include "engine/ui/controls.h"

namespace client {

/// Receives the emojis and phrases that the player picks. Reaction items search for their picker among their ancestors
/// in the node tree.
class IReactionPicker {
 public:
  virtual ~IReactionPicker() = default;

  virtual void Pick(const std::shared_ptr<SmileCollectionItem>& smile) = 0;
  virtual void Pick(const std::shared_ptr<PhraseCollectionItem>& phrase) = 0;
};

/// A button that sends an emoji or a phrase.
template <class T>
class ReactionItem : public Button {
 public:
  void Show(const std::shared_ptr<T>& reaction) {
    _reaction = reaction;
    OnShow(*reaction);
  }

  void OnClick(const Pointer& pointer) override {
    Button::OnClick(pointer);
    std::shared_ptr<T> reaction = _reaction;  // a copy, because Pick() may reuse or destroy this button
    GetNode().template FindAncestor<IReactionPicker>()->Pick(reaction);
  }

 protected:
  virtual void OnShow(const T& reaction) = 0;

 private:
  std::shared_ptr<T> _reaction;
};

}  // namespace client
