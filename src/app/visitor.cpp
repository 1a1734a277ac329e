#include "visitor.h"

#include <chrono>
#include <thread>

#include "ui/framework/popup_shield.h"

namespace client {

namespace {

/// Whether a popup has come there that nobody has seen yet, and so nobody presses.
bool IsNew(Stage& stage, Point place) {
  return std::ranges::any_of(stage.FindAll<PopupShield>(), [&](const PopupShield* shield) {
    const Node& node = shield->GetNode();
    return node.Area().Contains(node.ToStage().Inverse()(place)) && stage.GetPointers().Reaches(node);
  });
}

/// What is wholly transparent is there, but nobody sees it.
bool IsSeen(const Node& node) {
  bool isSeen = node.IsShown();
  for (const Node* each = &node; each && isSeen; each = each->Parent()) {
    isSeen = each->Get(Property::Opacity) > 0;
  }
  return isSeen;
}

}  // namespace

Node* Visitor::Look(std::string_view words) const {
  Node* whole = nullptr;  // one that says nothing else
  Node* part = nullptr;
  GetStage().Root().ForEachBelow<Text>([&](Text& label) {
    if (label.GetText().find(words) != std::string::npos && IsSeen(label.GetNode())) {
      (label.GetText() == words ? whole : part) = &label.GetNode();
    }
  });
  return whole ? whole : part;
}

Node& Visitor::Find(std::string_view words) const {
  if (Node* found = Look(words)) {
    return *found;
  }
  std::string others;
  GetStage().Root().ForEachBelow<Text>([&](Text& label) {
    if (IsSeen(label.GetNode()) && !label.GetText().empty()) {
      others += " | " + label.GetText();
    }
  });
  throw std::runtime_error("nobody sees \"" + std::string(words) + "\", but" + others);
}

void Visitor::WaitFor(std::string_view words) {
  using Clock = std::chrono::steady_clock;
  for (auto end = Clock::now() + Patience; !Look(words) && Clock::now() < end;) {
    Pass(Frame);
  }
  Find(words);
  Wait(0.5);  // until it has come to rest
}

bool Visitor::WaitUntil(const std::function<bool()>& isDone) {
  using Clock = std::chrono::steady_clock;
  for (auto end = Clock::now() + Patience; !isDone() && Clock::now() < end;) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));  // for the service, if frames take no time
    Pass(0.1);
  }
  _app.Draw();
  return isDone();
}

void Visitor::WaitForPictures() {
  for (double passed = 0; passed < 1; passed += Frame) {
    std::this_thread::sleep_for(std::chrono::duration<double>(Frame) - shortestFrame);
    Pass(Frame);
  }
  _app.Draw();
}

/// Tells the stage of the finger as a touch screen would.
void Visitor::Touch(device::FingerPhase phase) const {
  Point size = GetStage().Root().Size();
  Application::Touch(GetStage(), phase, 0, {_finger.x / size.x, _finger.y / size.y});
}

/// What ends while the visitor waits is pressed where it was, as by a finger on its way.
void Visitor::Press(const Node& node) {
  Point place;
  for (Ref<const Node> aim = &node; aim; Pass(Frame)) {
    GetStage().LayOut();
    place = aim->ToStage()(aim->Area().Centre());
    if (!IsNew(GetStage(), place)) {
      break;
    }
  }
  Press(place);
}

void Visitor::Press(Point place) {
  while (IsNew(GetStage(), place)) {
    Pass(Frame);
  }
  _finger = place;
  Touch(device::FingerPhase::Down);
  Wait(0.15);
}

void Visitor::Drag(Point way, double seconds) {
  Point step = way * static_cast<float>(Frame / seconds);
  for (; seconds > 0; seconds -= Frame) {
    _finger = _finger + step;
    Touch(device::FingerPhase::Move);
    Pass(Frame);
  }
}

void Visitor::Release() {
  Touch(device::FingerPhase::Up);
  Wait(0.5);
}

void Visitor::Wait(double seconds) {
  Pass(seconds);
  _app.Draw();
}

void Visitor::Watch(double seconds) {
  for (; seconds > Frame / 2; seconds -= Frame) {
    Wait(Frame);
  }
}

void Visitor::Pass(double seconds) {
  for (; seconds > Frame / 2; seconds -= Frame) {
    _app.GetScreen().TakeInput(_app, 0);
    _app.Step(Frame);
    std::this_thread::sleep_for(shortestFrame);
  }
}

}  // namespace client
