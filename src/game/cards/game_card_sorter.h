#pragma once

#include <array>
#include <vector>

#include "client.h"
#include "engine/scene/space.h"

namespace client {

/// Orders what is drawn, not the hand: bodies cover each other as they should, however they lie and fly.
class GameCardSorter {
 public:
  /// Is called when all that moves has moved. Does nothing while all bodies stay where they are.
  void Sort(const Space& space, const std::vector<Body*>& bodies);

 private:
  /// A body as the eye sees it.
  struct Seen {
    Body* body = nullptr;
    std::array<Vector, 4> corners;
    Vector normal;  // towards the eye
    Rect outline;
    bool hasMoved = false;
  };

  static void Look(const Space& space, Seen& seen);
  static bool IsOver(const Seen& a, const Seen& b);
  void Compare(std::size_t i, std::size_t j);
  void Number();

  bool& Covers(std::size_t i, std::size_t j) { return _covers[i * _seen.size() + j]; }

  std::vector<Seen> _seen;
  std::unique_ptr<bool[]> _covers;  // of each the others that it covers
  std::vector<int> _below;          // of each how many that it covers have no number yet
  Pose _eye;
};

}  // namespace client
