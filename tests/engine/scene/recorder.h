/*
 * Turns drawing calls into lines of text that tests can compare. The Push methods each add one
 * entry to a stack of states, in which transforms and opacities are combined with those of their
 * parents. Pop removes one entry, and Write applies the top one to an area. Take returns the text
 * and starts a new one.
 */
#pragma once

#include <string>
#include <utility>

#include "engine/draw/text.h"

namespace scene {

/// A canvas that records what is drawn and where, such as "box 40 80 1000 200 at 50%".
class Recorder : public draw::Canvas {
 public:
  std::string Take() { return std::exchange(_record, {}); }

  void DrawBox(const draw::Rect& area, const draw::Box&) override { Write("box", area); }
  void DrawPicture(const draw::Picture&, const draw::Rect& area, const draw::PictureStyle&) override {
    Write("picture", area);
  }
  void DrawText(const draw::Text& text, draw::Point position, const draw::TextEffect&) override {
    draw::Rect lines = text.Bounds();
    Write("text", {position.x + lines.x, position.y + lines.y, lines.width, lines.height});
  }

  void PushTransform(const draw::Transform& transform) override {
    _states.push_back({_states.back().transform * transform, _states.back().opacity});
  }
  // The clip does not alter the state, which is copied so that Pop has an entry to remove.
  void PushClip(const draw::Rect& area, float) override {
    Write("clip", area);
    _states.push_back(_states.back());
  }
  void PushOpacity(float opacity) override {
    _states.push_back({_states.back().transform, _states.back().opacity * opacity});
  }
  void PushGroup(float opacity) override {
    _record += "group\n";
    PushOpacity(opacity);
  }
  void PushMask() override {
    _record += "mask\n";
    _states.push_back(_states.back());
  }
  void Pop() override { _states.pop_back(); }

 private:
  struct State {
    draw::Transform transform;
    float opacity = 1;
  };

  // Maps two opposite corners, so the size is negative where the transform turns the area by 180
  // degrees.
  void Write(const char* kind, const draw::Rect& area) {
    draw::Point corner = _states.back().transform({area.x, area.y});
    draw::Point end = _states.back().transform({area.Right(), area.Bottom()});
    _record += kind;
    for (float value : {corner.x, corner.y, end.x - corner.x, end.y - corner.y}) {
      _record += " " + std::to_string(std::lround(value));
    }
    if (_states.back().opacity < 1) {
      _record += " at " + std::to_string(std::lround(100 * _states.back().opacity)) + "%";
    }
    _record += '\n';
  }

  std::string _record;
  // Starts with one default entry, because the methods read the top without checking.
  std::vector<State> _states{{}};
};

}  // namespace scene
