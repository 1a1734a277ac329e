#pragma once

#include <map>

#include "room.h"

namespace service {

/// Plays for those at a table who are made up, and lets others join them. They take their time as people do, and can do
/// no more than people can.
class Opponents {
 public:
  Opponents(Service& service, Room& room);

  /// Does what is due.
  void Act();

 private:
  /// What somebody is about to do, as long as nothing else is asked for.
  struct Plan {
    Room::PlayerState state{};
    int asked = 0;
    double time = 0;
    std::function<bool()> act{};  // none for who just sits there; tells whether it has come to anything
  };

  bool ActOnce();
  bool Come();
  void AnswerInvite(std::int64_t player);
  Plan MakePlan(const Sitter& sitter);
  float Ease() const;
  double After(float least, float most);
  bool HappensTo(float chance);

  Service& _service;
  Room& _room;
  core::Random _random;
  std::optional<double> _comesAt;
  double _lastAsked = 0;  // when it was the turn of somebody who is not made up
  std::map<std::int64_t, Plan> _plans;
};

}  // namespace service
