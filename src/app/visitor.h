#pragma once

#include <chrono>
#include <functional>

#include "application.h"
#include "engine/draw/screen.h"
#include "engine/ui/ui.h"

namespace client {

/// Uses the client as a player does. Its time goes on meanwhile. A picture is drawn after each action alone, as drawing
/// takes most of the time without a graphics card.
class Visitor {
 public:
  static constexpr std::chrono::seconds Patience{60};  // as it may share its processor with much else

  explicit Visitor(Application& app) : _app(app) {}

  /// For a second client, which lives in the loop of the first and is not drawn.
  Visitor(Application& app, Stage& stage) : _app(app), _stage(&stage) {}

  /// The node that shows a text with these words. Throws if there is none.
  Node& Find(std::string_view words) const;

  bool Sees(std::string_view words) const { return Look(words); }

  /// Lets real time pass until a text with these words is there. Throws if none comes.
  void WaitFor(std::string_view words);

  /// Lets real time pass until this is so. Gives false if it never is. Nothing is drawn meanwhile, so that the client's
  /// time goes on at nearly its pace on a busy machine too.
  bool WaitUntil(const std::function<bool()>& isDone);

  /// Lets a second of real time pass, in which pictures come from the net.
  void WaitForPictures();

  // At a place of the stage, or the middle of a node.
  void Press(Point place);
  void Press(const Node& node);
  void Drag(Point way, double seconds);
  void Release();
  void Tap(const auto& where) {
    Press(where);
    Release();
  }
  void Wait(double seconds);

  /// Waits with all frames drawn, and not only the last one.
  void Watch(double seconds);

  /// How long a frame takes at least. With less the time of the client runs ahead of the service's answers.
  std::chrono::duration<double> shortestFrame{0.008};

  void SavePicture(const std::string& path) const { draw::Read(_app.GetScreen()).Save(path); }

 private:
  static constexpr double Frame = 1 / 60.0;

  Stage& GetStage() const { return _stage ? *_stage : _app.GetStage(); }
  Node* Look(std::string_view words) const;
  void Touch(device::FingerPhase phase) const;
  void Pass(double seconds);

  Application& _app;
  Stage* _stage = nullptr;
  Point _finger;
};

}  // namespace client
