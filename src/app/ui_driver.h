#pragma once

#include <chrono>
#include <functional>

#include "application.h"
#include "engine/draw/screen.h"
#include "engine/ui/ui.h"

namespace client {

/// Operates the client as a player would, and runs its loop. Draws only one frame per action, because drawing is slow
/// without a graphics card.
class UiDriver {
 public:
  static constexpr std::chrono::seconds Timeout{60};  // long enough for a busy machine

  explicit UiDriver(Application& app) : _app(app) {}

  /// For a second client that runs in the loop of the first and is not drawn.
  UiDriver(Application& app, Stage& stage) : _app(app), _stage(&stage) {}

  /// Returns a visible node whose text contains `text`, preferably one with exactly this text. Throws if there is none.
  Node& Find(std::string_view text) const;

  bool IsVisible(std::string_view text) const { return TryFind(text); }

  /// Waits until a visible text contains `text`. Throws after the timeout.
  void WaitFor(std::string_view text);

  /// Waits until `isDone` returns true. Returns false after the timeout. Draws only at the end, so that the client's
  /// time keeps up with real time even on a busy machine.
  bool WaitUntil(const std::function<bool()>& isDone);

  /// Waits for a second of real time, so that pictures can load.
  void WaitForPictures();

  // Positions are in stage coordinates. Nodes are pressed at their centre.
  void Press(Point position);
  void Press(const Node& node);
  void Drag(Point offset, double seconds);
  void Release();
  void Tap(const auto& target) {
    Press(target);
    Release();
  }
  void Wait(double seconds);

  /// Like Wait, but draws every frame instead of only the last one.
  void DrawFrames(double seconds);

  /// The minimum real time per frame. If it is too short, the client's time runs ahead of the service's responses.
  std::chrono::duration<double> minFrameTime = DefaultMinFrameTime;
  static constexpr std::chrono::duration<double> DefaultMinFrameTime{0.008};
  void RemoveFrameRateLimit() { minFrameTime = {}; }

  void SaveScreenshot(const std::string& path) const { draw::TakeScreenshot(_app.GetScreen()).Save(path); }

 private:
  static constexpr double FrameSeconds = 1 / 60.0;

  Stage& GetStage() const { return _stage ? *_stage : _app.GetStage(); }
  Node* TryFind(std::string_view text) const;
  void SendTouch(device::FingerPhase phase) const;
  void Advance(double seconds);
  Point WaitUntilUnblocked(const Node& node);

  Application& _app;
  Stage* _stage = nullptr;
  Point _fingerPosition;
};

}  // namespace client
