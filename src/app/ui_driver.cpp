#include "ui_driver.h"

#include <chrono>

#include "engine/core/system.h"
#include "ui/framework/popup_shield.h"

namespace client {

namespace {

/// True if a popup has just opened at `position` and still ignores taps.
bool IsBlockedByPopup(Stage& stage, Point position) {
  return std::ranges::any_of(stage.FindAll<PopupShield>(), [&](const PopupShield* shield) {
    const Node& node = shield->GetNode();
    return node.Area().Contains(node.ToStage().Inverse()(position)) && stage.GetPointerInput().CanPress(node);
  });
}

/// Unlike IsShown, returns false if the node or one of its ancestors is fully transparent.
bool IsNodeVisible(const Node& node) {
  for (const Node* ancestor = &node; ancestor; ancestor = ancestor->Parent()) {
    if (ancestor->Get(Property::Opacity) <= 0) {
      return false;
    }
  }
  return node.IsShown();
}

}  // namespace

Node* UiDriver::TryFind(std::string_view text) const {
  Node* exactMatch = nullptr;
  Node* partialMatch = nullptr;
  GetStage().Root().ForEachInTree<Text>([&](Text& label) {
    bool isMatch = label.GetText().find(text) != std::string::npos;
    if (!isMatch || !IsNodeVisible(label.GetNode())) {
      return;
    }
    if (label.GetText() == text) {
      exactMatch = &label.GetNode();
    } else {
      partialMatch = &label.GetNode();
    }
  });
  return exactMatch ? exactMatch : partialMatch;
}

Node& UiDriver::Find(std::string_view text) const {
  if (Node* found = TryFind(text)) {
    return *found;
  }
  std::string visibleText;
  GetStage().Root().ForEachInTree<Text>([&](Text& label) {
    if (IsNodeVisible(label.GetNode()) && !label.GetText().empty()) {
      visibleText += " | " + label.GetText();
    }
  });
  throw std::runtime_error("\"" + std::string(text) + "\" is not visible. Visible text:" + visibleText);
}

void UiDriver::WaitFor(std::string_view text) {
  auto deadline = System::Get().Uptime() + Timeout;
  while (!TryFind(text) && System::Get().Uptime() < deadline) {
    Advance(FrameSeconds);
  }
  Find(text);  // throws if the text is still missing
  Wait(0.5);   // until the animations have ended
}

bool UiDriver::WaitUntil(const std::function<bool()>& isDone) {
  constexpr double SecondsBetweenChecks = 0.1;
  auto deadline = System::Get().Uptime() + Timeout;
  while (!isDone() && System::Get().Uptime() < deadline) {
    System::Get().Sleep(std::chrono::milliseconds(10));  // lets the service respond if minFrameTime is 0
    Advance(SecondsBetweenChecks);
  }
  _app.Draw();
  return isDone();
}

void UiDriver::WaitForPictures() {
  for (double elapsedSeconds = 0; elapsedSeconds < 1; elapsedSeconds += FrameSeconds) {
    System::Get().Sleep(std::chrono::duration<double>(FrameSeconds) - minFrameTime);
    Advance(FrameSeconds);  // sleeps for the rest of the frame
  }
  _app.Draw();
}

void UiDriver::SendTouch(device::FingerPhase phase) const {
  Point size = GetStage().Root().Size();
  Application::DispatchTouch(GetStage(), phase, 0, {_fingerPosition.x / size.x, _fingerPosition.y / size.y});
}

void UiDriver::Press(const Node& node) {
  Point position = WaitUntilUnblocked(node);
  Press(position);
}

/// Returns the centre of the node. If the node is destroyed while this waits, returns its last centre, because players
/// might still press there.
Point UiDriver::WaitUntilUnblocked(const Node& node) {
  WeakRef<const Node> target = &node;
  Point position;
  bool isBlocked = true;
  while (target && isBlocked) {
    GetStage().LayOut();
    position = target->ToStage()(target->Area().Centre());
    isBlocked = IsBlockedByPopup(GetStage(), position);
    if (isBlocked) {
      Advance(FrameSeconds);
    }
  }
  return position;
}

void UiDriver::Press(Point position) {
  while (IsBlockedByPopup(GetStage(), position)) {
    Advance(FrameSeconds);
  }
  _fingerPosition = position;
  SendTouch(device::FingerPhase::Down);
  Wait(0.15);  // about as long as a player's tap
}

void UiDriver::Drag(Point offset, double seconds) {
  Point step = offset * static_cast<float>(FrameSeconds / seconds);
  for (; seconds > 0; seconds -= FrameSeconds) {
    _fingerPosition = _fingerPosition + step;
    SendTouch(device::FingerPhase::Move);
    Advance(FrameSeconds);
  }
}

void UiDriver::Release() {
  SendTouch(device::FingerPhase::Up);
  Wait(0.5);  // until the animations have ended
}

void UiDriver::Wait(double seconds) {
  Advance(seconds);
  _app.Draw();
}

void UiDriver::DrawFrames(double seconds) {
  for (; seconds > FrameSeconds / 2; seconds -= FrameSeconds) {
    Wait(FrameSeconds);
  }
}

void UiDriver::Advance(double seconds) {
  for (; seconds > FrameSeconds / 2; seconds -= FrameSeconds) {
    _app.GetScreen().PollInput(_app, 0);
    _app.Step(FrameSeconds);
    System::Get().Sleep(minFrameTime);
  }
}

}  // namespace client
