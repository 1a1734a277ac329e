#pragma once

#include "deck.h"
#include "grip.h"
#include "hand.h"
#include "trick.h"

namespace table {

/// Where cards lie and fly. A finger takes one out of the hand, and lays or throws it onto the table.
class CardTable : public Space {
 public:
  CardTable() { _trump->Show(_deck->Trump()); }

  Hand& OwnHand() const { return *_hand; }
  Trick& Middle() const { return *_trick; }

  /// The next card of the deck.
  Card& TakeFromDeck();

  /// A new card at a place on the stage, small and face down, as others hold theirs.
  Card& TakeFrom(Point place, const Face& face);

  /// Lets a card fly to such a place and vanish there.
  void Give(Card& card, Point place);

  void OnPress(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnRelease(const Pointer& pointer) override;

 private:
  Pose Away(Point place) const;
  static bool IsOverHand(Vector place);

  Child<Hand> _hand{"hand"};
  Child<Trick> _trick{"trick"};
  Child<Deck> _deck{"deck"};
  Child<Card> _trump{"trump"};
  Child<Body> _air{"air"};  // where a finger holds a card, parallel to the screen
  Grip _grip;
};

}  // namespace table
