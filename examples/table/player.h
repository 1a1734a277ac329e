#pragma once

#include "card.h"

namespace table {

/// Another player, of whom one sees the number of cards and the time left for a move.
class Player : public Component {
 public:
  const std::vector<Face>& Cards() const { return _cards; }
  void Take(const Face& card);
  Face Give();

  /// Shows the time for a move.
  Motion Think(float seconds);

  Task<> Say(std::string words);

 private:
  void ShowCount();

  Child<Text> _count{"count"};
  Child<Text> _words{"words"};
  Child<Box> _clock{"clock"};
  Child<Animator> _animator{"animator"};
  std::vector<Face> _cards;
};

}  // namespace table
